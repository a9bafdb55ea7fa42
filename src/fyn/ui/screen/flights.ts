import { make, remove } from '../../../platform/dom.ts';
import { imageAt } from '../../../platform/images.ts';
import { Drag } from '../../../widgets/drag.ts';
import { prefersReducedMotion } from '../../../widgets/gcss.ts';

/**
 * Animations of money and items. What the player wins flies from where it was earned to where it is kept; what they
 * spend flies the other way. Taps never wait for an animation.
 */

/** A point of the window, in pixels from its upper left corner. */
export interface Spot {
  left: number;
  top: number;
}

export interface Flight {
  picture: string;
  width: number;
  /** Centre of the picture at the start. */
  from: Spot;
  to: Spot;
  /** Scale of the picture when it lands. */
  scale: number;
  /** Number of pictures. They start one after another. */
  count?: number;
  duration?: number;
  /** Runs each time a picture lands; only once if animations are off. */
  landed?: () => void;
}

const DURATION = 650;
const APART = 75;
/** Milliseconds. The longest time that a flight waits for earlier ones to start. */
const MAX_QUEUE_DELAY = 500;
/** Milliseconds. An older touch is not taken as the origin of a reward. */
const RECENT = 5000;
const STEPS = 16;
/** Pixels. Height of the jump at the start, and of the straight descent at the end. */
const JUMP = 110;
/** Pixels. How far several pictures spread to both sides. */
const FAN = 85;

const CRUMBS = 7;

/** Time from which the next flight can start. */
let nextStart = 0;
let underWay: Promise<void> = Promise.resolve();

/** Returns the centre of an element in the window; undefined if the element is not visible. */
export function spotOf(element: Element | null | undefined): Spot | undefined {
  const { left, top, width, height } = element?.getBoundingClientRect() ?? new DOMRect();
  return width ? { left: left + width / 2, top: top + height / 2 } : undefined;
}

/** The element that the current response is about. */
let subject: Element | null = null;

/** Runs the callback. Money that comes or goes meanwhile flies from or to the given element, such as a plot. */
export function withFlightOrigin(place: Element | null, callback: () => void): void {
  subject = place;
  try {
    callback();
  } finally {
    subject = null;
  }
}

/**
 * Returns where the player earns or spends something: the element of the current response, or else the last touched
 * place.
 */
export function flightOrigin(): Spot | undefined {
  const { pressed, byKeys } = Drag;
  if (subject) return spotOf(subject);
  if (byKeys && document.activeElement !== document.body) return spotOf(document.activeElement);
  return pressed && Date.now() - pressed.at < RECENT ? { left: pressed.x, top: pressed.y } : undefined;
}

/** Whether animations are off: the page is hidden, or the player prefers reduced motion. */
export const areAnimationsOff = (): boolean => document.hidden || prefersReducedMotion();

/** Animates an element, then removes it. The promise also resolves if the element is removed early. */
export function animateAndRemove(
  element: HTMLElement,
  frames: Keyframe[],
  options: KeyframeAnimationOptions,
): Promise<void> {
  const over = (): void => remove(element);
  return element.animate(frames, options).finished.then(over, over);
}

/**
 * Lets pictures fly across the window, such as coins into the money box. Simultaneous flights start one after another.
 */
export async function fly(flight: Flight, place: Element = document.body): Promise<void> {
  const { picture, width, from, count = 1, duration = DURATION, landed = () => {} } = flight;
  if (areAnimationsOff()) return landed();
  const now = performance.now();
  const wait = Math.min(Math.max(nextStart - now, 0), MAX_QUEUE_DELAY);
  nextStart = now + wait + count * APART;
  const flights = Array.from({ length: count }, (_, i) => {
    const image = imageAt(picture, 'flying');
    Object.assign(image.style, { left: `${from.left}px`, top: `${from.top}px`, width: `${width}px` });
    place.append(image);
    const delay = wait + i * APART;
    return animateAndRemove(image, keyframesOf(flight, i), { duration, delay, fill: 'backwards' }).then(
      landed,
    );
  });
  const over = Promise.allSettled(flights).then(() => {});
  const before = underWay;
  underWay = over.then(() => before);
  await over;
}

/** Resolves when nothing is flying any more. Large animations wait for this. */
export const allLanded = (): Promise<void> => underWay;

/**
 * Returns the keyframes of a flight: a jump, an arc, and a straight descent that does not cover the digits of the money
 * box. Near the upper edge there is no room to jump, so pictures drop.
 */
function keyframesOf({ from, to, scale, count = 1 }: Flight, index: number): Keyframe[] {
  const x = to.left - from.left;
  const y = to.top - from.top;
  const fan = count > 1 ? (index % 2 ? 1 : -1) * FAN * (1 - index / count) : 0;
  const leave = from.top > 1.5 * JUMP ? -JUMP : JUMP;
  const arrive = y < 0 ? JUMP : -JUMP;
  return Array.from({ length: STEPS + 1 }, (_, step) => {
    const time = step / STEPS;
    // Easing: fast at the start and the end, slow in the middle.
    const t = time + 0.1 * Math.sin(2 * Math.PI * time);
    const [a, b, c] = [3 * t * (1 - t) ** 2, 3 * t ** 2 * (1 - t), t ** 3];
    const size = time < 0.25 ? 0.4 + 3 * time : 1.15 + (scale - 1.15) * ((time - 0.25) / 0.75) ** 2;
    return {
      opacity: step ? 1 : 0,
      transform: `translate(${a * fan + b * x + c * x}px, ${a * leave + b * (y + arrive) + c * y}px) scale(${size})`,
    };
  });
}

const SQUASH: Keyframe[] = [
  { scale: '1' },
  { scale: '1.18 0.84', offset: 0.2 },
  { scale: '0.9 1.14', offset: 0.5 },
  { scale: '1.05 0.96', offset: 0.75 },
  { scale: '1' },
];

/** Squashes an element briefly when something lands on it or leaves it. */
export function bump(element: Element | null | undefined): void {
  if (!areAnimationsOff()) element?.animate(SQUASH, { duration: 320, easing: 'ease-out' });
}

/** Throws particles up from the foot of a plot: crumbs of soil, drops or sparks. */
export function puff(place: Element, of = '', force = 1): void {
  const middle = spotOf(place);
  if (!middle || areAnimationsOff()) return;
  const width = place.clientWidth;
  const crumbs = CRUMBS * force;
  for (let i = 0; i < crumbs; i++) {
    const crumb = make('i', `crumb ${of}`);
    const [left, top] = [middle.left, middle.top + width * 0.28];
    Object.assign(crumb.style, { left: `${left}px`, top: `${top}px`, width: `${width * 0.14}px` });
    document.body.append(crumb);
    const angle = (Math.PI * (i + Math.random())) / crumbs;
    const reach = width * force * (0.7 + 0.6 * Math.random());
    const [x, y] = [Math.cos(angle) * reach, Math.sin(angle) * reach];
    const size = 1 - (i % 3) * 0.25;
    const frames = [
      { transform: 'scale(0.4)', easing: 'ease-out' },
      { transform: `translate(${x * 0.5}px, ${y * -0.5}px) scale(${size})`, offset: 0.45, easing: 'ease-in' },
      { transform: `translate(${x * 0.7}px, ${width * force * 0.1}px) scale(0.3)`, opacity: 0 },
    ];
    void animateAndRemove(crumb, frames, { duration: (420 + (i % 3) * 60) * force });
  }
}
