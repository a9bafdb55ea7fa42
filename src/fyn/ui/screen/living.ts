import { Widget } from '../../../platform/widget.ts';
import { isCalm } from '../../../widgets/gcss.ts';

/** Nobody looks at a screen that nobody has touched for so long. */
const ALONE = 120_000;

/** So many pictures a second are drawn while something moves, and on average. */
export const RATE = 20;
export const AVERAGE = 4;

/** Something that moves by itself now and then, while the player can see it. A phone would never rest if it always did. */
export abstract class Living<O extends object = object> extends Widget<O> {
  private touched = performance.now();

  protected override create(): void {
    super.create();
    this.listenNative(window, 'pointerdown', () => {
      this.touched = performance.now();
    });
  }

  /** Moves, and then says how long it rests. */
  protected abstract move(): void;

  /** Lets it move after about so many milliseconds, once somebody looks. */
  protected rest(time: number): void {
    this.later(() => (this.isWatched() ? this.move() : this.rest(time)), time * (0.75 + Math.random() / 2));
  }

  private isWatched(): boolean {
    if (document.hidden || isCalm() || performance.now() - this.touched > ALONE) return false;
    const { x, y, width, height } = this.element.getBoundingClientRect();
    // A dialog would lie there, or the edge of the screen.
    const seen = document.elementFromPoint(x + width / 2, y + height / 2);
    return Boolean(seen && this.element.parentElement?.contains(seen));
  }
}

/** Moves an element. Whatever moves at the same time does so on the same beat, and costs nothing more. */
export function onBeat(element: Element, frames: Keyframe[], seconds: number, delay = 0): void {
  const beats = Math.round(seconds * RATE);
  element.animate(frames, {
    duration: (beats * 1000) / RATE,
    delay: (Math.round(delay * RATE) * 1000) / RATE,
    easing: `steps(${beats})`,
    fill: 'backwards',
  });
}
