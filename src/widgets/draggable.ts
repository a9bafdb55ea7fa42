import { Widget } from '../platform/widget.ts';
import { Drag, type DragEnd, type Point } from './drag.ts';
import { offset, removeTransform, translate } from './gcss.ts';

declare module '../platform/events.ts' {
  interface GcEvents {
    'gc.draggable.drop': DragEnd;
    'gc.draggable.end': DragEnd;
  }
}

/** The next dragged element appears above all earlier ones. */
export const Draggable = { zIndex: 1 };

export interface DraggableOptions {
  /** The id of the element that accepts the drop. */
  dropId?: string;
  /** Returns to its place when it is released. */
  noposition: boolean;
  enabled: boolean;
}

/** Base class of widgets that need gestures. */
export class Gestures<O extends object> extends Widget<O> {
  protected override create(): void {
    super.create();
    Drag.start();
    this.addCleanup(() => Drag.stop());
  }
}

/** An element that can be dragged. */
export class gc_draggable<O extends DraggableOptions = DraggableOptions> extends Gestures<O> {
  static override defaults: DraggableOptions = { noposition: false, enabled: true };
  private _start: Point | undefined;

  protected override create(): void {
    super.create();
    if (!this.options.noposition) this.element.style.position = 'absolute';
    this.listen('gc.drag.start', (press, event) => {
      this._start = { x: press.x, y: press.y };
      if (!this.options.enabled) return;
      event.stopPropagation();
      Object.assign(press, { handled: true, bubble: false });
      translate(this.element, 0, 0).style.zIndex = String(Draggable.zIndex++);
    });
    this.listen('gc.drag.move', ({ x, y }) => {
      if (this._start) translate(this.element, x - this._start.x, y - this._start.y);
    });
    this.listen('gc.drag.end', (end) => this.drop(end));
  }

  /** Cancels the current drag. The element returns to its place. */
  cancel(): void {
    this._start = undefined;
    removeTransform(this.element);
  }

  private drop(end: DragEnd): void {
    const start = this._start;
    if (!start) return;
    this.cancel();
    if (!this.options.noposition) {
      const { left, top } = getComputedStyle(this.element);
      this.element.style.left = `${Number.parseFloat(left) + end.x - start.x}px`;
      this.element.style.top = `${Number.parseFloat(top) + end.y - start.y}px`;
    }
    this.raise(this.onTarget(end) ? 'gc.draggable.drop' : 'gc.draggable.end', end);
  }

  /** The target is extended by half the size of the dragged element on each side. */
  private onTarget({ x, y }: Point): boolean {
    const target = this.options.dropId && document.getElementById(this.options.dropId);
    if (!target) return false;
    const { offsetWidth: width, offsetHeight: height } = this.element;
    const { left, top } = offset(target);
    const right = x - (left - Math.floor(width / 2));
    const down = y - (top - Math.floor(height / 2));
    return (
      right >= 0 && down >= 0 && right <= target.offsetWidth + width && down <= target.offsetHeight + height
    );
  }
}

/**
 * Handles every gesture that begins on its element, so that nothing behind it moves. Long text inside can still scroll.
 */
export class gc_undraggable extends Gestures<object> {
  protected override create(): void {
    super.create();
    this.listen('gc.drag.start', (press, event) => {
      event.stopPropagation();
      if (!scrolls(event.target, this.element)) Object.assign(press, { handled: true, bubble: false });
    });
  }
}

/** Whether the browser can scroll the pressed element, or one of its ancestors inside of `within`. */
function scrolls(pressed: EventTarget | null, within: Element): boolean {
  if (!(pressed instanceof Element) || pressed === within) return false;
  const { scrollHeight, clientHeight } = pressed;
  const long = scrollHeight > clientHeight && /auto|scroll/.test(getComputedStyle(pressed).overflowY);
  return long || scrolls(pressed.parentElement, within);
}
