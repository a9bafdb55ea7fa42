import { Widget } from '../../../platform/widget.ts';
import { prefersReducedMotion } from '../../../widgets/gcss.ts';

/** Milliseconds without a touch after which animations pause. */
const ALONE = 120_000;

/** Frames per second: during an animation, and on average. */
export const RATE = 20;
export const AVERAGE = 4;

/**
 * A widget that is animated now and then, while the player can see it. Continuous animation would drain a phone's
 * battery.
 */
export abstract class AnimatedWidget<O extends object = object> extends Widget<O> {
  private touched = performance.now();

  protected override create(): void {
    super.create();
    this.listenNative(window, 'pointerdown', () => {
      this.touched = performance.now();
    });
  }

  /** Starts one animation, and then calls `scheduleNext`. */
  protected abstract move(): void;

  /**
   * Starts the next animation after about the given number of milliseconds, or as soon as the widget is visible after
   * that.
   */
  protected scheduleNext(time: number): void {
    this.later(
      () => (this.isWatched() ? this.move() : this.scheduleNext(time)),
      time * (0.75 + Math.random() / 2),
    );
  }

  private isWatched(): boolean {
    if (document.hidden || prefersReducedMotion() || performance.now() - this.touched > ALONE) return false;
    const { x, y, width, height } = this.element.getBoundingClientRect();
    // Finds out whether a dialog covers the element, or whether it is outside the window.
    const seen = document.elementFromPoint(x + width / 2, y + height / 2);
    return Boolean(seen && this.element.parentElement?.contains(seen));
  }
}

/** Animates an element at a fixed frame rate, so that simultaneous animations share their frames. */
export function animateInSteps(element: Element, frames: Keyframe[], seconds: number, delay = 0): void {
  const beats = Math.round(seconds * RATE);
  element.animate(frames, {
    duration: (beats * 1000) / RATE,
    delay: (Math.round(delay * RATE) * 1000) / RATE,
    easing: `steps(${beats})`,
    fill: 'backwards',
  });
}
