import { mixed } from '../palette.ts';
import { circle, faded, line, oval, path, rect } from '../svg.ts';

export interface Timber {
  light: string;
  face: string;
  dark: string;
}

export const OAK: Timber = { light: '#d9a566', face: '#c08a4c', dark: '#8f5f2e' };
export const WALNUT: Timber = { light: '#b57a42', face: '#96602f', dark: '#5f3a1a' };
export const MAHOGANY: Timber = { light: '#a85c42', face: '#8a4530', dark: '#55241a' };
export const FROSTED: Timber = { light: '#c4e2ee', face: '#9fc8da', dark: '#6b9db4' };

/** Draws horizontal planks. The picture can be repeated in all directions. */
export function planks(width: number, height: number, { light, face, dark }: Timber, count = 4): string {
  const high = height / count;
  return Array.from({ length: count }, (_, i) => {
    const y = i * high;
    const joint = Math.round(((i * 0.37 + 0.2) % 1) * width);
    const grain = (x: number, at: number, long: number): string =>
      line(
        `M${width * x} ${y + high * at}q${(width * long) / 2} ${high * 0.07} ${width * long} 0`,
        dark,
        2.5,
        'opacity=".28"',
      );
    return [
      rect(0, y, width, high, i % 2 ? face : mixed(face, light)),
      rect(0, y, width, 3, light, 0, 'opacity=".8"'),
      rect(0, y + high - 4, width, 4, dark, 0, 'opacity=".7"'),
      grain(0.08, 0.35, 0.24) + grain(0.5, 0.62, 0.34) + grain(0.36, 0.24, 0.12) + grain(0.14, 0.74, 0.2),
      rect(joint, y, 4, high, dark, 0, 'opacity=".55"') +
        rect(joint + 4, y, 2, high - 4, light, 0, 'opacity=".6"'),
      circle(joint - 9, y + high * 0.28, 2.4, dark) + circle(joint - 9, y + high * 0.72, 2.4, dark),
      circle(joint + 15, y + high * 0.28, 2.4, dark) + circle(joint + 15, y + high * 0.72, 2.4, dark),
    ].join('');
  }).join('');
}

/** Draws a board with round corners and a thick lower edge. */
export function board(
  x: number,
  y: number,
  width: number,
  height: number,
  timber: Timber,
  round = 18,
): string {
  const { light, face, dark } = timber;
  const grain = [0.3, 0.52, 0.74].map((at, i) =>
    line(
      `M${x + width * (0.08 + i * 0.17)} ${y + height * at}q${width * 0.12} ${i % 2 ? 5 : -5} ${width * 0.34} 0`,
      dark,
      3,
      'opacity=".2"',
    ),
  );
  return [
    rect(x, y, width, height, dark, round),
    faded((fill) => rect(x + 3, y + 3, width - 6, height - 13, fill, round - 3), light, face),
    rect(x + round, y + 8, width - 2 * round, 5, '#ffffff', 2.5, 'opacity=".3"'),
    ...grain,
  ].join('');
}

export const post = (x: number, y: number, width: number, height: number, { face, dark }: Timber): string =>
  rect(x, y, width, height, dark, 5) + rect(x, y, width * 0.7, height, face, 5);

export const nail = (x: number, y: number, r = 5): string =>
  circle(x, y + 1.5, r, '#3a2412') +
  circle(x, y, r, '#d8cbb4') +
  circle(x - r * 0.3, y - r * 0.3, r * 0.35, '#ffffff');

/** Draws snow on an edge of a certain width. */
export function snow(x: number, y: number, width: number, deep = 12): string {
  const count = Math.max(2, Math.round(width / 34));
  const step = width / count;
  const drops = Array.from({ length: count }, (_, i) =>
    oval(x + (i + 0.5) * step, y + deep * 0.35, step * 0.58, deep * (0.7 + ((i * 37) % 10) / 22), '#ffffff'),
  );
  return (
    path(
      `M${x} ${y + deep * 0.5}q0 ${-deep} ${deep} ${-deep}h${width - 2 * deep}q${deep} 0 ${deep} ${deep}z`,
      '#ffffff',
    ) + drops.join('')
  );
}
