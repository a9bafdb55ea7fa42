/*
 * Assembles the markup of farm objects while the module loads and exports it by name in `goods`.
 * Most objects are layered by hand, with a darker copy slightly lower as the edge or shadow.
 * `sack`, `crate` and `openCrate` are containers that take their contents as markup and decide
 * which layers go behind and in front of it. Some pieces are borrowed: heads, money and the
 * sunflower come from other modules, and `gavel` includes `mallet`.
 */
import { fox, raccoon } from '../characters/heads.ts';
import { circle, emoji, faded, group, line, oval, path, rect } from '../svg.ts';
import { money } from './money.ts';
import { sunflower } from './plants.ts';

/** Objects on a farm. Each fills a square of 100. */

const mallet = `<g transform="rotate(38 52 40)">${[
  rect(47, 34, 11, 62, '#8a5a2c', 5) + rect(47, 34, 6, 62, '#b57a42', 4),
  rect(20, 14, 64, 32, '#7a4a26', 7) + rect(20, 12, 64, 28, '#b57a42', 7),
  rect(29, 12, 7, 32, '#ffc83a') + rect(68, 12, 7, 32, '#ffc83a'),
  rect(24, 16, 56, 5, '#e2b07a', 2.5, 'opacity=".8"'),
].join('')}</g>`;

/**
 * The mallet is painted last, so it lies on the block. It is also exported on its own, so a change
 * to it shows in both pictures.
 */
const gavel = [
  oval(46, 90, 40, 5, '#43301d', 'opacity=".2"'),
  rect(12, 78, 68, 12, '#6b4320', 5) + rect(12, 74, 68, 11, '#a9713d', 5),
  mallet,
].join('');

/**
 * The red half is an arc of radius 34 that closes at y 55, right across the middle of the pale
 * ball. The dark band from 51 to 58 hides that seam.
 */
const bobber = [
  line('M50 4v22', '#7a4a26', 6),
  circle(50, 58, 34, '#8e261d'),
  circle(50, 55, 34, '#fffaf0'),
  path('M16 55a34 34 0 0 1 68 0z', '#ef5b45'),
  rect(16, 51, 68, 7, '#43301d'),
  oval(37, 36, 9, 6, '#ffffff', 'opacity=".6" transform="rotate(-30 37 36)"'),
].join('');

/**
 * The darker shape extends 2 further to the right and 6 further down than the bright one, which
 * gives the bale its thickness.
 */
const hay = [
  oval(50, 88, 46, 6, '#43301d', 'opacity=".2"'),
  path('M8 40q0-8 8-8h60q16 0 16 16v32q0 8-8 8H16q-8 0-8-8z', '#d99a2b'),
  path('M8 38q0-8 8-8h60q14 0 14 14v30q0 8-8 8H16q-8 0-8-8z', '#f6c94f'),
  line('M16 44h18M44 40h20M22 58h26M58 56h22M14 70h16M40 72h24', '#d99a2b', 4),
  rect(26, 30, 7, 54, '#c23d2c') + rect(66, 30, 7, 54, '#c23d2c'),
].join('');

/**
 * `label` is painted last, on the front of the sack. It isn't clipped, so it has to fit by itself:
 * the seedling of size 40 at x 30 is centred on 50.
 */
const sack = (label: string): string =>
  [
    oval(50, 92, 34, 5, '#43301d', 'opacity=".2"'),
    path('M34 26q-22 24-18 52 2 14 18 14h32q16 0 18-14 4-28-18-52z', '#b98d55'),
    path('M34 24q-20 24-17 50 2 13 17 13h30q14 0 16-13 3-28-16-50z', '#dcb47c'),
    path('M30 10q20 8 40 0l-4 16H34z', '#dcb47c') + rect(30, 22, 40, 8, '#c23d2c', 4),
    label,
  ].join('');

/**
 * `inside` comes before the boards, which hide its lower part. They begin at 46, so a chicken of
 * size 56 at y 4 ends at 60 and has its lowest 14 covered. Boards 12 high at intervals of 15 leave
 * gaps of 3, through which the dark back shows.
 */
const crate = (inside: string): string =>
  [
    oval(50, 92, 42, 5, '#43301d', 'opacity=".2"'),
    inside,
    rect(10, 46, 80, 45, '#8a5a2c', 4),
    ...[46, 61, 76].map((y) => rect(10, y, 80, 12, '#c98f52', 3)),
    rect(10, 46, 11, 45, '#a9713d', 3) + rect(79, 46, 11, 45, '#a9713d', 3),
    ...[52, 67, 82].map((y) => circle(15.5, y, 1.8, '#5b3418') + circle(84.5, y, 1.8, '#5b3418')),
  ].join('');

/**
 * The banknote comes first, so that the leather, which begins at y 28, covers its lower part and
 * it seems to stick out. The clasp follows at the end because it lies over the seam.
 */
const wallet = [
  rect(22, 16, 56, 30, '#2f7a2c', 5, 'transform="rotate(-7 50 30)"'),
  rect(22, 14, 56, 30, '#6cc24f', 5, 'transform="rotate(-7 50 30)"'),
  rect(28, 20, 44, 18, 'none', 3, 'stroke="#d8f5b8" stroke-width="2.5" transform="rotate(-7 50 30)"'),
  rect(8, 30, 84, 60, '#553114', 12),
  faded((fill) => rect(8, 28, 84, 56, fill, 12), '#bd844a', '#8f5a2a'),
  line('M15 36h70M15 76h48', '#f0c98f', 2.5, 'stroke-dasharray="5 5"'),
  path('M62 46h32v22H62q-11 0-11-11t11-11z', '#553114') +
    path('M62 44h32v21H62q-10 0-10-10.500t10-10.500z', '#d7a468'),
  circle(64, 54.5, 5, '#ffc83a', 'stroke="#a85f05" stroke-width="2"'),
].join('');

/**
 * The lower fold is painted before the flap, and the seal after both, since it holds the flap
 * down.
 */
const letter = [
  rect(6, 24, 88, 62, '#b98d55', 9),
  rect(6, 20, 88, 62, '#fffaf0', 9),
  path('M6 76 40 46h20l34 30q-2 6-9 6H15q-7 0-9-6z', '#f0dfba'),
  path(
    'M8 26q3-6 9-6h66q6 0 9 6L56 58q-6 5-12 0z',
    '#ffffff',
    'stroke="#dcc48f" stroke-width="3" stroke-linejoin="round"',
  ),
  circle(50, 56, 12, '#96231b') + circle(50, 54, 12, '#ef5b45'),
  path('M50 61q-9-6-6-10 3-3 6 1 3-4 6-1 3 4-6 10z', '#ffffff'),
].join('');

const BALLOON = 'M14 8h52q12 0 12 12v24q0 12-12 12H34L18 70l2-14h-6Q2 56 2 44V20Q2 8 14 8z';
/**
 * Uses the same outline twice. The copy in `shade` is 4 lower and shows as a thick lower edge.
 */
const balloon = (fill: string, shade: string): string =>
  path(BALLOON, shade, 'transform="translate(0 4)"') + path(BALLOON, fill);
/**
 * The negative scale mirrors the yellow balloon, so its tail points the other way. Mirrored shapes
 * extend to the left, hence the shift by 98: x 2 ends up at about 96 and x 78 at about 34. The
 * blue balloon follows and lies in front. Its body is centred on 40, 32, which at a scale of .9 is
 * 36, 28.8, so the dots are grouped around 36, 29.
 */
const chat = [
  `<g transform="translate(98 28) scale(-.82 .82)">${balloon('#ffd257', '#d98a05')}</g>`,
  `<g transform="translate(0 0) scale(.9)">${balloon('#58b9e6', '#22729c')}</g>`,
  circle(20, 29, 4.5, '#fff') + circle(36, 29, 4.5, '#fff') + circle(52, 29, 4.5, '#fff'),
].join('');

/**
 * Each green half is its own path, divided at x 50, so that the right one can be darker. The
 * flower is then moved to 50, 46 and covers part of the dividing line.
 */
const crest = [
  path('M50 4 90 16v34q0 32-40 48Q10 82 10 50V16z', '#553114'),
  path('M50 4 86 15v33q0 29-36 44Q14 77 14 48V15z', '#ffc83a'),
  path('M50 13 78 21v27q0 22-28 35z', '#3f8f1f') + path('M50 13 22 21v27q0 22 28 35z', '#6fc13a'),
  group(sunflower(23), 50, 46),
].join('');

/**
 * The raccoon is slightly larger and painted second, so it is in front where the heads overlap.
 */
const friends = group(fox('happy'), 65, 46, 0.3) + group(raccoon('happy'), 36, 62, 0.34);

const shelf = [
  rect(6, 10, 88, 80, '#553114', 8),
  rect(6, 8, 88, 76, '#b57a42', 8),
  rect(13, 15, 74, 30, '#5b3418', 4) + rect(13, 50, 74, 28, '#5b3418', 4),
  emoji('trophy', { x: 34, y: 13, size: 32 }),
  emoji('1st-place-medal', { x: 18, y: 50, size: 27 }) + emoji('star', { x: 54, y: 50, size: 26 }),
].join('');

/** A badge with a jagged edge. */
const sale = [
  ...[0, 30, 60].map((turn) => rect(14, 18, 72, 72, '#7d1c15', 8, `transform="rotate(${turn} 50 54)"`)),
  ...[0, 30, 60].map((turn) => rect(14, 14, 72, 72, '#ef5b45', 8, `transform="rotate(${turn} 50 50)"`)),
  circle(36, 38, 9, 'none', 'stroke="#fff" stroke-width="7"') +
    circle(64, 62, 9, 'none', 'stroke="#fff" stroke-width="7"'),
  line('M66 30 34 70', '#ffffff', 7),
].join('');

/**
 * The pairs are the centres of the apples on the tree. Each apple consists of a dark disc 1.5
 * lower, the red one and a small highlight.
 */
const apples = [
  emoji('deciduous-tree', { size: 100 }),
  ...[
    [34, 34],
    [58, 22],
    [70, 44],
    [46, 50],
  ].map(
    ([x = 0, y = 0]) =>
      circle(x, y + 1.5, 7, '#96231b') + circle(x, y, 7, '#ef5b45') + circle(x - 2, y - 2.5, 1.8, '#ffffff'),
  ),
].join('');

/** A market board that shows the exchange of two items. */
const trade = [
  rect(18, 60, 9, 36, '#6b4320', 3) + rect(73, 60, 9, 36, '#6b4320', 3),
  rect(4, 14, 92, 62, '#6b4320', 11),
  faded((fill) => rect(4, 11, 92, 60, fill, 11), '#e2b07a', '#b57a42'),
  emoji('carrot', { x: 9, y: 24, size: 34 }) + emoji('egg', { x: 59, y: 24, size: 33 }),
  line('M40 32h17l-6-6M60 50H43l6 6', '#fffaf0', 5.5),
].join('');

/** Draws a crate whose front has fallen open, with its contents. */
const openCrate = (inside: string): string =>
  [
    oval(50, 92, 46, 5, '#43301d', 'opacity=".2"'),
    rect(14, 40, 72, 46, '#5b3418', 4),
    inside,
    path('M14 80h72l10 14H4z', '#8a5a2c') + path('M15 78h70l9 12H6z', '#c98f52'),
    rect(8, 38, 11, 46, '#a9713d', 3) + rect(81, 38, 11, 46, '#a9713d', 3),
  ].join('');

/**
 * The front of the sack and its rim are painted over the seedlings, whose lower ends reach 46 to
 * 52. The rim begins at 34, so the stems seem to come out of the opening.
 */
const openSack = [
  oval(50, 92, 38, 5, '#43301d', 'opacity=".2"'),
  emoji('seedling', { x: 8, y: 0, size: 46 }) + emoji('seedling', { x: 46, y: 2, size: 44 }),
  emoji('seedling', { x: 26, y: 2, size: 50 }),
  path('M18 44q-8 24-4 40 2 9 14 9h44q12 0 14-9 4-16-4-40z', '#b98d55'),
  path('M18 42q-7 24-3 38 2 9 13 9h42q11 0 13-9 4-14-3-38z', '#dcb47c'),
  rect(12, 36, 76, 13, '#b98d55', 6.5) + rect(12, 34, 76, 11, '#eccb9a', 5.5),
].join('');

/**
 * The containers are called while this table is created, so they must be defined above it. If
 * `money` has no `barnbuck`, the fallback leaves that crate without notes.
 */
export const goods: Record<string, string> = {
  'animals-open': openCrate(emoji('hatching-chick', { x: 18, y: 14, size: 66 })),
  'barnbucks-open': openCrate(
    group(money.barnbuck ?? '', 16, 2, 0.7) + group(money.barnbuck ?? '', 16, 28, 0.68),
  ),
  'seeds-open': openSack,
  trade,
  sale,
  apples,
  gavel,
  mallet,
  bobber,
  hay,
  seeds: sack(emoji('seedling', { x: 30, y: 40, size: 40 })),
  animals: crate(emoji('chicken', { x: 22, y: 4, size: 56 })),
  surprise: crate(emoji('wrapped-gift', { x: 24, y: 8, size: 52 })),
  harvest: crate(
    emoji('carrot', { x: 10, y: 14, size: 44 }) +
      emoji('tomato', { x: 50, y: 18, size: 38 }) +
      emoji('ear-of-corn', { x: 30, y: 6, size: 44 }),
  ),
  crate: crate(''),
  wallet,
  letter,
  chat,
  crest,
  friends,
  shelf,
};
