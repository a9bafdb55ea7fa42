/*
 * Composes the land around the field from reusable objects, once for each season. Helpers give
 * every object the height of its foot and its finished shapes; the three land functions choose
 * objects and hand them with their ground to one function that sorts them by that height,
 * recolours the greens and joins the markup. Positions and sizes come from remainders of the index
 * instead of random numbers, so the pictures are the same on each run. The lane bypasses this path
 * and looks alike in all seasons.
 */
import { mixed } from '../palette.ts';
import { plainTree, treeOf } from '../shapes/crops.ts';
import { blades, flower, sunflower } from '../shapes/plants.ts';
import { fence } from '../shapes/scenery.ts';
import { thing } from '../shapes/thing.ts';
import { shadow, WILD_THINGS } from '../shapes/wild.ts';
import { type Drawing, draw, emoji, group, line, oval, path, rect } from '../svg.ts';

/**
 * The land around the field, in windows that have room for it. A plot is 100 wide. A phone shows only what is next to
 * the field; the woods begin further out. Both sides repeat vertically, so nothing may touch their upper and lower
 * edges.
 */
const [WIDTH, HEIGHT] = [700, 800];

/**
 * These three pass the test for green in `dyed`, so whatever is drawn with them changes with the
 * season. A replacement that fails the test would stay as it is in autumn and winter.
 */
const [LIGHT, FACE, DARK] = ['#a0da5e', '#5fb336', '#357a22'];

/** An object on the land. Nearer objects are drawn in front of others. */
interface Standing {
  x: number;
  /**
   * The height of the foot, by which `scene` sorts. A greater value is nearer and drawn later.
   */
  y: number;
  /**
   * Already moved to its position, so changing `x` or `y` afterwards would alter the order but not
   * the place.
   */
  shapes: string;
  /**
   * Keeps its own green unless the season is cold.
   */
  isEvergreen?: boolean;
}

/** Places a drawing of 200 by 200, whose foot is at 100, 172. */
const on = (x: number, y: number, size: number, shapes: string): Standing => ({
  x,
  y,
  shapes: group(shapes, x - size / 2, y - size * 0.86, size / 200),
});

/**
 * Three tiers from the lowest up, so that each covers the tip of the one below. The numbers are
 * the height of the base, half the width and the height of the tier: the first spans 36 to 164 and
 * has its tip at 152 - 66 = 86. A smaller face leaves a dark rim, and a narrow strip lights the
 * left side.
 */
const fir = [
  shadow(100, 174, 46),
  rect(90, 146, 20, 28, '#7a4a26', 3),
  ...[
    [152, 64, 66],
    [112, 54, 58],
    [74, 42, 52],
  ].map(
    ([y = 0, half = 0, high = 0]) =>
      path(`M${100 - half} ${y}L100 ${y - high}l${half} ${high}q-${half} 22-${2 * half} 0z`, DARK) +
      path(
        `M${104 - half} ${y - 5}L100 ${y - high}l${half - 4} ${high - 5}q-${half - 4} 14-${2 * half - 8} 0z`,
        FACE,
      ) +
      path(`M${108 - half} ${y - 8}L100 ${y - high}l4 ${high * 0.9}z`, LIGHT, 'opacity=".6"'),
  ),
].join('');

/**
 * Every third tree is a fir, beginning with index 1. Sizes vary with the index: 1 gives a fir of
 * 167, 2 gives a plain tree of 150 + 58 % 50 = 158.
 */
const woods = (x: number, y: number, i: number): Standing =>
  i % 3 === 1
    ? { ...on(x, y, 150 + ((i * 17) % 40), fir), isEvergreen: true }
    : on(x, y, 150 + ((i * 29) % 50), plainTree);

const hay = (x: number, y: number, size: number): Standing =>
  on(x, y, size, shadow(100, 168, 80) + thing('hay', { x: 10, y: 10, size: 180 }));

/**
 * Works in the coordinates of the land instead of going through `on`, so `high` changes the stem
 * without enlarging the flower. The leaves sit at 30 and 45 percent of the stem.
 */
const sunflowerAt = (x: number, y: number, high: number): Standing => ({
  x,
  y,
  shapes: [
    shadow(x, y, 12),
    line(`M${x} ${y}V${y - high}`, DARK, 5),
    path(
      `M${x} ${y - high * 0.3}q-20-2-22-18 20 0 22 18zM${x} ${y - high * 0.45}q18-2 20-18-19 1-20 18z`,
      FACE,
    ),
    group(sunflower(17), x, y - high),
  ].join(''),
});

const well: string = [
  shadow(100, 172, 64),
  path('M46 118h108l-6 48q-48 18-96 0z', '#a3998a') + path('M46 118h108l-2 16q-52 16-104 0z', '#cfc6b6'),
  line('M62 146h22M96 152h24M130 144h14M72 160h26M112 164h22', '#877f71', 4),
  oval(100, 118, 54, 15, '#cfc6b6') + oval(100, 118, 43, 10, '#22729c'),
  rect(50, 42, 9, 78, '#7a4a26', 3) + rect(141, 42, 9, 78, '#7a4a26', 3),
  line('M58 74h84', '#96602f', 7) + line('M100 74v26', '#e0c48f', 3) + path('M90 98h20l-3 17H93z', '#b57a42'),
  path('M28 52 62 18q3-4 8-4h60q5 0 8 4l34 34z', '#b3352a') +
    path('M28 52 62 18q3-4 8-4h60q5 0 8 4l28 28z', '#d8483a'),
].join('');

/**
 * Centred on the origin, so callers place and scale it with a group. The grassy rim is green
 * enough to be dyed; the sand is not.
 */
const shore = (deep: string, face: string, shine: string): string =>
  [
    oval(0, 6, 172, 104, '#6ea83a'),
    oval(0, 0, 168, 100, '#e3c98f') + oval(0, 4, 156, 90, deep) + oval(0, 9, 152, 84, face),
    oval(-40, -18, 70, 24, shine, 'opacity=".6"'),
  ].join('');

const pond: string = [
  shore('#3f9cc9', '#59b4e0', '#8fd3f0'),
  line('M-96 30q12-8 24 0t24 0M10 52q12-8 24 0t24 0M46-34q10-7 20 0t20 0M-20 8q10-7 20 0t20 0', '#dff6fd', 5),
  ...[
    [-84, 52, 20],
    [-52, 66, 14],
    [94, 8, 18],
  ].map(([x = 0, y = 0, r = 0]) => oval(x, y + 2, r, r * 0.5, '#357a22') + oval(x, y, r, r * 0.5, '#7cc94a')),
  flower(-84, 48, '#ffd0dc', 6) + flower(96, 4, '#ffffff', 5),
  thing('duck', { x: 62, y: 22, size: 38 }),
].join('');

/**
 * Has the same shore as the pond, so one can replace the other at the same position and scale.
 */
const ice: string =
  shore('#8fc4da', '#c6e6f2', '#ffffff') +
  line('M-90 40q60-30 130-16M-20-40q40 30 100 34M20 60q30-16 64-14', '#ffffff', 4, 'opacity=".8"');

/** Draws a fence of a certain width, whose posts stand at height `y`. */
const rails = (x: number, y: number, width: number): Standing => ({
  x,
  y,
  shapes:
    oval(x + width / 2, y, width * 0.52, 5, '#2b6114', 'opacity=".25"') +
    group(fence(width, 0, 44), x, y - 44),
});

/**
 * The stems start close together and spread, because the foot uses half of each offset and the tip
 * the whole. Tips are 54, 67, 58 and 71 above the ground, and the two taller stems carry the brown
 * heads.
 */
const reed = (x: number, y: number): Standing => ({
  x,
  y,
  shapes: [-14, -4, 7, 16]
    .map((by, i) => {
      const top = y - 54 - ((i * 13) % 22);
      return (
        line(`M${x + by * 0.5} ${y}Q${x + by * 0.6} ${y - 30} ${x + by} ${top}`, i % 2 ? DARK : FACE, 4) +
        (i % 2 ? rect(x + by - 4, top - 10, 8, 24, '#7a4a26', 4) : '')
      );
    })
    .join(''),
});

const fruitTree = ({ isCold }: Season, fruit: string): string =>
  isCold ? plainTree : treeOf(fruit, '#ffffff', 'ripe');

const carpet = (seed: number, { isCold }: Season): string =>
  Array.from({ length: 26 }, (_, i) => {
    // The remainders keep x from 20 to 679 and y from 24 to 773, clear of the upper and lower
    // edges of the tall pictures. Seed 5 puts the first plant at 25, 39 and the second at 152,
    // 250. In the smaller picture below the field, plants beyond its size fall outside.
    const [x, y] = [20 + ((i * 127 + seed) % 660), 24 + ((i * 211 + seed * 3) % 750)];
    return i % 2 || isCold
      ? blades(x, y, LIGHT, '#79bf3f')
      : flower(x, y, ['#ffffff', '#ffe9a3', '#ffd0dc'][i % 3] ?? '', 5);
  }).join('');

/**
 * None of these counts as green in `dyed`, so paths keep their colour in every season.
 */
const PATH = { face: '#e9d5a4', edge: '#cdb078', light: '#f4e6c3' };
/** Draws a path of a certain width through the grass. */
const way = (d: string, wide: number): string =>
  line(d, PATH.edge, wide + 6, 'transform="translate(0 3)"') + line(d, PATH.face, wide);

interface Season {
  /** The colours of leaves and grass if they are not green, from dark to light. Trees use them in turn. */
  leaves: [dark: string, light: string][];
  /**
   * Also turns the pond to ice, flowers into blades and fruit trees into plain ones, leaves out
   * the sunflowers, and lets evergreens be dyed.
   */
  isCold?: boolean;
}

/**
 * The keys become the endings of the picture names. An empty list of leaves means that nothing is
 * dyed.
 */
const SEASONS: Record<string, Season> = {
  '': { leaves: [] },
  _fall: {
    leaves: [
      ['#a05a14', '#ffd76a'],
      ['#9c4312', '#fba544'],
      ['#8a2f18', '#ee7a4a'],
    ],
  },
  _winter: { leaves: [['#4f8593', '#ffffff']], isCold: true },
};

/** Replaces all green colours. */
const dyed = (shapes: string, [dark, light]: [string, string]): string =>
  shapes.replace(/#[\da-f]{6}\b/gi, (found) => {
    const [r = 0, g = 0, b = 0] = [1, 3, 5].map((at) => Number.parseInt(found.slice(at, at + 2), 16));
    // Green must clearly exceed both other channels. #5fb336 passes, as 179 is more than 106.4 and
    // 64.8; the sand #e3c98f fails, as 201 is less than 254.
    const isGreen = g > r * 1.12 && g > b * 1.2;
    // The green channel decides the place between the two colours: 90 or less gives the dark end,
    // 200 or more the light one, and 179 lies at about 0.81. Shading therefore survives the
    // change.
    return isGreen ? mixed(dark, light, Math.min(Math.max((g - 90) / 110, 0), 1)) : found;
  });

/**
 * The ground comes first, under everything, and takes the first pair of colours. Sorting happens
 * in place, which is harmless while callers pass a new array. The pair depends on the sorted
 * position, so adding an object can change the autumn colours of those in front of it.
 */
const scene = ({ leaves, isCold }: Season, ground: string, standing: Standing[]): string =>
  [{ shapes: ground, isEvergreen: false }, ...standing.sort((a, b) => a.y - b.y)]
    .map(({ shapes, isEvergreen }, i) => {
      // With an empty list the index is NaN and the result undefined, so the shapes stay as drawn.
      const colours = leaves[i % leaves.length];
      return colours && (isCold || !isEvergreen) ? dyed(shapes, colours) : shapes;
    })
    .join('');

/** The positions of the trees on the left side of the field. The right side mirrors them. */
const FOREST = Array.from({ length: 20 }, (_, i): [number, number] => [
  46 + (i % 4) * 80 + ((i * 37) % 30),
  190 + Math.floor(i / 4) * 144 + ((i * 53) % 26),
]);

/**
 * The path belongs to the ground and so runs beneath every object. It begins at 720, beyond the
 * right edge, to leave no gap there, and ends just above the foot of the well.
 */
const start = (season: Season): string =>
  scene(
    season,
    oval(560, 250, 120, 60, LIGHT, 'opacity=".4"') +
      oval(520, 640, 150, 80, LIGHT, 'opacity=".4"') +
      carpet(5, season) +
      way('M720 318Q640 322 580 380T496 570', 34),
    [
      ...FOREST.map(([x, y], i) => woods(x, y, i)),
      on(598, 184, 142, fruitTree(season, 'red-apple')),
      on(452, 262, 164, plainTree),
      rails(384, 700, 186),
      on(628, 470, 84, WILD_THINGS.stones ?? ''),
      on(486, 590, 132, well),
      on(630, 590, 92, WILD_THINGS.bush ?? ''),
      on(596, 756, 144, fruitTree(season, 'tangerine')),
      on(416, 770, 88, WILD_THINGS.stump ?? ''),
    ],
  );

/**
 * Adding 1 to the index shifts the kinds and sizes of the mirrored trees: the first position holds
 * a plain tree on the left but a fir here. Reeds stand around the water, which is part of the
 * ground.
 */
const end = (season: Season): string =>
  scene(
    season,
    oval(150, 220, 130, 60, LIGHT, 'opacity=".4"') +
      carpet(60, season) +
      group(season.isCold ? ice : pond, 196, 402, 0.86),
    [
      ...FOREST.map(([x, y], i) => woods(WIDTH - x, y, i + 1)),
      on(78, 176, 142, fruitTree(season, 'cherries')),
      on(216, 216, 104, WILD_THINGS.bush ?? ''),
      rails(26, 282, 214),
      reed(62, 392),
      reed(318, 372),
      reed(306, 462),
      ...(season.isCold
        ? [on(76, 622, 130, thing('snowman-without-snow', { x: 10, y: 0, size: 180 }))]
        : [sunflowerAt(40, 606, 84), sunflowerAt(76, 618, 100), sunflowerAt(112, 606, 88)]),
      hay(68, 744, 112),
      hay(150, 772, 84),
      on(262, 690, 154, fruitTree(season, 'red-apple')),
    ],
  );

/** The land below the field in an upright window. Its upper part is always visible, the rest rarely. */
const [BELOW, DEEP] = [560, 320];

const below = (season: Season): string =>
  scene(
    season,
    oval(120, 70, 110, 44, LIGHT, 'opacity=".4"') +
      carpet(31, season) +
      group(season.isCold ? ice : pond, 318, 128, 0.66),
    [
      rails(18, 62, 168),
      on(62, 140, 92, WILD_THINGS.bush ?? ''),
      ...(season.isCold
        ? []
        : [sunflowerAt(126, 142, 62), sunflowerAt(152, 152, 74), sunflowerAt(178, 140, 60)]),
      reed(214, 122),
      reed(424, 112),
      on(488, 142, 138, fruitTree(season, 'red-apple')),
      on(530, 226, 120, fir),
      on(438, 240, 84, WILD_THINGS.stones ?? ''),
      on(84, 262, 142, fruitTree(season, 'tangerine')),
      hay(196, 262, 96),
      on(320, 300, 84, WILD_THINGS.stump ?? ''),
    ],
  );

/** The path along the buildings. */
const lane = [
  path('M14 0Q4 50 12 100T14 200Q6 250 12 300T14 400H86Q96 350 88 300T86 200Q94 150 88 100T86 0z', PATH.edge),
  path(
    'M19 0Q9 50 17 100T19 200Q11 250 17 300T19 400H82Q92 350 84 300T82 200Q90 150 84 100T82 0z',
    PATH.face,
  ),
  ...Array.from({ length: 14 }, (_, i) =>
    oval(
      28 + ((i * 31) % 46),
      16 + ((i * 83) % 370),
      3 + (i % 3),
      2 + (i % 2),
      i % 2 ? PATH.light : PATH.edge,
    ),
  ),
].join('');

/** Bright colours, which are also visible on soil. */
const BUTTERFLY = { '#533566': '#e0701a', '#ff822d': '#ffe27a', '#ff6723': '#fff3c4' };

/**
 * Each season adds four entries, such as `outdoorsStart_fall`. The annotation keeps each pair a
 * tuple instead of an array of mixed values.
 */
export const outdoors: Record<string, Drawing> = {
  butterfly: draw(96, 96, emoji('butterfly', { size: 96, colours: BUTTERFLY })),
  ...Object.fromEntries(
    Object.entries(SEASONS).flatMap(([ending, season]): [string, Drawing][] => [
      [`outdoorsStart${ending}`, draw(WIDTH, HEIGHT, start(season))],
      [`outdoorsEnd${ending}`, draw(WIDTH, HEIGHT, end(season))],
      [`outdoorsBelow${ending}`, draw(BELOW, DEEP, below(season))],
      [`outdoorsLane${ending}`, draw(100, 400, lane)],
    ]),
  ),
};
