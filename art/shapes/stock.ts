/*
 * Draws the goods of the store as SVG strings when the module loads. Small builders for pails,
 * tickets, tokens and cards hold the shared frame, and the table at the end supplies colours,
 * emoji and counts. Within a builder the shapes run from back to front, so contents are painted
 * before what hides them and badges come last. The keys of the table are the names by which
 * thing.ts finds the pictures.
 */
import { circle, emoji, faded, group, line, oval, path, rect } from '../svg.ts';

/** Tools, feed, tickets and cards from the store; each fills a square of 100. */

const shade = oval(50, 93, 32, 5, '#43301d', 'opacity=".22"');

/**
 * The beetle is placed by its corner and the disc by its centre: 40.5 plus half of 20 is 50.5, and
 * 52 plus 10 is 62, so the beetle sits in the middle of the disc.
 */
const spray = [
  shade,
  path('M30 44q0-10 12-12h18q12 2 12 12v40q0 8-8 8H38q-8 0-8-8z', '#2f7a2c'),
  path('M32 44q0-9 11-10h15q11 1 11 10v36q0 8-8 8H40q-8 0-8-8z', '#7cc94a'),
  rect(44, 20, 14, 14, '#fffaf0') + path('M34 8h26q10 0 12 10v4H46l-2 8h-8l2-8h-4z', '#ec4a38'),
  line('M26 10l-14-5M25 15H10M26 20l-14 5', '#58b7de', 4),
  circle(50.5, 62, 14, '#fffaf0'),
  emoji('lady-beetle', { x: 40.5, y: 52, size: 20 }),
].join('');

/**
 * The metal is given as light, then dark. The handle and the heap come before the body, so the
 * front of the pail hides the lower part of the heap. The dark shape covers the full body and the
 * light one only its left part, which leaves a shaded side on the right.
 */
const pail = (metal: [string, string], heap: string, badge = ''): string =>
  [
    shade,
    line('M18 42Q50-14 82 42', '#877f71', 4.5),
    heap,
    path('M14 42h72l-9 46q-1 5-7 5H30q-6 0-7-5z', metal[1]) + path('M14 42h52l-6 51H30q-6 0-7-5z', metal[0]),
    rect(10, 38, 80, 9, metal[1], 4.5) + rect(10, 36, 80, 8, metal[0], 4),
    badge,
  ].join('');

/**
 * Piles up rows of 6, 5 and 4 grains. Each row starts 6 units further right and 7 higher: the
 * first runs from x 25 to 75 at y 36, the last from 37 to 67 at y 22.
 */
const grains = ['#ffd23f', '#f6b52c', '#ffe27a']
  .flatMap((fill, row) =>
    Array.from({ length: 6 - row }, (_, i) => circle(25 + row * 6 + i * 10, 36 - row * 7, 7, fill)),
  )
  .join('');
/**
 * The lower ends reach y 48, 44 and 40, below the top of the rim at 36, so the pail covers them
 * and the food seems to stick out of it.
 */
const greens =
  emoji('carrot', { x: 14, y: 4, size: 44 }) +
  emoji('red-apple', { x: 48, y: 8, size: 36 }) +
  emoji('leafy-green', { x: 34, y: 2, size: 38 });

/**
 * The stars stay centred on x 35.5 for any count, because the start moves left by half a star, 7
 * units, for each one. One star begins at 28.5, and three begin at 14.5, 28.5 and 42.5. The
 * notches at both sides are cut out of the outline, so the background shows through them.
 */
const ticket = ([light, face, dark]: [string, string, string], stars: number): string =>
  `<g transform="rotate(-12 50 50)">${[
    path('M6 26h88v14a10 10 0 0 0 0 20v14H6V60a10 10 0 0 0 0-20z', dark, 'transform="translate(0 4)"'),
    faded((fill) => path('M6 26h88v14a10 10 0 0 0 0 20v14H6V60a10 10 0 0 0 0-20z', fill), light, face),
    line('M70 30v40', dark, 3, 'stroke-dasharray="4 6"'),
    emoji('fish', { x: 17, y: 27, size: 34 }),
    ...Array.from({ length: stars }, (_, i) =>
      emoji('star', { x: 35.5 - stars * 7 + i * 14, y: 57, size: 14 }),
    ),
    circle(82, 50, 5, dark, 'opacity=".5"'),
  ].join('')}</g>`;

/**
 * The disc is centred at 50, 49. An emoji of size 44 therefore belongs at about 28, 27, as the
 * table passes it.
 */
const token = (inside: string, [light, face, dark]: [string, string, string]): string =>
  circle(50, 54, 43, dark) +
  faded((fill) => circle(50, 49, 43, fill), light, face) +
  circle(50, 49, 33, 'none', `stroke="${dark}" stroke-width="3.5" opacity=".5"`) +
  inside;

/**
 * The colours are light, face, dark. The const assertion keeps them as tuples of three, so card
 * can unpack them as values that surely exist, and it limits the suits to these keys.
 */
const SUITS = {
  Fish: ['#c9effb', '#6cc3e8', '#22729c'],
  Offense: ['#ffd9a0', '#f59a4a', '#a8501a'],
  Storm: ['#d7c2f0', '#9a72cc', '#54338a'],
} as const;

/** Draws a card of the derby with its action. The corner can show an additional detail. */
const card = (suit: keyof typeof SUITS, name: string, corner = ''): string => {
  // The corner emoji is painted last and overlaps the main one, which ends at 72, 66. An empty
  // corner gives an empty string, which adds nothing to the join.
  const [light, face, dark] = SUITS[suit];
  return [
    rect(14, 4, 72, 94, dark, 12),
    faded((fill) => rect(17, 5, 66, 87, fill, 10), light, face),
    rect(23, 11, 54, 75, '#fffaf0', 8),
    emoji(name, { x: 28, y: 22, size: 44 }),
    corner && emoji(corner, { x: 52, y: 58, size: 28 }),
  ].join('');
};

/**
 * The count is only compared with zero, which leaves out the plus. Any other number gives the same
 * picture and is not written on the bag.
 */
const seeds = (count: number): string =>
  group(
    path('M20 10h60l-4 14 6 58q0 10-10 10H28q-10 0-10-10l6-58z', '#b98d55') +
      path('M22 10h56l-4 14 5 52q0 10-9 10H30q-9 0-9-10l5-52z', '#fff1d6') +
      rect(20, 8, 60, 12, '#5fae3a', 3),
    0,
    0,
  ) +
  emoji('seedling', { x: 27, y: 30, size: 46 }) +
  (count ? emoji('plus', { x: 60, y: 60, size: 30 }) : '');

/**
 * The number in a ticket's key agrees with its stars. Both values have to be changed together.
 */
export const stock: Record<string, string> = {
  'bug-spray': spray,
  'super-feed': pail(['#a9bcc6', '#7c919d'], grains),
  'uber-feed': pail(['#ffc83a', '#c98a12'], greens, emoji('star', { x: 32, y: 52, size: 32 })),
  'derby-ticket1': ticket(['#e9b98a', '#c98a52', '#7a4a26'], 1),
  'derby-ticket2': ticket(['#f4f7f9', '#c3cdd4', '#65727b'], 2),
  'derby-ticket3': ticket(['#ffe79a', '#fbbb2b', '#a85f05'], 3),
  'mysterious-token': token(emoji('crystal-ball', { x: 28, y: 27, size: 44 }), [
    '#d7c2f0',
    '#9a72cc',
    '#54338a',
  ]),
  're-gift-token': token(emoji('wrapped-gift', { x: 28, y: 26, size: 44 }), [
    '#ffd0dc',
    '#f08aa6',
    '#a83a5c',
  ]),
  'calendar-token': token(emoji('tear-off-calendar', { x: 28, y: 27, size: 44 }), [
    '#c9effb',
    '#6cc3e8',
    '#22729c',
  ]),
  'extra-planting-limit': seeds(1),
  'derby-card1': card('Fish', 'fish'),
  'derby-card2': card('Fish', 'tropical-fish'),
  'derby-card3': card('Fish', 'shark'),
  'derby-card4': card('Fish', 'fish', 'game-die'),
  'derby-card5': card('Fish', 'fish', 'tropical-fish'),
  'derby-card6': card('Offense', 'hook', 'game-die'),
  'derby-card7': card('Offense', 'hook'),
  'derby-card8': card('Offense', 'hook', 'hook'),
  'derby-card9': card('Offense', 'shield'),
  'derby-card10': card('Offense', 'shield', 'shield'),
  'derby-card11': card('Offense', 'bullseye'),
  'derby-card12': card('Offense', 'eye'),
  'derby-card13': card('Offense', 'eye', 'crown'),
  'derby-card14': card('Storm', 'shark', 'skull-and-crossbones'),
};
