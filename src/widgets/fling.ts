import type { Sample } from './drag.ts';

/** Pixels per square millisecond. */
const DECELERATION = 0.005;
const BURST = 200;
/** The finger has turned round: no sign of a move equals this. */
const TURNED = 2;
const FLICK = 20;

export interface Coast {
  dx: number;
  dy: number;
  /** Milliseconds until it rests. */
  time: number;
}

/** A scroller seen along one axis: where its content stands, and how large viewport and content are. */
export interface Axis {
  offset: number;
  view: number;
  content: number;
}

export interface Landing {
  to: number;
  /** What the ends of the content leave of the way. They cut the time in the same proportion. */
  share: number;
}

/** How far content coasts after the last moves of a gesture; nothing when they are no fling. */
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

/** Where a coast ends: at most one view on, and never beyond the content. */
export function land({ offset, view, content }: Axis, distance: number): Landing {
  const way = within(distance, -view, view);
  const to = within(offset + way, Math.min(view - content, 0), 0);
  return { to, share: way ? 1 - Math.abs((offset + way - to) / way) : 0 };
}

/** The page to which a flick leads from another: the next one, the one before, or the nearest. */
export function flickTo(axis: Axis, from: number, distance: number): number {
  if (distance < -FLICK && from + 1 < Math.trunc(axis.content / axis.view)) return from + 1;
  if (distance > FLICK && from > 0) return from - 1;
  return nearestPage(axis);
}

/** Half a page or more counts as the next. */
export const nearestPage = ({ offset, view }: Axis): number =>
  Math.floor((Math.floor(view / 2) - offset) / view) || 0;

interface PageDrag {
  /** The last move, in pixels. One longer than `flick` decides, however far the finger has come. */
  last: number;
  flick: number;
  /** The whole way. */
  way: number;
  width: number;
}

/** Which way a drag turns pages: 1 leads to the next. */
export function turn({ last, flick, way, width }: PageDrag): -1 | 0 | 1 {
  if (Math.abs(last) > flick) return last > 0 ? -1 : 1;
  if (Math.abs(way) > width / 2) return way > 0 ? -1 : 1;
  return 0;
}

export const within = (value: number, least: number, most: number): number =>
  Math.max(Math.min(value, most), least);

/** The newest step counts once for every move since the finger last turned round: a slow end means a short way. */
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
