import { circle, emoji, faded, line, oval, path, rect } from '../svg.ts';

/** Pictures for the actions on a plot. Each consists of one large shape and fills a square of 100. */

const drop = (x: number, y: number, scale: number): string =>
  path(
    'M0-14q11 14 11 22a11 11 0 0 1-22 0q0-8 11-22z',
    '#ffffff',
    `stroke="#2787b5" stroke-width="3" transform="translate(${x} ${y}) scale(${scale})"`,
  );

const can = [
  line('M58 34q34-14 34 18 0 20-18 26', '#b06c05', 9) + line('M58 34q34-14 34 18 0 20-18 26', '#ffc83a', 4.5),
  path('M40 62 16 34l-8 3-3-9 17-8 4 8 22 22z', '#b06c05'),
  path('M38 58 20 36l4-6 20 20z', '#ffdc6e'),
  path('M34 38h42l4 44q0 8-8 8H38q-8 0-8-8z', '#b06c05'),
  faded((fill) => path('M37 40h36l4 40q0 6-6 6H39q-6 0-6-6z', fill), '#ffe27a', '#fbb91f'),
  oval(55, 39, 21, 5.5, '#8f5a05'),
  drop(10, 56, 0.62) + drop(22, 72, 0.8) + drop(7, 86, 0.6),
].join('');

const weave = 'M18 58h64M20 70h60M23 82h54M34 48v42M50 48v42M66 48v42';
const basket = (inside: string): string =>
  [
    line('M16 48Q50-26 84 48', '#7a4a26', 8) + line('M16 48Q50-26 84 48', '#d9a566', 3.5),
    inside,
    path('M10 46h80l-9 40q-2 8-9 8H28q-7 0-9-8z', '#7a4a26'),
    path('M14 48h72l-8 36q-1 6-7 6H29q-6 0-7-6z', '#d9a566'),
    line(weave, '#9c662f', 3.5),
    rect(7, 43, 86, 10, '#7a4a26', 5) + rect(8, 42, 84, 7, '#eabf84', 3.5),
  ].join('');
const harvest = ['carrot', 'ear-of-corn', 'tomato'].map((name, i) =>
  emoji(name, { x: [8, 48, 31][i], y: [14, 12, 20][i], size: [44, 44, 38][i] }),
);
const presents =
  emoji('wrapped-gift', { x: 14, y: 14, size: 38 }) +
  emoji('wrapped-gift', { x: 46, y: 10, size: 42, colours: { '#fcd53f': '#8fd8f2', '#ffb02e': '#4fb0dc' } });

/** Draws a trophy with a picture of what it is awarded for. */
const award = (name: string): string =>
  emoji('trophy', { size: 92 }) +
  circle(72, 70, 26, '#fffaf0', 'stroke="#b06c05" stroke-width="4"') +
  emoji(name, { x: 54, y: 52, size: 36 });

/** A gift with its lid flying off. */
const unwrapped = [
  rect(18, 48, 64, 46, '#96231b', 6) + rect(18, 48, 64, 42, '#ec4a38', 6),
  rect(43, 48, 14, 42, '#ffc83a'),
  emoji('glowing-star', { x: 28, y: 14, size: 44 }),
  `<g transform="rotate(-20 26 30)">${rect(4, 20, 52, 15, '#96231b', 5)}${rect(4, 18, 52, 14, '#ff7a5c', 5)}${rect(24, 18, 12, 14, '#ffc83a')}</g>`,
  line('M72 20l8-10M82 34l12-4M66 12l2-10', '#ffc83a', 5),
].join('');

const giving = [
  emoji('wrapped-gift', { x: 14, y: 2, size: 72 }),
  path('M4 82q14-22 36-12l22 4q8 4 0 10l-18 1 26-2 16-10q10 0 5 9-18 18-36 16-26 2-40-8z', '#8a5a3a'),
  path('M6 79q14-19 33-9l22 4q6 3 0 7l-20 2 28-2 17-9q7 0 3 6-16 15-34 14-26 1-40-6z', '#f2b98a'),
].join('');

/** A key on a tag, for rented land. */
const rental = [
  rect(6, 10, 88, 84, '#22729c', 22),
  faded((fill) => rect(6, 6, 88, 82, fill, 22), '#a9e2f8', '#4fb0dc'),
  rect(13, 13, 74, 68, 'none', 16, 'stroke="#ffffff" stroke-width="3.5" opacity=".7"'),
  emoji('key', { x: 16, y: 13, size: 68 }),
].join('');

/** Draws the badge of members, a sunflower with a ribbon. */
const member = (inside: string): string =>
  [
    path('M28 60 14 98l17-6 9 10 12-36zM72 60l14 38-17-6-9 10-12-36z', '#a3352a'),
    path('M28 58 16 93l15-5 8 9 12-33zM72 58l12 35-15-5-8 9-12-33z', '#ec4a38'),
    ...[0, 30, 60].map((turn) => rect(17, 9, 66, 66, '#b06c05', 10, `transform="rotate(${turn} 50 42)"`)),
    ...[0, 30, 60].map((turn) => rect(18, 7, 64, 64, '#ffc83a', 10, `transform="rotate(${turn} 50 39)"`)),
    circle(50, 39, 30, '#fffaf0'),
    inside,
  ].join('');

const frame = (inside: string, sky: [string, string]): string =>
  [
    rect(6, 10, 88, 84, '#6b4320', 9) + rect(6, 7, 88, 83, '#c98f52', 9),
    faded((fill) => rect(17, 18, 66, 61, fill, 4), ...sky),
    inside,
    line('M13 14h74', '#eabf84', 3),
  ].join('');

export const tools: Record<string, string> = {
  can,
  'full-basket': basket(harvest.join('')),
  'gift-basket': basket(presents),
  'fields-trophies': award('carrot'),
  'orchard-trophies': award('red-apple'),
  'animals-trophies': award('cow-face'),
  'trade-trophies': award('egg'),
  'friends-trophies': award('red-heart'),
  'fruit-bowl': award('cherries'),
  unwrapped,
  giving,
  rental,
  member: member(emoji('sunflower', { x: 25, y: 12, size: 50 })),
  portrait: frame(emoji('farmer', { x: 21, y: 20, size: 58 }), ['#bfe9fb', '#e6f8fd']),
  'portrait-summer': frame(
    emoji('smiling-face-with-sunglasses', { x: 23, y: 21, size: 54 }) + path('M17 70h66v9H17z', '#f6dfa6'),
    ['#ffd257', '#ff9f5c'],
  ),
  'portrait-winter': frame(emoji('snowman', { x: 23, y: 21, size: 55 }), ['#7fb4d6', '#d8ecf5']),
  // A grey one would be hard to see on the paper background.
  loudspeaker: emoji('loudspeaker', { size: 100, colours: { '#d3d3d3': '#ffc83a' } }),
  'no-catch': emoji('fish', {
    size: 100,
    opacity: 0.45,
    colours: { '#00a6ed': '#a89e8e', '#0074ba': '#877f71', '#26c9fc': '#b9b2a5', '#0084ce': '#877f71' },
  }),
};
