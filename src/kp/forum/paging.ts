import { string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { Signal } from '../../platform/signal.ts';
import { Widget } from '../../platform/widget.ts';
import { onClick } from '../../widgets/taps.ts';
import './texts.ts';

export interface PagingOptions {
  /** Number of pages, and index of the current one. */
  pages: number;
  page: number;
  /** Number of adjacent pages to show around the current one. */
  count: number;
}

/** Buttons for the pages of a long list. */
export class kp_paging extends Widget<PagingOptions> {
  static override defaults: PagingOptions = { pages: 1, page: 0, count: 5 };
  readonly navigate = new Signal<number>();

  protected override create(): void {
    super.create();
    this.element.classList.add('paging');
    this.element.role = 'navigation';
    this.element.ariaLabel = string('labelPages');
    this.draw();
  }

  set(page: number, pages: number): void {
    Object.assign(this.options, { page, pages });
    this.draw();
  }

  private draw(): void {
    const { page, pages, count } = this.options;
    this.element.hidden = pages <= 1;
    const shown = pagesAround(page, pages, count);
    setContent(
      this.element,
      ...shown.map((one) => (one === undefined ? make('span', '', '...') : this.button(one))),
    );
  }

  private button(page: number): HTMLElement {
    const button = make('button', 'page', String(page + 1));
    button.ariaLabel = string('labelPage', page + 1);
    if (page === this.options.page) {
      button.classList.add('selected');
      button.ariaCurrent = 'page';
      return button;
    }
    onClick(button, () => {
      this.set(page, this.options.pages);
      this.navigate.publish(page);
    });
    return button;
  }
}

/**
 * Returns the pages to show: those around the current one, the first and the last. `undefined` stands for a gap of
 * several pages.
 */
export function pagesAround(current: number, pages: number, count: number): (number | undefined)[] {
  const page = Math.min(Math.max(current, 0), pages - 1);
  let start = Math.max(page - Math.floor(count / 2), 0);
  let end = start + count;
  if (end > pages) {
    end = pages;
    start = Math.max(end - count, 0);
  }
  if (start === 2) start = 0;
  if (end + 2 === pages) end = pages;
  const before = start > 0 ? [0, ...(start > 1 ? [undefined] : [])] : [];
  const after = end < pages ? [...(end + 1 < pages ? [undefined] : []), pages - 1] : [];
  return [...before, ...Array.from({ length: end - start }, (_, i) => start + i), ...after];
}
