import { Widget } from '../../../platform/widget.ts';
import { prefersReducedMotion } from '../../../widgets/gcss.ts';
import type { ImageBuffer } from '../../media/imageBuffer.ts';
import { brushOf } from './brush.ts';

export interface AnimateOptions {
  buffer: ImageBuffer;
  /** The sheet whose first row contains the frames. */
  key: string;
  count: number;
  /** A sheet whose first cell is drawn over every frame. */
  still?: string;
  onEnd?: () => void;
  /** Milliseconds between two frames. */
  timeout: number;
  /** If false, the first frame stays until `start` is called. */
  start: boolean | 0 | 1;
}

/** Plays the frames of a sheet on a canvas. With reduced motion, shows only the last one. */
export class kp_animate extends Widget<AnimateOptions> {
  static override defaults = { count: 0, timeout: 200, start: 1 as const };
  private index = 0;
  private cancel = (): void => {};

  protected override create(): void {
    super.create();
    this.animate();
  }

  /** Goes back to the first frame, which is drawn in the next step. */
  reset(): this {
    this.index = 0;
    return this;
  }

  /** Continues with the next frame. */
  start(): this {
    this.options.start = 1;
    return this.animate();
  }

  private animate(): this {
    const { count, timeout, start, onEnd } = this.options;
    this.cancel();
    if (this.index >= count) return this;
    this.draw(start && prefersReducedMotion() ? count - 1 : this.index);
    this.index++;
    if (!start) return this;
    if (this.index < count) this.cancel = this.later(() => this.animate(), timeout);
    else onEnd?.();
    return this;
  }

  private draw(frame: number): void {
    const { buffer, key, still } = this.options;
    const { element } = this;
    // A canvas that is not in the page yet takes the size of its frames.
    const width = element.clientWidth || buffer.width(key);
    const height = element.clientHeight || buffer.height(key);
    const brush = brushOf(element, width, height);
    buffer.draw(key, 0, frame, brush, 0, 0);
    if (!still) return;
    const x = Math.floor((width - buffer.width(still)) / 2);
    const y = Math.floor((height - buffer.height(still)) / 2);
    buffer.draw(still, 0, 0, brush, x, y, { noClear: true });
  }
}
