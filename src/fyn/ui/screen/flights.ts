import { remove } from '../../../platform/dom.ts';
import { imageAt } from '../../../platform/images.ts';
import { isCalm } from '../../../widgets/gcss.ts';

/** A point of the window, in pixels from its upper left corner. */
export interface Spot {
  left: number;
  top: number;
}

export interface Flight {
  picture: string;
  width: number;
  /** Where its middle is. */
  from: Spot;
  to: Spot;
  /** How large the picture is where it lands. */
  scale: number;
  /** Several take off one by one. */
  count?: number;
}

const DURATION = 800;
const FADE = 300;
const SPREAD = 600;

/** Flights play one after the other, in the order in which they were asked for. */
let last: Promise<unknown> = Promise.resolve();

/**
 * Sends pictures across the game, such as coins into the money box. What they show is asked for when their turn comes:
 * with nothing to show, it is the next one's.
 */
export function fly(prepare: () => Flight | undefined): void {
  last = last
    .then(drawn)
    .then(() => {
      const flight = prepare();
      return flight && play(flight);
    })
    .catch(reportError);
}

/** Over once what has just changed is on the screen: a flight that began before it would stumble. */
async function drawn(): Promise<void> {
  for (let frame = 0; frame < 2 && !calm(); frame++) await new Promise(requestAnimationFrame);
}

/** The middle of an element in the window; nothing for one that is not seen. */
export function spotOf(element: Element | null | undefined): Spot | undefined {
  const { left, top, width, height } = element?.getBoundingClientRect() ?? new DOMRect();
  return width ? { left: left + width / 2, top: top + height / 2 } : undefined;
}

/** With reduced motion, nothing moves. */
export const calm = (): boolean => document.hidden || isCalm();

/** Shows an element for as long as it moves. An animation ends also where its element has gone before. */
export function pass(
  element: HTMLElement,
  frames: Keyframe[],
  options: KeyframeAnimationOptions,
): Promise<void> {
  const over = (): void => remove(element);
  return element.animate(frames, options).finished.then(over, over);
}

/** Sends a picture off at once, beside the flights that wait for one another. */
export function play(
  { picture, width, from, to, scale, count = 1 }: Flight,
  place: Element = document.body,
): Promise<unknown> {
  if (calm()) return Promise.resolve();
  const flights = Array.from({ length: count }, (_, i) => {
    const image = imageAt(picture, 'flying');
    Object.assign(image.style, { left: `${from.left}px`, top: `${from.top}px`, width: `${width}px` });
    place.append(image);
    const end = `translate(${to.left - from.left}px, ${to.top - from.top}px) scale(${scale})`;
    const frames = [
      { offset: 0, opacity: 1 },
      { offset: DURATION / (DURATION + FADE), opacity: 1, transform: end },
      { offset: 1, opacity: 0, transform: end },
    ];
    const delay = (i * SPREAD) / count;
    return pass(image, frames, { duration: DURATION + FADE, delay, easing: 'ease-in-out' });
  });
  return Promise.allSettled(flights);
}
