import type { Sample } from './drag.ts';

/** Pixels per square millisecond. */
const DECELERATION = 0.005;
const BURST = 200;
/** The finger has turned round: no sign of a move equals this. */
const TURNED = 2;

export interface Coast {
  dx: number;
  dy: number;
  /** Milliseconds until it rests. */
  time: number;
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
