/*
 * Hangs a seasonal decoration along a given width. `garland` picks the entry of the season, and
 * three of the four entries pass a string colour and a drawing function to `strung`, which spaces
 * the pieces evenly along a sagging cord. Winter uses `snow` instead. Without a season the result
 * is an empty string.
 */
import { emoji, line, path } from '../svg.ts';
import { snow } from './wood.ts';

/** Decorations along the upper edge of a board, by season. */

const STEP = 46;

/** Draws things on a string that sags between its nails. */
function strung(x: number, y: number, width: number, string: string, hung: (i: number) => string): string {
  const count = Math.max(2, Math.round(width / STEP));
  const step = width / count;
  // `at` counts loops, and its fraction is the position within one. The depth of 16 matches the
  // cord, since a quadratic curve reaches half the height of its control point, here 32. Change
  // both together.
  const sag = (at: number): number => y + 16 * Math.sin((at % 1) * Math.PI);
  const loops = Math.max(1, Math.round(count / 4));
  const loop = width / loops;
  const cord = Array.from({ length: loops }, (_, i) => `M${x + i * loop} ${y}q${loop / 2} 32 ${loop} 0`);
  const things = Array.from({ length: count }, (_, i) => {
    // With a width of 368 there are 8 things on 2 loops of 184. The first is at 23 / 184 = 0.125
    // and hangs about 6 below the nails.
    const at = ((i + 0.5) * step) / loop;
    return `<g transform="translate(${(x + (i + 0.5) * step).toFixed(1)} ${sag(at).toFixed(1)})">${hung(i)}</g>`;
  });
  return line(cord.join(''), string, 5) + things.join('');
}

const FLAGS = ['#ec4a38', '#ffc83a', '#4fb0dc', '#5db32f'];
const flag = (i: number): string => path('M-15-2h30L0 28z', FLAGS[i % FLAGS.length] ?? '');
const leaf = (names: string[], size: number): ((i: number) => string) => {
  return (i) =>
    emoji(names[i % names.length] ?? '', { x: -size / 2, y: -size / 2 + 3, size, rotate: (i * 50) % 90 });
};

export type Season = 'fall' | 'spring' | 'summer' | 'winter';

const GARLANDS: Record<Season, (x: number, y: number, width: number) => string> = {
  spring: (x, y, width) => strung(x, y, width, '#5db32f', leaf(['cherry-blossom', 'blossom'], 32)),
  summer: (x, y, width) => strung(x, y, width, '#fffaf0', flag),
  fall: (x, y, width) => strung(x, y, width, '#8a5a2c', leaf(['maple-leaf', 'fallen-leaf'], 36)),
  // Starts 4 further left and is 8 wider, so the snow overhangs both ends of the board equally.
  winter: (x, y, width) => snow(x - 4, y - 2, width + 8, 14),
};

export const garland = (season: Season | undefined, x: number, y: number, width: number): string =>
  season ? GARLANDS[season](x, y, width) : '';
