/*
 * Builds the sign from back to front: plants, board, grain, lettering and finally the leaves that
 * overlap the board's edges.
 */
import { colour } from './palette.ts';
import { type Drawing, draw, emoji, lettering, path, rect } from './svg.ts';

/** The game's name on a wooden sign, with something growing out of it. */
export function logo(): Drawing {
  // Shared by the three layers of lettering, so that they stay aligned. The lowest layer overrides
  // y after the spread and sits 9 further down as a shadow. The next one adds the green outline,
  // and the last covers the inner half of that outline with plain letters.
  const word = { x: 300, y: 152, size: 122, spacing: 2 };
  return draw(
    600,
    250,
    [
      emoji('sunflower', { x: 40, y: 2, size: 92, rotate: -18 }),
      emoji('seedling', { x: 458, y: 4, size: 86, rotate: 10 }),
      rect(22, 62, 556, 128, colour.woodDark, 30),
      rect(22, 54, 556, 128, colour.wood, 30),
      path(
        'M44 92h512M44 122h512M44 150h512',
        'none',
        `stroke="${colour.woodDark}" stroke-width="3" opacity=".35"`,
      ),
      rect(34, 62, 532, 14, colour.woodLight, 8, 'opacity=".7"'),
      lettering('Furrowfen', {
        ...word,
        y: 161,
        fill: colour.woodDark,
        stroke: colour.woodDark,
        strokeWidth: 22,
      }),
      lettering('Furrowfen', { ...word, fill: colour.white, stroke: colour.leafDark, strokeWidth: 20 }),
      lettering('Furrowfen', { ...word, fill: '#fff6d8' }),
      path('M60 190q10-20 4-34 22 8 18 34zM520 190q-6-24 10-36 4 20 12 36z', colour.leaf),
      path('M78 192q16-10 30-6-4-18-22-20zM500 192q-16-10-26-4 2-16 18-20z', colour.leafLight),
    ].join(''),
  );
}
