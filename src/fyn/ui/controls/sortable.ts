import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';

export interface SortableOptions {
  /** The element that scrolls while a row is held near its edge. */
  scroller: HTMLElement;
}

const EDGE = 100;
const SPEED = 8;

/** A list whose rows change places: each by its `.grip`, which is dragged, or moved with the arrow keys. */
export class fyn_sortable extends Widget<SortableOptions> {
  /** The rows, in their new order. */
  readonly sorted = new Signal<HTMLElement[]>();
  private held: { row: HTMLElement; grip: HTMLElement; y: number; pointer: number } | undefined;
  private frame = 0;

  protected override create(): void {
    super.create();
    this.listen('gc.drag.start', (press, { target }) => {
      const grip = target instanceof Element && target.closest<HTMLElement>('.grip');
      const row = grip && this.rows.find((one) => one.contains(grip));
      if (!grip || !row) return;
      Object.assign(press, { handled: true, bubble: false });
      this.held = { row, grip, y: press.y, pointer: press.y };
      row.classList.add('held');
      this.frame = requestAnimationFrame(this.scroll);
    });
    this.listen('gc.drag.move', ({ y }) => {
      if (!this.held) return;
      this.held.pointer = y;
      this.place();
    });
    this.listen('gc.drag.end', () => this.drop());
    this.own(() => cancelAnimationFrame(this.frame));
    this.listenNative(this.element, 'keydown', (event) => this.onKey(event));
  }

  private get rows(): HTMLElement[] {
    return [...this.element.children].filter((row) => row instanceof HTMLElement);
  }

  /** The row follows the finger, and changes places with those that it covers by half. */
  private place(): void {
    if (!this.held) return;
    const { row, y, pointer } = this.held;
    row.style.translate = `0 ${pointer - y}px`;
    const { top, bottom } = row.getBoundingClientRect();
    const { previousElementSibling: above, nextElementSibling: below } = row;
    if (above && top < middleOf(above)) this.swap(row, () => above.before(row));
    else if (below && bottom > middleOf(below)) this.swap(row, () => below.after(row));
  }

  private swap(row: HTMLElement, change: () => void): void {
    const before = row.getBoundingClientRect().top;
    change();
    if (!this.held) return;
    // What the new place has moved it by, the finger has not.
    this.held.y += row.getBoundingClientRect().top - before;
    row.style.translate = `0 ${this.held.pointer - this.held.y}px`;
  }

  private readonly scroll = (): void => {
    if (!this.held) return;
    const { scroller } = this.options;
    const { top, bottom } = scroller.getBoundingClientRect();
    const { pointer } = this.held;
    const step = pointer < top + EDGE ? -SPEED : pointer > bottom - EDGE ? SPEED : 0;
    const before = scroller.scrollTop;
    scroller.scrollTop += step;
    this.held.y -= scroller.scrollTop - before;
    if (scroller.scrollTop !== before) this.place();
    this.frame = requestAnimationFrame(this.scroll);
  };

  private drop(): void {
    if (!this.held) return;
    const { row } = this.held;
    this.held = undefined;
    row.classList.remove('held');
    row.style.translate = '';
    this.sorted.tell(this.rows);
  }

  private onKey(event: KeyboardEvent): void {
    const { target, key } = event;
    const grip = target instanceof Element && target.closest<HTMLElement>('.grip');
    const row = grip && this.rows.find((one) => one.contains(grip));
    if (!row || !['ArrowUp', 'ArrowDown'].includes(key)) return;
    event.preventDefault();
    if (key === 'ArrowUp') row.previousElementSibling?.before(row);
    else row.nextElementSibling?.after(row);
    grip.focus();
    this.sorted.tell(this.rows);
  }
}

function middleOf(element: Element): number {
  const { top, height } = element.getBoundingClientRect();
  return top + height / 2;
}
