import type { Sample } from './drag.ts';

/** Pixels per square millisecond. */
const DECELERATION = 0.005;
const BURST = 200;
/** Marks in `steps` that the finger has changed its direction. Differs from every result of `Math.sign`. */
const TURNED = 2;
const FLICK = 20;

export interface Coast {
  dx: number;
  dy: number;
  /** Milliseconds until the content stops. */
  time: number;
}

/** One axis of a scroller: the offset of its content, and the sizes of viewport and content. */
export interface Axis {
  offset: number;
  view: number;
  content: number;
}

export interface Landing {
  to: number;
  /** The share of the distance that remains if the content ends earlier. The time is shortened by the same factor. */
  share: number;
}

/** Returns how far the content moves on after the last moves of a gesture, or undefined if they are not a fling. */
export function coast(moves: readonly Sample[]): Coast | undefined {
  const last = moves.at(-1);
  const burst = last ? moves.filter(({ t }) => last.t - t <= BURST) : [];
  const elapsed = last && burst[0] ? last.t - burst[0].t : 0;
  if (!last || !elapsed) return undefined;
  const vx = steps(burst, 'dx') / elapsed;
  const vy = steps(burst, 'dy') / elapsed;
  const time = Math.max(Math.abs(vx), Math.abs(vy)) / DECELERATION;
  return { dx: distance(vx), dy: distance(vy), time };
}

/** Returns where a fling ends: at most one viewport further, and never beyond the content. */
export function land({ offset, view, content }: Axis, distance: number): Landing {
  const limited = within(distance, -view, view);
  const to = within(offset + limited, Math.min(view - content, 0), 0);
  return { to, share: limited ? 1 - Math.abs((offset + limited - to) / limited) : 0 };
}

/** Returns the page to which a flick leads: the next one, the previous one, or the nearest. */
export function flickTo(axis: Axis, from: number, distance: number): number {
  if (distance < -FLICK && from + 1 < Math.trunc(axis.content / axis.view)) return from + 1;
  if (distance > FLICK && from > 0) return from - 1;
  return nearestPage(axis);
}

/** Returns the nearest page. From the middle of a page on, that is the next one. */
export const nearestPage = ({ offset, view }: Axis): number =>
  Math.floor((Math.floor(view / 2) - offset) / view) || 0;

interface PageDrag {
  /** Pixels. If the last move is longer than `flick`, it decides, whatever the total distance. */
  last: number;
  flick: number;
  /** The total distance in pixels. */
  distance: number;
  width: number;
}

/** Returns the direction in which a drag turns pages: 1 to the next, -1 to the previous, 0 for none. */
export function turn({ last, flick, distance, width }: PageDrag): -1 | 0 | 1 {
  if (Math.abs(last) > flick) return last > 0 ? -1 : 1;
  if (Math.abs(distance) > width / 2) return distance > 0 ? -1 : 1;
  return 0;
}

export const within = (value: number, least: number, most: number): number =>
  Math.max(Math.min(value, most), least);

/**
 * Returns the last move, multiplied by the number of moves since the finger changed its direction: a slow end means a
 * short fling.
 */
function steps(burst: readonly Sample[], axis: 'dx' | 'dy'): number {
  const last = burst.at(-1)?.[axis] ?? 0;
  let direction = Math.sign(last);
  let count = 1;
  for (const move of burst.slice(0, -1).reverse()) {
    const sign = Math.sign(move[axis]);
    if (direction && sign && direction !== sign) direction = TURNED;
    else count++;
  }
  return last * count;
}

const distance = (velocity: number): number =>
  Math.trunc((velocity * Math.abs(velocity)) / (2 * DECELERATION));
