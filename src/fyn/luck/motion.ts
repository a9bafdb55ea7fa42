import type { Widget } from '../../platform/widget.ts';
import { isCalm } from '../../widgets/gcss.ts';

/** What the games of luck move with. A widget awaits one step after the other, and none follows once it has ended. */

export const pause = (widget: Widget, duration: number): Promise<void> =>
  new Promise((done) => setTimeout(widget.whileHere(done), duration));

/** Moves an element, which stays where it gets to. With reduced motion, the time passes and nothing moves. */
export function move(
  widget: Widget,
  element: Element,
  transforms: string[],
  duration: number,
  easing = 'linear',
): Promise<void> {
  if (isCalm()) return pause(widget, duration);
  const frames = transforms.map((transform) => ({ transform }));
  const animation = element.animate(frames, { duration, easing, fill: 'forwards' });
  return new Promise((done) => {
    animation.onfinish = widget.whileHere(() => done());
  });
}
