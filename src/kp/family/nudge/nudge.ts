import { Widget } from '../../../platform/widget.ts';
import { prefersReducedMotion, rotate } from '../../../widgets/gcss.ts';

export interface NudgeOptions {
  /** Number of tilts, and milliseconds for each. */
  count: number;
  timeout: number;
  /** Degrees. */
  rotation: number;
  onEnd: () => void;
}

/** Shakes an element to attract the player's attention. */
export class kp_nudge extends Widget<NudgeOptions> {
  static override defaults: NudgeOptions = { count: 5, timeout: 100, rotation: 10, onEnd: () => {} };
  private step = 0;
  private cancel = (): void => {};

  protected override create(): void {
    super.create();
    this.start();
  }

  /** Tilts to the other side, and continues until the end. After that, the element can be shaken again. */
  start(): void {
    const { count, timeout, rotation, onEnd } = this.options;
    this.cancel();
    if (!prefersReducedMotion()) rotate(this.element, this.step % 2 ? -rotation : rotation);
    this.step++;
    if (this.step < count) {
      this.cancel = this.later(() => this.start(), timeout);
      return;
    }
    this.step = 0;
    rotate(this.element, 0);
    onEnd();
  }
}
