import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';

export interface SortableOptions {
  /** The element that scrolls while a row is held near its edge. */
  scroller: HTMLElement;
}

const EDGE = 100;
const SPEED = 8;

interface Held {
  row: HTMLElement;
  /** The position of the finger at which the row would be in its place, and the current position of the finger. */
  from: Point;
  finger: Point;
  /** The row below the held one. The two have already changed places. */
  over: HTMLElement | undefined;
}

/**
 * A list whose rows the player can reorder, in one or several columns. Each row has a `.grip`, which can be dragged or
 * moved with the arrow keys.
 */
export class fyn_sortable extends Widget<SortableOptions> {
  /** Fires with the rows in their new order. */
  readonly sorted = new Signal<HTMLElement[]>();
  private held: Held | undefined;
  private frame = 0;

  protected override create(): void {
    super.create();
    this.listen('gc.drag.start', (press, { target }) => {
      const grip = target instanceof Element && target.closest<HTMLElement>('.grip');
      const row = grip && this.rows.find((one) => one.contains(grip));
      if (!grip || !row) return;
      Object.assign(press, { handled: true, bubble: false });
      const { x, y } = press;
      this.held = { row, from: { x, y }, finger: { x, y }, over: undefined };
      row.classList.add('held');
      this.frame = requestAnimationFrame(this.scroll);
    });
    this.listen('gc.drag.move', ({ x, y }) => {
      if (!this.held) return;
      this.held.finger = { x, y };
      this.place();
    });
    this.listen('gc.drag.end', () => this.drop());
    this.addCleanup(() => cancelAnimationFrame(this.frame));
    this.listenNative(this.element, 'keydown', (event) => this.onKey(event));
  }

  private get rows(): HTMLElement[] {
    return [...this.element.children].filter((row) => row instanceof HTMLElement);
  }

  /** Moves the row with the finger. Changes its place with the row below its centre. */
  private place(): void {
    const { held } = this;
    if (!held) return;
    const { row } = held;
    follow(held);
    const middle = middleOf(row);
    const over = this.rows.find((one) => one !== row && covers(one, middle));
    if (over === held.over) return;
    held.over = over;
    if (!over) return;
    const before = row.getBoundingClientRect();
    if (this.rows.indexOf(over) < this.rows.indexOf(row)) over.before(row);
    else over.after(row);
    // The new place has moved the row without the finger, so the start position is corrected.
    const { left, top } = row.getBoundingClientRect();
    held.from = { x: held.from.x + left - before.left, y: held.from.y + top - before.top };
    follow(held);
  }

  private readonly scroll = (): void => {
    const { held } = this;
    if (!held) return;
    const { scroller } = this.options;
    const { top, bottom } = scroller.getBoundingClientRect();
    const { y } = held.finger;
    const step = y < top + EDGE ? -SPEED : y > bottom - EDGE ? SPEED : 0;
    const before = scroller.scrollTop;
    scroller.scrollTop += step;
    held.from.y -= scroller.scrollTop - before;
    if (scroller.scrollTop !== before) this.place();
    this.frame = requestAnimationFrame(this.scroll);
  };

  private drop(): void {
    if (!this.held) return;
    const { row } = this.held;
    this.held = undefined;
    row.classList.remove('held');
    row.style.translate = '';
    this.sorted.publish(this.rows);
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
    this.sorted.publish(this.rows);
  }
}

interface Point {
  x: number;
  y: number;
}

function follow({ row, from, finger }: Held): void {
  row.style.translate = `${finger.x - from.x}px ${finger.y - from.y}px`;
}

function middleOf(element: Element): Point {
  const { left, top, width, height } = element.getBoundingClientRect();
  return { x: left + width / 2, y: top + height / 2 };
}

function covers(element: Element, { x, y }: Point): boolean {
  const { left, top, right, bottom } = element.getBoundingClientRect();
  return x >= left && x < right && y >= top && y < bottom;
}
