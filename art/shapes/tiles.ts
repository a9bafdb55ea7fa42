/*
 * Draws plots of land as SVG strings and picks one by the name of the land. Most pictures start
 * with a rounded slab in three colours and add ridges, a fence, water or ornaments on top, from
 * back to front. They are built once when the module loads and kept in a list of patterns, which
 * landNamed searches from the top, so the order of that list decides between several matches.
 */
import { mixed } from '../palette.ts';
import { faded, line, oval, path, rect } from '../svg.ts';
import { sparkle } from './light.ts';
import { blades, flower } from './plants.ts';
import { WILD } from './wild.ts';

/** The land of a plot, in a square of 200, seen from above and slightly from the front. */

interface Ground {
  /**
   * First colour of the slab's fade, also mixed into the tops of the ridges.
   */
  light: string;
  /**
   * Second colour of the fade, and the base from which both ridge colours are mixed.
   */
  face: string;
  /**
   * Colour of the slab's near side, also used to darken the lower part of the ridges.
   */
  edge: string;
}

/**
 * The edge reaches down to y 196 and the surface only to 186, so a strip of 10 units remains
 * visible as the near side. This gives the view slightly from the front.
 */
const ground = ({ light, face, edge }: Ground): string =>
  rect(4, 12, 192, 184, edge, 30) + faded((fill) => rect(4, 4, 192, 182, fill, 30), light, face);

/**
 * A darker edge than face is what makes a slab look thick, so a new kind of ground needs its three
 * tones in that relation.
 */
const SOIL: Ground = { light: '#bd7a40', face: '#a5642f', edge: '#6b3f1d' };
const GOLDEN: Ground = { light: '#ffdf73', face: '#f4b52c', edge: '#a9690a' };
const GRASS: Ground = { light: '#92d356', face: '#76bd3a', edge: '#47852a' };
const SAND: Ground = { light: '#f8e6b4', face: '#ecce8b', edge: '#b08a45' };
const STRAW: Ground = { light: '#ffe18a', face: '#f3c04c', edge: '#b07a1c' };
const STONE: Ground = { light: '#e6dac2', face: '#d0bf9f', edge: '#98845f' };
const SNOW: Ground = { light: '#ffffff', face: '#e3f1f8', edge: '#9fc8da' };

/**
 * The ridge spans x 10 to 190 and y 0 to 30, within the slab's 4 to 196. It starts at y 0 so that
 * rows can set its height by a translation alone: at 62 it ends at 92, and at 140 it ends at 170.
 */
const RIDGE = 'M20 0q40-7 80 0t80 0q10 2 10 14t-10 16q-40 7-80 0t-80 0q-10-3-10-16t10-14z';

/** Draws two raised rows for plants. */
const rows = ({ light, face, edge }: Ground): string =>
  [62, 140]
    .map((y) =>
      [
        path(RIDGE, mixed(face, edge, 0.55), `transform="translate(0 ${y + 7})"`),
        path(RIDGE, mixed(face, light, 0.5), `transform="translate(0 ${y})"`),
        line(
          `M26 ${y + 6}q36-6 70-1M118 ${y + 9}q26 4 52-1`,
          mixed(light, '#ffffff', 0.25),
          4,
          'opacity=".6"',
        ),
      ].join(''),
    )
    .join('');

/**
 * Uses the same colours for the slab and the ridges, so a new soil needs just one Ground.
 */
const ploughed = (soil: Ground): string => ground(soil) + rows(soil);
const field = ploughed(SOIL);

/**
 * These tones are shared by the rails and the posts. The posts follow the rails in the list and so
 * stand in front of them.
 */
const RAILS = { light: '#f0cf9d', face: '#d9a866', dark: '#8f5f2e' };

/** A fence along the far side, behind everything else on the plot. */
const paddock = [
  rect(10, 24, 180, 9, RAILS.dark, 3) + rect(10, 21, 180, 9, RAILS.face, 3),
  rect(10, 44, 180, 9, RAILS.dark, 3) + rect(10, 41, 180, 9, RAILS.face, 3),
  ...[18, 73, 128, 182].map(
    (x) =>
      rect(x - 7, 10, 15, 54, RAILS.dark, 5) +
      rect(x - 7, 9, 13, 51, RAILS.face, 5) +
      rect(x - 6, 9, 5, 49, RAILS.light, 2.5),
  ),
].join('');

/**
 * The fence ends at y 64. The grass and flowers are placed lower than that, so they do not cover
 * it.
 */
const meadow =
  ground(GRASS) +
  oval(100, 128, 82, 42, '#a3de66', 'opacity=".5"') +
  paddock +
  blades(32, 178, '#a8e065', '#5aa52f') +
  blades(170, 110, '#a8e065', '#5aa52f') +
  flower(24, 98) +
  flower(178, 166, '#ffd0dc') +
  flower(150, 182);

/** A bed with hearts around it, where friends can plant something. */
const HEART = 'M0 8Q-16-3-9-11-4-15 0-8 4-15 9-11 16-3 0 8z';
/**
 * Each heart is translated first and scaled second, so the pairs are positions on the tile and are
 * not enlarged by 1.35.
 */
const shared =
  ploughed({ light: '#c98a58', face: '#b27043', edge: '#b8496a' }) +
  rect(9, 9, 182, 172, 'none', 25, 'stroke="#ffb9cb" stroke-width="9"') +
  [
    [100, 23],
    [100, 180],
    [19, 96],
    [181, 96],
  ]
    .map(([x = 0, y = 0]) =>
      path(HEART, '#e8547c', `stroke="#fff" stroke-width="3" transform="translate(${x} ${y}) scale(1.35)"`),
    )
    .join('');

/** The place for gifts, with straw and a ribbon around it. */
const gifts =
  ground(STRAW) +
  line(
    'M34 34l22 10M84 26l-20 12M150 40l-24-8M40 92l18-10M92 70l24 6M160 84l-22 12M30 140l24 4M84 128l-16 14M126 146l24-10M110 110l20 4',
    '#cf962b',
    5,
    'opacity=".65"',
  ) +
  rect(10, 10, 180, 170, 'none', 24, 'stroke="#e0503f" stroke-width="8"') +
  rect(10, 10, 180, 170, 'none', 24, 'stroke="#fff4df" stroke-width="2.5" stroke-dasharray="9 8"');

/**
 * The darker oval lies 4 units lower than the sand and shows as a rim below it. The red dashes use
 * the same oval as the sand, so they follow its border exactly.
 */
const arena =
  ground(SAND) +
  oval(100, 104, 76, 66, '#d9b36a', 'opacity=".55"') +
  oval(100, 100, 76, 66, '#f6dfa6') +
  oval(100, 100, 76, 66, 'none', 'stroke="#e0503f" stroke-width="7" stroke-dasharray="22 18"') +
  line('M70 84l12 6M124 74l-10 8M86 124l14 2M132 118l-12 8', '#cda45c', 5, 'opacity=".6"');

/** A round yard without a border, so that the building on it seems to stand on the lawn. */
const yard =
  oval(100, 166, 92, 26, '#5c9434', 'opacity=".4"') +
  oval(100, 160, 92, 27, '#b8a47f') +
  oval(100, 156, 92, 27, '#dccdb0') +
  line('M18 152h52M84 146h58M150 158h36M36 168h46M96 164h48M58 138h42', '#b8a47f', 4, 'opacity=".7"');

/**
 * The green edge and the thick green outline make the slab look like a pool in a bank of grass.
 * The outline is painted before the waves and the lily pad, which stay inside it.
 */
const pond =
  ground({ light: '#8fd8f2', face: '#4fb0dc', edge: '#2f7a2c' }) +
  rect(8, 8, 184, 174, 'none', 27, 'stroke="#86cf4d" stroke-width="10"') +
  line('M40 60q12-9 24 0t24 0M112 96q12-9 24 0t24 0M46 138q12-9 24 0t24 0', '#dff6fd', 6, 'opacity=".85"') +
  oval(140, 148, 22, 10, '#5db32f') +
  flower(146, 142, '#ffd0dc', 7);

const GLASS = '#e9f8fd';
/**
 * The pane lies over the finished soil at an opacity of 0.24, so the ridges remain visible through
 * it. The bars and the two bright streaks come afterwards, as they belong to the surface of the
 * glass.
 */
const greenhouse =
  ploughed(SOIL) +
  rect(6, 6, 188, 178, '#bfe9fb', 28, 'opacity=".24"') +
  rect(9, 9, 182, 172, 'none', 25, `stroke="${GLASS}" stroke-width="9"`) +
  line('M100 10v170M10 96h180', GLASS, 5, 'opacity=".8"') +
  path('M24 70 72 22h20L24 90zM118 164l58-58v18l-40 40z', '#ffffff', 'opacity=".38"');

/** By a word in the name of the land. The first match counts. */
const LANDS: [word: RegExp, picture: string][] = [
  ...Object.entries(WILD).map(([name, picture]): [RegExp, string] => [RegExp(`wild${name}`, 'i'), picture]),
  [/wild|locked|fence/i, WILD.grass ?? ''],
  [/greenhouse|glass/i, greenhouse],
  [/gold/i, ploughed(GOLDEN) + sparkle(40, 40, 40) + sparkle(166, 120, 30) + sparkle(62, 160, 24)],
  [/water|pond|lake|sea/i, pond],
  [/grass|pasture|meadow|animal/i, meadow],
  [/friend/i, shared],
  [/stocking|gift/i, gifts],
  [/contest|sand|beach/i, arena],
  [/freehold|yard/i, yard],
  [
    /stone|paved/i,
    ground(STONE) + line('M10 66h180M10 124h180M70 8v58M134 66v58M62 124v56', STONE.edge, 5, 'opacity=".4"'),
  ],
  [
    /snow|ice|winter/i,
    ground(SNOW) + line('M30 70q36-14 70 0M96 130q34-14 70 0', '#b9d9e7', 6, 'opacity=".7"'),
  ],
  [/plot|land|soil|dirt|field/i, field],
];

/**
 * Returns undefined if no pattern fits, so the caller has to handle that case. Patterns ignore
 * case and match inside longer words. "Greenhouse Plot" gives the greenhouse, because that entry
 * stands before the one for plot, and "Island" gives the plain field, because it contains "land".
 * A new special land therefore belongs above the general entries.
 */
export const landNamed = (name: string): string | undefined => LANDS.find(([word]) => word.test(name))?.[1];
