/*
 * Draws sunflowers, small flowers and tufts of grass as SVG strings around a point that the caller
 * chooses. Shapes behind come first in each string.
 */
import { colour } from '../palette.ts';
import { circle, oval, path } from '../svg.ts';

/** Draws a sunflower from the front, around its centre. */
export function sunflower(r: number): string {
  // The back ring is turned by 15 degrees, half the 30 degrees between twelve petals, so its
  // petals fill the gaps of the front ring.
  const petals = (count: number, fill: string, turn: number): string =>
    Array.from({ length: count }, (_, i) =>
      oval(0, -r * 0.7, r * 0.2, r * 0.32, fill, `transform="rotate(${turn + (i * 360) / count})"`),
    ).join('');
  // A turn of 2.4 radians is close to the golden angle, and the square root spreads the seeds
  // evenly over the area. The last seed lies at about 0.34 r, inside the disc of 0.44 r.
  const seeds = Array.from({ length: 12 }, (_, i) => {
    const [turn, out] = [i * 2.4, r * 0.1 * Math.sqrt(i + 0.5)];
    return circle(Math.cos(turn) * out, Math.sin(turn) * out, r * 0.045, '#4a2a12');
  });
  return [
    petals(12, '#f5a714', 15),
    petals(12, '#ffd23f', 0),
    circle(0, 0, r * 0.5, '#5b3418'),
    circle(0, -r * 0.03, r * 0.44, '#7a4a24'),
    ...seeds,
  ].join('');
}

/** Draws a small flower in the grass. */
export const flower = (x: number, y: number, petals = '#ffffff', r = 4): string =>
  [0, 72, 144, 216, 288]
    .map((turn) => circle(x, y - r, r * 0.72, petals, `transform="rotate(${turn} ${x} ${y})"`))
    .join('') + circle(x, y, r * 0.62, colour.sun);

export const blades = (x: number, y: number, light: string, dark: string): string =>
  path(`M${x - 13} ${y}q-1-13-9-17 13 1 17 11 0-14 7-21 3 11 1 19 5-10 16-13-7 9-7 21z`, dark) +
  path(`M${x - 5} ${y}q1-11 8-19 2 11 0 19z`, light);
