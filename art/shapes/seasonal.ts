/*
 * Combines pictures from other modules into seasonal variants when the module loads. A building is
 * repainted by a table of colour codes, then gets snow in winter and decorations in front. Goods
 * are repainted in a similar way, or a hat or snow is laid over them. The colour tables depend on
 * the codes used in the source pictures, and a missing source picture counts as an empty string.
 */
import { recoloured } from '../palette.ts';
import { circle, emoji, group, line, oval, path, rect } from '../svg.ts';
import type { Season } from './garlands.ts';
import { goods } from './goods.ts';
import { places } from './places.ts';
import { snow } from './wood.ts';

/** Places and things in each season. They show the effects of the weather, not just an additional symbol. */

/** Decorations in front of a building. */
const FRONT: Record<Season, string> = {
  spring: emoji('tulip', { x: -2, y: 62, size: 38 }) + emoji('hyacinth', { x: 68, y: 64, size: 36 }),
  summer: emoji('sunflower', { x: -6, y: 54, size: 46 }) + emoji('sunflower', { x: 66, y: 60, size: 40 }),
  fall:
    emoji('jack-o-lantern', { x: -3, y: 62, size: 36 }) +
    emoji('maple-leaf', { x: 70, y: 72, size: 26 }) +
    emoji('fallen-leaf', { x: 56, y: 78, size: 20 }),
  winter: oval(50, 95, 50, 7, '#ffffff') + emoji('snowman-without-snow', { x: 66, y: 58, size: 38 }),
};

/** Replacement colours for the roofs. */
const PAINT: Record<Season, Record<string, string>> = {
  spring: {
    '#5a7382': '#c9668a',
    '#7c98a8': '#ee9ab8',
    '#4f9d35': '#ee9ab8',
    '#2b6114': '#a84a70',
    '#ef5b45': '#f08aa6',
    '#c23d2c': '#c9668a',
    '#a83224': '#a84a70',
  },
  summer: {
    '#5a7382': '#2f86b5',
    '#7c98a8': '#6cc3e8',
    '#4f9d35': '#4fb0dc',
    '#2b6114': '#22729c',
    '#ef5b45': '#4fb0dc',
    '#c23d2c': '#2f86b5',
    '#a83224': '#22729c',
  },
  fall: {
    '#5a7382': '#b0662a',
    '#7c98a8': '#e0963f',
    '#4f9d35': '#e0883a',
    '#2b6114': '#8f4a1a',
    '#ef5b45': '#e0883a',
    '#c23d2c': '#b0662a',
    '#a83224': '#8f4a1a',
  },
  winter: {},
};

/** The snow on each roof. */
const CAPS: Record<string, string> = {
  barn: path(
    'M5 50 24 13q2-5 7-5h38q5 0 7 5l19 37q-5 5-9-1-5 3-8-4-6 0-7-8-3 2-5-8H34q-2 10-6 8-1 8-7 8-3 7-8 4-4 6-8 1z',
    '#ffffff',
  ),
  farm: path(
    'M9 50 46 13q4-4 8 0l37 37q-3 6-9 1-5 4-9-3-6 2-8-5-6 1-7-7-8-2-8-2t-8 4q0 5-7 5-2 7-8 5-4 7-9 3-6 5-9-1z',
    '#ffffff',
  ),
  stall: snow(8, 14, 84, 13),
};

/**
 * A season left out here would give no building pictures for it, although the tables above would
 * still have its entries.
 */
const SEASONS: Season[] = ['spring', 'summer', 'fall', 'winter'];

/**
 * Joins from back to front: the summer sun stands behind the building, the snow lies on the roof,
 * and the decorations cover the foot of the walls. For barn in winter the paint table is empty, so
 * the barn keeps its colours and gets its cap and a snowman.
 */
const inSeason = (place: string, season: Season): string =>
  [
    season === 'summer' ? circle(76, 18, 16, '#ffc83a') + circle(76, 18, 22, '#ffe27a', 'opacity=".4"') : '',
    recoloured(places[place] ?? '', PAINT[season]),
    season === 'winter' ? (CAPS[place] ?? '') : '',
    FRONT[season],
  ].join('');

/**
 * Turns brown tones into icy blues for the gavel and the trade picture. The winter workshop
 * repeats two of these blues directly, because its colours are replaced inside emoji.
 */
const FROZEN = {
  '#b57a42': '#9fc8da',
  '#a9713d': '#8ab8cd',
  '#8a5a2c': '#5d8fa8',
  '#7a4a26': '#5d8fa8',
  '#6b4320': '#4a7a92',
  '#e2b07a': '#d8ecf5',
};
/** The cap of the raccoon in the picture of two friends. */
const cap = [
  path('M10 45q0-25 26-25t26 25z', '#a8501a') + path('M13 42q2-20 23-20t23 20z', '#f09a3e'),
  line('M25 40q1-12 6-17M36 40V22M47 40q-1-12-6-17', '#c46a22', 3),
  rect(7, 39, 58, 11, '#a8501a', 5.5) + rect(8, 38, 56, 9, '#ffd9a0', 4.5),
  circle(36, 18, 7, '#ffd9a0'),
].join('');
/**
 * Both hats are centred on x 36 and appended without being moved, so they rely on the position of
 * the raccoon's head in the friends picture. If that picture shifts, both hats have to follow.
 */
const strawHat = [
  oval(36, 43, 40, 9, '#a9690a') + oval(36, 41, 40, 9, '#ffd86b'),
  path('M14 40q0-24 22-24t22 24q-22 7-44 0z', '#f4bd3e') +
    path('M14 40q1-5 1-7 21 7 42 0l1 7q-22 7-44 0z', '#ec4a38'),
].join('');

/**
 * Both tables replace the same two greens of the crest, so its other colours stay as they are.
 */
const LEAFY: Record<string, string> = { '#3f8f1f': '#b0562a', '#6fc13a': '#e0883a' };
const SUNNY: Record<string, string> = { '#3f8f1f': '#22729c', '#6fc13a': '#4fb0dc' };

/**
 * The keys of CAPS decide which buildings get variants: three places times four seasons give
 * twelve names such as farm-fall. Goods have only the variants written out below, so a name like
 * trade-summer does not exist here. The maple leaf on the crest is centred on its disc: 30 plus
 * half of 40 is 50, and 26 plus 20 is 46.
 */
export const seasonal: Record<string, string> = {
  ...Object.fromEntries(
    Object.keys(CAPS).flatMap((place) =>
      SEASONS.map((season) => [`${place}-${season}`, inSeason(place, season)]),
    ),
  ),
  'gavel-winter':
    recoloured(goods.gavel ?? '', FROZEN) + group(snow(0, 0, 60, 9), 36, 8, 0.9, 38) + snow(10, 76, 72, 8),
  'trade-winter': recoloured(goods.trade ?? '', FROZEN) + snow(8, 10, 84, 12),
  'workshop-winter':
    rect(6, 84, 88, 10, '#ffffff', 5) +
    emoji('hammer-and-wrench', {
      x: 6,
      y: 2,
      size: 88,
      colours: { '#9b9b9b': '#8ab8cd', '#d3883e': '#5d8fa8' },
    }) +
    snow(10, 84, 80, 12),
  'crest-fall':
    recoloured(goods.crest ?? '', LEAFY) +
    circle(50, 46, 25, '#fff1d6') +
    emoji('maple-leaf', { x: 30, y: 26, size: 40 }),
  'crest-summer': recoloured(goods.crest ?? '', SUNNY),
  'friends-fall': (goods.friends ?? '') + cap,
  'friends-summer': (goods.friends ?? '') + strawHat,
};
