import { circle, faded, line, oval, path } from '../svg.ts';
import { blades, flower } from './plants.ts';

/** Undeveloped land, in a square of 200. It has no border, and looks like higher grass on the lawn. */

const [LIGHT, FACE, DARK] = ['#a0da5e', '#66b23a', '#3f8728'];

/** Uncut grass. */
const overgrown = [
  path(
    'M12 64Q6 30 36 20 70 4 104 10 146 2 172 22 198 44 190 84 200 130 184 162 164 190 124 186 84 198 46 186 8 176 14 132 2 100 12 64z',
    '#8ccb50',
  ),
  oval(84, 78, 56, 34, LIGHT, 'opacity=".45"') + oval(128, 146, 46, 24, LIGHT, 'opacity=".35"'),
].join('');

export const shadow = (x: number, y: number, rx: number, ry = rx * 0.24): string =>
  oval(x, y, rx, ry, '#2b6114', 'opacity=".32"');

const tuft = (x: number, y: number): string => blades(x, y, '#b4e374', DARK);

/** Draws a round part of a bush, lit from above. */
const ball = (x: number, y: number, r: number): string =>
  circle(x, y, r, DARK) +
  circle(x, y - r * 0.1, r * 0.93, FACE) +
  oval(x - r * 0.22, y - r * 0.42, r * 0.46, r * 0.3, LIGHT, 'opacity=".85"');

const stone = (x: number, y: number, r: number): string =>
  shadow(x + r * 0.08, y, r * 1.12) +
  path(
    `M${x - r} ${y}q${-r * 0.1} ${-r * 0.75} ${r * 0.55} ${-r * 0.95} ${r * 0.7} ${-r * 0.3} ${r * 1.1} ${r * 0.2} ${r * 0.5} ${r * 0.4} ${r * 0.35} ${r * 0.75}q${-r} ${r * 0.3} ${-2 * r} 0z`,
    '#a3998a',
  ) +
  path(
    `M${x - r * 0.84} ${y - r * 0.22}q${r * 0.04} ${-r * 0.5} ${r * 0.46} ${-r * 0.62} ${r * 0.6} ${-r * 0.22} ${r * 0.92} ${r * 0.16}q${-r * 0.5} ${r * 0.5} ${-r * 1.38} ${r * 0.46}z`,
    '#cfc6b6',
  );

const bush = [
  shadow(98, 152, 66, 14),
  ball(62, 122, 31) + ball(136, 124, 29) + ball(100, 98, 39) + ball(100, 132, 27),
  ...[
    [84, 84],
    [120, 100],
    [58, 116],
    [98, 126],
    [142, 118],
  ].map(([x = 0, y = 0]) => circle(x, y + 1, 6.5, '#a8322a') + circle(x - 1, y - 1, 5, '#ef5b45')),
  tuft(30, 164) + tuft(170, 172) + flower(164, 54, '#fff3c4', 5),
].join('');

const stump = [
  shadow(104, 152, 58, 13),
  path('M64 92q2 34-14 56 12 8 24 0 6 10 22 8 10 8 22 0 16 4 22-8 12 4 18-4-16-14-14-52z', '#7a4a26'),
  path('M64 92q2 34-14 56 12 8 24 0 4-26 2-50z', '#96602f'),
  oval(104, 92, 40, 18, '#7a4a26') + oval(104, 89, 40, 17, '#e0b27a'),
  oval(104, 89, 26, 10.5, 'none', 'stroke="#b07a42" stroke-width="4"') + oval(104, 89, 10, 4, '#b07a42'),
  // A twig that is still growing.
  line('M132 104q16-6 20-24', '#7a4a26', 5) +
    path('M152 82q-16-4-14-22 18 4 14 22zM152 82q14 0 20-16-18-4-20 16z', FACE),
  tuft(38, 166) + tuft(164, 168) + flower(40, 70, '#ffd0dc', 5) + flower(168, 124, '#ffffff', 4.5),
].join('');

const stones = [
  stone(126, 112, 34) + stone(72, 142, 28) + stone(138, 154, 17),
  tuft(40, 150) + tuft(170, 128) + tuft(104, 170) + tuft(66, 70),
  flower(44, 96, '#ffffff', 5) + flower(152, 54, '#ffd0dc', 5) + flower(170, 168, '#fff3c4', 4.5),
].join('');

const blade = (x: number, y: number, high: number, lean: number, fill: string): string =>
  path(
    `M${x - 6} ${y}Q${x - 5} ${y - high * 0.6} ${x + lean} ${y - high}Q${x + 7} ${y - high * 0.45} ${x + 6} ${y}z`,
    fill,
  );

/** High grass with poppies. */
const grass = [
  shadow(102, 154, 68, 12),
  ...Array.from({ length: 13 }, (_, i) =>
    blade(44 + i * 9.6, 152 + ((i * 5) % 7), 56 + ((i * 23) % 34), ((i * 17) % 31) - 15, i % 3 ? FACE : DARK),
  ),
  ...Array.from({ length: 8 }, (_, i) =>
    blade(52 + i * 14, 160, 30 + ((i * 19) % 22), ((i * 13) % 23) - 11, LIGHT),
  ),
  ...[
    [72, 70],
    [122, 58],
    [146, 92],
  ].map(
    ([x = 0, y = 0]) =>
      line(`M${x + 4} 140Q${x + 4} ${y + 30} ${x} ${y}`, DARK, 3.5) +
      circle(x, y + 2, 10, '#b93425') +
      circle(x, y, 9.5, '#f2614b') +
      circle(x, y, 3.6, '#5f2a17'),
  ),
  tuft(24, 112) + flower(36, 62, '#ffffff', 5) + flower(172, 166, '#fff3c4', 5),
].join('');

/** A fallen trunk with mushrooms. */
const log = [
  shadow(100, 146, 74, 13),
  path('M38 104q-8 20 4 38l112 4q14-20 2-42z', '#7a4a26'),
  path('M38 104q-4 8-4 16l124 4q2-12-2-20z', '#a9713d'),
  line('M66 114q22 4 44 0M92 134q24 3 40-1', '#663d1b', 4, 'opacity=".6"'),
  oval(154, 125, 14, 21, '#663d1b') + oval(155, 125, 12.5, 19, '#e0b27a'),
  oval(155, 125, 6, 10, 'none', 'stroke="#b07a42" stroke-width="3.5"'),
  ...[
    [62, 102, 15],
    [86, 104, 11],
  ].map(
    ([x = 0, y = 0, r = 0]) =>
      path(`M${x - r * 0.35} ${y - r}h${r * 0.7}l${r * 0.1} ${r * 1.1}h${-r * 0.9}z`, '#fff3d6') +
      faded(
        (fill) => path(`M${x - r} ${y - r * 0.8}q0 ${-r * 1.3} ${r} ${-r * 1.3}t${r} ${r * 1.3}z`, fill),
        '#f2705a',
        '#c8392f',
      ) +
      circle(x - r * 0.3, y - r * 1.35, r * 0.18, '#fff') +
      circle(x + r * 0.4, y - r * 1.2, r * 0.14, '#fff'),
  ),
  tuft(28, 160) +
    tuft(122, 172) +
    tuft(174, 90) +
    flower(116, 62, '#ffffff', 5) +
    flower(42, 66, '#fff3c4', 4.5),
].join('');

export const WILD_THINGS: Record<string, string> = { bush, stump, stones, grass, log };

/** The land of each undeveloped plot, by the name of what stands there. */
export const WILD = Object.fromEntries(
  Object.entries(WILD_THINGS).map(([name, things]) => [name, overgrown + things]),
);
