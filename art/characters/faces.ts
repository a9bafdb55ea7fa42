/*
 * Draws the parts of a face as SVG strings around a middle line at x = 0, so that heads of
 * different shapes can show the same moods. `both` calls a drawing function once for each side,
 * with the signed distance and the side. Moods without a special case fall through to round eyes
 * and an open mouth.
 */
import { circle, emoji, line, oval, path } from '../svg.ts';

/** Eyes, mouths and moods that all heads share. Heads are drawn around the point between the eyes. */

export type Mood = 'happy' | 'glad' | 'talking' | 'love' | 'worried' | 'grumpy' | 'lonely';

const DARK = '#2b1d16';

/** Draws two eyes, each at the same distance from the centre. */
export function eyes(mood: Mood, apart: number, size = 1.25): string {
  // Subtracting half of 54 centres each heart on its eye. `size` has no effect on hearts.
  if (mood === 'love') return both(apart, (x) => emoji('red-heart', { x: x - 27, y: -30, size: 54 }));
  if (mood === 'glad') {
    // The wide white stroke below the dark one outlines the closed eye, which keeps it visible on
    // dark fur.
    const closed = `M-17 6q17-26 34 0`;
    return both(apart, (x) =>
      [line(closed, '#fff', 13), line(closed, DARK, 6)]
        .map((shape) => `<g transform="translate(${x} 0) scale(${size})">${shape}</g>`)
        .join(''),
    );
  }
  // Lowers pupils and highlights together, so that the eyes look down.
  const look = mood === 'lonely' ? 5 : 0;
  const lid = mood === 'grumpy' ? 'M-20 -17 L18 -7' : mood === 'worried' ? 'M-18 -19 L16 -28' : '';
  return both(apart, (x, side) => {
    // The pupils move 2 towards the nose, but the highlights are not mirrored, so the light falls
    // from the same direction in both eyes.
    const eye =
      oval(0, 0, 15, 18, '#fff') +
      oval(-side * 2, 1 + look, 11, 14, DARK) +
      circle(-4, -4 + look, 4.6, '#fff') +
      circle(4, 6 + look, 2.2, '#fff', 'opacity=".8"');
    // The lids are written for the left eye and mirrored for the right one. An empty lid stays an
    // empty string and draws nothing.
    const brow = lid && line(lid, DARK, 7, `transform="scale(${-side} 1)"`);
    return `<g transform="translate(${x} 0) scale(${size})">${eye}${brow}</g>`;
  });
}

const both = (apart: number, draw: (x: number, side: -1 | 1) => string): string =>
  draw(-apart, -1) + draw(apart, 1);

/** Draws a mouth. Its corners are at y. */
export function mouth(mood: Mood, y: number, width = 22): string {
  const corners = `M${-width} ${y}`;
  if (mood === 'worried' || mood === 'lonely')
    return line(`M${-width * 0.6} ${y + 10}q${width * 0.6} -12 ${width * 1.2} 0`, DARK, 6);
  if (mood === 'grumpy') return line(`M${-width * 0.7} ${y + 8}q${width * 0.7} -8 ${width * 1.4} 0`, DARK, 6);
  const deep = mood === 'talking' ? 34 : 26;
  // `t` mirrors the curve before it, so the left half matches the right one. With a width of 22
  // and a depth of 26, the line runs from -22 to 22, down to 0 at y + 26, and back.
  const open = `${corners}q${width} 8 ${width * 2} 0q${-width * 0.1} ${deep} ${-width} ${deep}t${-width} ${-deep}z`;
  // The tongue ends at 0.62 + 0.36 = 0.98 of the depth, just inside the mouth.
  const tongue = `M${-width * 0.55} ${y + deep * 0.62}q${width * 0.55} ${-deep * 0.3} ${width * 1.1} 0q${-width * 0.2} ${deep * 0.36} ${-width * 0.55} ${deep * 0.36}t${-width * 0.55} ${-deep * 0.36}z`;
  return (
    path(open, '#7a1f24', `stroke="${DARK}" stroke-width="4" stroke-linejoin="round"`) +
    path(tongue, '#ff8a80')
  );
}

export const cheeks = (apart: number, y: number): string =>
  both(apart, (x) => oval(x, y, 14, 9, '#ff7a6b', 'opacity=".45"'));
