/*
 * Supplies pictures of varieties, breeds and young animals, by name, in `kinds`. Many are an
 * existing emoji that `like` passes on with a table of replacement colours, and some get an extra
 * shape on top. Pumpkins, melon, grain and truffle are drawn from basic shapes instead. The
 * pictures are created once, while the module loads.
 */
import { circle, emoji, faded, line, oval, type Place, path } from '../svg.ts';

/** Varieties, breeds and young animals. Each fills a square of 100. */

const like = (name: string, colours: Record<string, string>, place: Place = {}): string =>
  emoji(name, { size: 100, colours, ...place });

/**
 * Drawn from the outside inwards, so the outline of the middle rib stays whole and the others seem
 * to curve away behind it. The stem comes first, and the body covers its foot.
 */
const ribs = ([light, face, dark]: [string, string, string]): string =>
  [
    path('M48 26q-4-14 8-20l9 5q-9 6-6 16z', '#4f9d35') + path('M54 24q16-12 30-2-12 10-28 6z', '#7cc94a'),
    oval(50, 60, 45, 33, dark),
    oval(20, 58, 17, 28, face) + oval(80, 58, 17, 28, face),
    oval(35, 58, 18, 32, face, `stroke="${dark}" stroke-width="3"`) +
      oval(65, 58, 18, 32, face, `stroke="${dark}" stroke-width="3"`),
    oval(50, 58, 16, 33, face, `stroke="${dark}" stroke-width="3"`),
    oval(43, 42, 5, 9, light, 'opacity=".8"') + oval(24, 46, 4, 8, light, 'opacity=".7"'),
  ].join('');

const melon = [
  oval(50, 56, 46, 36, '#25601c'),
  faded((fill) => oval(50, 54, 45, 34, fill), '#7cc94a', '#3f8f1f'),
  line('M20 32q-10 22 0 44M38 23q-9 31 0 62M62 23q9 31 0 62M80 32q10 22 0 44', '#25601c', 7),
  oval(34, 32, 12, 5, '#ffffff', 'opacity=".45" transform="rotate(-18 34 32)"'),
  line('M50 21q0-10 9-13', '#4f9d35', 6),
].join('');

/**
 * `x` is the foot of the stalk, and the stalk turns around that point at y 94. Four pairs of
 * grains sit at 24, 35, 46 and 57, with a single one at the tip.
 */
const grain = (x: number, lean: number, [face, dark]: [string, string]): string =>
  `<g transform="rotate(${lean} ${x} 94)">${line(`M${x} 94V26`, dark, 4)}${[0, 1, 2, 3]
    .map(
      (i) =>
        oval(x - 6, 24 + i * 11, 5, 9, face, `transform="rotate(-26 ${x - 6} ${24 + i * 11})"`) +
        oval(x + 6, 24 + i * 11, 5, 9, face, `transform="rotate(26 ${x + 6} ${24 + i * 11})"`),
    )
    .join('')}${oval(x, 12, 5, 10, face)}</g>`;
/**
 * The three stalks share one foot and fan out from it, with the upright one in front. At the
 * height of the band the outer ones are about 9.5 from the middle, so its half width of 12 covers
 * them.
 */
const sheaf = (...colours: [string, string]): string =>
  grain(50, -22, colours) +
  grain(50, 22, colours) +
  grain(50, 0, colours) +
  path('M38 66h24v9H38z', '#c23d2c');

const truffle = [
  oval(50, 88, 36, 6, '#43301d', 'opacity=".25"'),
  path('M16 60q-6-26 18-34 14-14 32-4 22 4 20 28 4 28-24 34-38 6-46-24z', '#3b2618'),
  path('M20 56q-4-22 17-28 13-11 27-2 17 4 16 22-2 22-22 24-32 4-38-16z', '#6b4630'),
  ...[
    [36, 40],
    [56, 36],
    [70, 50],
    [46, 56],
    [62, 66],
    [32, 62],
  ].map(([x = 0, y = 0]) => circle(x, y, 4.5, '#8f6448')),
].join('');

const GOLD = { '#fcd53f': '#ffb21f', '#f9c23c': '#e08a05', '#008463': '#c98a12', '#44911b': '#f4c23c' };
/**
 * Three of the colours become the same cream, so the parts that had them merge into one plumage.
 */
const WHITE_FEATHERS = {
  '#6d4534': '#fff6e6',
  '#a56953': '#ecdcc0',
  '#44911b': '#fff6e6',
  '#ff822d': '#fff6e6',
  '#ff6723': '#ffa62b',
};

/**
 * Young animals are smaller than the full square and moved down: a calf of size 84 at 8, 16 is
 * centred and still ends at 100. Their `size` replaces the 100 in `like`, because the place is
 * spread last.
 */
export const kinds: Record<string, string> = {
  pumpkin: ribs(['#ffd9a0', '#ff9433', '#d8661a']),
  'giant-pumpkin': ribs(['#fff0c4', '#ffc23d', '#d98a05']),
  'whole-watermelon': melon,
  wheat: sheaf('#f8c63f', '#c98a1c'),
  barley: sheaf('#e2c07a', '#a8803c'),
  truffle,
  'purple-carrot': like('carrot', { '#ff822d': '#9a5cc8', '#ff6723': '#6f3aa0' }),
  'golden-corn': like('ear-of-corn', GOLD),
  'silver-apple':
    like('red-apple', { '#f8312f': '#c3d0d8', '#00d26a': '#8d9aa3' }) +
    oval(30, 46, 9, 13, '#ffffff', 'opacity=".8"'),
  'red-pepper': like('bell-pepper', { '#44911b': '#ec4a38', '#008463': '#c8392f' }),
  'red-onion': like('onion', { '#f3ad61': '#c9608f', '#d3883e': '#8f3563', '#e19747': '#a8447a' }),
  'new-potato': like('potato', { '#f3ad61': '#f8d596', '#d3883e': '#cf9a52' }),
  'ripe-pineapple': like('pineapple', { '#f3ad61': '#ffc63d', '#e19747': '#e0960f' }),
  'green-olive': like('olive', { '#44911b': '#b3bd3e' }),
  wool: like('yarn', { '#00a6ed': '#fff6e6', '#0074ba': '#d9c6a4' }),
  hen: like('rooster', WHITE_FEATHERS),
  calf: like('cow', { '#636363': '#b5713a', '#9b9b9b': '#d9a866' }, { x: 8, y: 16, size: 84 }),
  lamb: like(
    'ewe',
    { '#cdc4d6': '#ffffff', '#b4acbc': '#e6dccb', '#f3ad61': '#6b6056', '#d3883e': '#4b4038' },
    { x: 8, y: 16, size: 84 },
  ),
  piglet:
    like('pig', { '#ff8687': '#ffb9b4', '#ff5e59': '#f08f8a' }, { x: 10, y: 18, size: 80 }) +
    circle(58, 52, 6, '#e88a84') +
    circle(72, 60, 4.5, '#e88a84'),
};
