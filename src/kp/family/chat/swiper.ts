import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import type { DragEnd, DragStart } from '../../../widgets/drag.ts';

interface Swipe {
  /** Start position, current position, and length of the last step. */
  sx: number;
  x: number;
  dx: number;
}

/** Distinguishes horizontal swipes from scrolling the list that contains the element. */
export class kp_swiper extends Widget {
  readonly begun = new Signal<DragStart>();
  readonly moved = new Signal<Swipe>();
  readonly released = new Signal<DragEnd>();
  /** A touch that is a swipe or can still become one. */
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
      if (this.swiping) this.released.publish(release);
    });
  }

  /** The first step with a clear direction decides between swiping and scrolling. */
  private onMove(x: number, dx: number, dy: number): void {
    const { start } = this;
    if (!start) return;
    if (!this.swiping) {
      const lean = Math.abs(dx) - Math.abs(dy);
      if (lean < 0) this.start = undefined;
      if (lean <= 0) return;
      this.swiping = true;
      this.begun.publish(start);
    }
    this.moved.publish({ sx: start.x, x, dx });
  }
}
