/*
 * Steps through the children of `.scroller` one page at a time, with the page dots and both
 * buttons following the same index. Creation opens the element as a screen, makes one dot per page
 * and wires the buttons to `onNav`. That method checks that the target page exists and hands its
 * index to `show`, which stores it and updates the display. Listeners of `tab` hear of the old
 * page before the switch and of the new one after it.
 */
import { make } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import type { PaintButton } from '../../../widgets/popup.ts';
import { pressable } from '../../../widgets/pressable.ts';
import { gc_scroll } from '../../../widgets/scroll.ts';
import { onClick } from '../../../widgets/taps.ts';
import { find, markOpen, openScreen } from '../screen.ts';

export interface TutorialOptions {
  onClose?: () => void;
  onPaintButton?: PaintButton;
}

/**
 * A tutorial with several pages. Its element contains the pages in `.contents .scroller`, a place for the page dots in
 * `.pages`, the buttons `#prev` and `#next`, and an `.exit`.
 */
export class kp_tutorial extends Widget<TutorialOptions> {
  static override defaults: TutorialOptions = {};
  /** A page has been closed or opened. */
  readonly tab = new Signal<{ page: Element; open: boolean }>();
  private current = 0;
  private $pages: Element[] = [];
  private $dots: Element[] = [];
  private $prev!: HTMLElement;
  private $next!: HTMLElement;
  private scroller!: gc_scroll;

  protected override create(): void {
    super.create();
    const { element, options } = this;
    element.classList.add('kp_tutorial');
    openScreen(this, options.onClose);
    this.scroller = gc_scroll.on(find(element, '.contents'), { scrollbar: 1 });
    // A copy, because `children` is a live collection: pages added later get neither a dot nor a
    // turn.
    this.$pages = [...find(element, '.scroller').children];
    this.$dots = this.$pages.map(() => make('span'));
    find(element, '.pages').append(...this.$dots);
    this.$prev = this.button('#prev', 0);
    this.$next = this.button('#next', 1);
    // Comes last because `show` uses the dots, both buttons and the scroller. It publishes
    // nothing, so `tab` does not report the first page.
    this.show(0);
  }

  /** Opens the next or the previous page. */
  onNav(direction: 1 | -1): void {
    const { $pages, current } = this;
    const [from, to] = [$pages[current], $pages[current + direction]];
    // Past either end there is no page: on the last of three, 2 + 1 gives index 3, which is
    // undefined.
    if (!from || !to) return;
    this.tab.publish({ page: from, open: false });
    this.show(current + direction);
    this.tab.publish({ page: to, open: true });
  }

  private button(selector: string, index: 0 | 1): HTMLElement {
    const button = find(this.element, selector);
    this.options.onPaintButton?.(button, undefined, button.textContent ?? '', index, 2);
    this.addCleanup(pressable(button));
    onClick(button, () => this.onNav(index ? 1 : -1));
    return button;
  }

  private show(page: number): void {
    this.current = page;
    markOpen(this.$pages, page);
    markOpen(this.$dots, page);
    this.$prev.style.visibility = page ? 'inherit' : 'hidden';
    this.$next.style.visibility = page < this.$pages.length - 1 ? 'inherit' : 'hidden';
    this.scroller.resize();
  }
}
