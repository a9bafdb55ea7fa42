import { path } from '../svg.ts';

/** Draws ten rays from the centre of a square. */
export function rays(size: number, turn: number, fill: string, opacity = 0.75): string {
  const half = size / 2;
  const beam = `M${half - size * 0.02} ${half}L${half - size * 0.09} 0h${size * 0.18}L${half + size * 0.02} ${half}z`;
  return Array.from({ length: 10 }, (_, i) =>
    path(beam, fill, `opacity="${opacity}" transform="rotate(${turn + i * 36} ${half} ${half})"`),
  ).join('');
}

const TWINKLE = 'M0-44C4-12 12-4 44 0 12 4 4 12 0 44-4 12-12 4-44 0-12-4-4-12 0-44z';

/** Draws a small light around a point. */
export const sparkle = (x: number, y: number, size: number): string =>
  path(
    TWINKLE,
    '#fff6c9',
    `stroke="#ffc83a" stroke-width="5" transform="translate(${x} ${y}) scale(${(size / 96).toFixed(3)})"`,
  );
