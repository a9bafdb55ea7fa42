import type { Widget } from '../../platform/widget.ts';
import { prefersReducedMotion } from '../../widgets/gcss.ts';

/**
 * Animations for the games of luck. A widget awaits one step after the other. When it has ended, no further step runs.
 */

export const pause = (widget: Widget, duration: number): Promise<void> =>
  new Promise((done) => setTimeout(widget.whileAlive(done), duration));

/** Moves an element, which stays in its last position. With reduced motion, only the time passes. */
export function move(
  widget: Widget,
  element: Element,
  transforms: string[],
  duration: number,
  easing = 'linear',
): Promise<void> {
  if (prefersReducedMotion()) return pause(widget, duration);
  const frames = transforms.map((transform) => ({ transform }));
  const animation = element.animate(frames, { duration, easing, fill: 'forwards' });
  return new Promise((done) => {
    animation.onfinish = widget.whileAlive(() => done());
  });
}
