import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import type { DragEnd, DragStart } from '../../../widgets/drag.ts';

interface Swipe {
  /** Where it began, where it is now, and how far the last step went. */
  sx: number;
  x: number;
  dx: number;
}

/** Tells swipes to the side from the scrolling of the list that its element lies in. */
export class kp_swiper extends Widget {
  readonly begun = new Signal<DragStart>();
  readonly moved = new Signal<Swipe>();
  readonly released = new Signal<DragEnd>();
  /** What can still become a swipe, or is one. */
  private start: DragStart | undefined;
  private swiping = false;

  protected override create(): void {
    super.create();
    this.listen('gc.drag.start', (press) => {
      this.start = Object.assign(press, { handled: true, bubble: false });
      this.swiping = false;
    });
    this.listen('gc.drag.move', ({ x, dx, dy }) => this.onMove(x, dx, dy));
    this.listen('gc.drag.end', (release) => {
      this.start = undefined;
      if (this.swiping) this.released.tell(release);
    });
  }

  /** The first step that goes more to one side than to the other decides. */
  private onMove(x: number, dx: number, dy: number): void {
    const { start } = this;
    if (!start) return;
    if (!this.swiping) {
      const lean = Math.abs(dx) - Math.abs(dy);
      if (lean < 0) this.start = undefined;
      if (lean <= 0) return;
      this.swiping = true;
      this.begun.tell(start);
    }
    this.moved.tell({ sx: start.x, x, dx });
  }
}
