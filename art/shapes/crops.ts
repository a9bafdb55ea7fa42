/*
 * Draws field crops and trees as SVG fragments for four stages of growth. `bedOf` looks up a crop
 * in the parsed `TABLE`, lets `leaves` or `harvest` draw one plant around the origin, and passes
 * it to `bed`, which repeats it at four places. `treeOf` doesn't use the table: its caller
 * supplies the picture of the fruit and the colour of the blossoms. Both paths take the `DRY`
 * greens for a thirsty plant and add beetles to an ill one.
 */
import { colour, mixed } from '../palette.ts';
import { circle, group, line, oval, path } from '../svg.ts';
import { thing } from './thing.ts';

/** Plants on a field, about 90 wide and high, drawn around the point where they leave the soil. */

export type Stage = 'young' | 'thirsty' | 'ill' | 'ripe';

/**
 * Selects the drawing in both `leaves` and `harvest`. Their tables are typed by `Habit`, so the
 * compiler demands an entry in each of them when a habit is added here.
 */
type Habit = 'root' | 'tuber' | 'bush' | 'stalk' | 'flower' | 'vine' | 'head';

interface Crop {
  habit: Habit;
  /** The picture of the harvested item, and the rotation with which it stands upright. */
  picture: string;
  /**
   * Only `harvest` uses this. A carrot, for example, is turned by -45, while wheat stays at 0.
   */
  turn: number;
  /** The colour of its blossoms or buds, which identify a young plant. */
  bud: string;
}

/**
 * Each row holds name, habit, picture, turn and bud colour, separated by exactly one space. A
 * second space would shift the fields after it. Crops may share a picture: the rows of Lettuce and
 * Cabbage differ only in their names, so both look the same on a field.
 */
const TABLE = `
Carrot root carrot -45 #ff8a2b
PurpleCarrot root purple-carrot -45 #9a5cc8
Lettuce head leafy-green 0 #b5e36f
Cabbage head leafy-green 0 #b5e36f
Corn stalk ear-of-corn -14 #ffd23f
GoldenCorn stalk golden-corn -14 #ffb21f
Tomato bush tomato 0 #ffe27a
Potato tuber new-potato 20 #ffffff
Onion root red-onion 0 #d98ab0
Wheat stalk wheat 0 #f6c94f
Barley stalk barley 0 #dcb46a
Rice stalk sheaf-of-rice 0 #f3d58c
Strawberry bush strawberry 0 #ffffff
Cucumber vine cucumber 0 #ffd23f
BellPepper bush red-pepper 0 #fffaf0
Pepper bush red-pepper 0 #fffaf0
HotPepper bush hot-pepper 0 #fffaf0
Broccoli head broccoli 0 #4f9d35
Eggplant bush eggplant -20 #c59be6
Pea vine pea-pod 0 #ffffff
Bean vine beans 0 #ffb9cb
Garlic root garlic 0 #fff4df
Turnip root ginger-root 0 #d9c8ea
Pumpkin vine pumpkin 0 #ffb21f
GiantPumpkin vine giant-pumpkin 0 #ffb21f
Watermelon vine whole-watermelon 0 #ffd23f
Melon vine melon 0 #ffd23f
Pineapple head ripe-pineapple 0 #f2a13a
Mushroom head mushroom 0 #ec4a38
Blueberry bush blueberries 0 #c9d7ff
Grape bush grapes 0 #d7c2f0
Peanut root peanuts 0 #ffd23f
Sunflower flower sunflower 0 #ffc83a
Tulip flower tulip 0 #ff7ec2
Rose flower rose 0 #e8394a
Flower flower hibiscus 0 #ff7ec2`;

/**
 * `trim` removes the line break at the start of `TABLE`, which would otherwise become a crop with
 * an empty name. If a name occurred twice, the later row would win.
 */
const crops = new Map(
  TABLE.trim()
    .split('\n')
    .map((row): [string, Crop] => {
      const [name = '', habit, picture = '', turn, bud = ''] = row.split(' ');
      // The row `Carrot root carrot -45 #ff8a2b` becomes habit `root`, picture `carrot`, turn -45
      // and bud `#ff8a2b`. The cast checks nothing, so a habit in `TABLE` must be spelt exactly as
      // in `Habit`, or `leaves` and `harvest` find no function to call.
      return [name, { habit: habit as Habit, picture, turn: Number(turn), bud }];
    }),
);

export const isCrop = (name: string): boolean => crops.has(name);
/**
 * Gives undefined for a name that isn't in `TABLE`. Upper and lower case matter.
 */
export const pictureOfCrop = (name: string): string | undefined => crops.get(name)?.picture;

type Greens = [light: string, face: string, dark: string];
const FRESH: Greens = ['#9adb5c', '#5fb336', '#357a22'];
const DRY: Greens = ['#dcd67c', '#b3b046', '#80812e'];

/** Draws a leaf that starts at the origin. */
const leaf = (length: number, turn: number, [light, face]: Greens, wide = 0.2): string =>
  `<g transform="rotate(${turn})">${path(
    `M0 0C${length * wide} ${-length * 0.3} ${length * wide} ${-length * 0.75} 0 ${-length}C${-length * wide} ${-length * 0.75} ${-length * wide} ${-length * 0.3} 0 0z`,
    face,
  )}${line(`M0 ${-length * 0.14}V${-length * 0.8}`, light, length * 0.05)}</g>`;

/**
 * Leaves get shorter the further they lean. With a length of 38, a leaf at 58 degrees measures 38
 * * (1 - 58 / 260), about 29.5, and an upright one the full 38. If `wide` is left out, the default
 * of `leaf` applies.
 */
const fan = (length: number, turns: number[], greens: Greens, wide?: number): string =>
  turns.map((turn) => leaf(length * (1 - Math.abs(turn) / 260), turn, greens, wide)).join('');

/**
 * The dark circles sit 4 lower than the lighter ones and are slightly larger, which leaves a
 * shaded rim below. Scaling is around the origin, so the shrub stays on the soil at any size.
 */
const shrub = ([light, face, dark]: Greens, size = 1): string =>
  group(
    [
      circle(-20, -22, 21, dark) + circle(21, -22, 21, dark) + circle(0, -38, 25, dark),
      circle(-20, -26, 20, face) + circle(20, -26, 20, face) + circle(0, -42, 23, face),
      oval(-8, -50, 11, 7, light, 'opacity=".75"') + oval(-25, -32, 8, 5, light, 'opacity=".75"'),
    ].join(''),
    0,
    0,
    size,
  );

/**
 * The shadow is 1.5 lower and 1.5 larger than the petals, so it shows mainly below them.
 */
const blossom = (x: number, y: number, r: number, fill: string): string =>
  circle(x, y + 1.5, r + 1.5, '#43301d', 'opacity=".2"') +
  circle(x, y, r, fill) +
  circle(x, y, r * 0.38, colour.sunDark);

/** Draws round leaves on thin stems. Dry ones hang down. */
const tops = ([light, face, dark]: Greens, hang = 0): string =>
  [
    [-24, -38 + hang],
    [24, -38 + hang],
    [0, -50 + hang / 2],
  ]
    .map(([x = 0, y = 0]) =>
      [
        line(`M0 0Q${x * 0.3} ${y * 0.9} ${x} ${y}`, dark, 5),
        circle(x - 8, y, 9, dark) + circle(x + 8, y, 9, dark),
        circle(x, y - 9, 9, face) + circle(x, y - 2, 8, face) + circle(x - 2, y - 11, 3.5, light),
      ].join(''),
    )
    .join('');

const heap =
  path('M-36 10Q-34-10-14-8T14-9T36 10Q0 24-36 10z', '#84502a') +
  path('M-33 3Q-28-9-14-7T14-8T33 2Q14-4 0-2T-33 3z', '#bd7d43');

/** Draws leaves and buds, before there is anything to harvest. */
function leaves({ habit, bud }: Crop, greens: Greens): string {
  // Compares the array itself, not its colours. A copy of `FRESH` would count as dry, so callers
  // must pass the constant.
  const droops = greens !== FRESH;
  // Dry leaves lean half as far again: 58 degrees become 87, almost level, and 84 become 126,
  // which points below the horizontal.
  const lean = droops ? 1.5 : 1;
  const fans = (length: number, turns: number[], wide?: number): string =>
    fan(
      length,
      turns.map((turn) => turn * lean),
      greens,
      wide,
    );
  // Dry buds are blended with the dry leaf colour, so they fade together with the plant.
  const shown = droops ? mixed(bud, greens[1], 0.6) : bud;
  // These are functions so that only the habit that is asked for gets drawn.
  const young: Record<Habit, () => string> = {
    root: () => circle(0, -3, 12, shown) + tops(greens, droops ? 16 : 0),
    tuber: () => shrub(greens, 0.8) + blossom(-12, -28, 6, shown) + blossom(11, -40, 6, shown),
    bush: () =>
      shrub(greens, 0.86) +
      blossom(-14, -32, 7, shown) +
      blossom(14, -22, 7, shown) +
      blossom(6, -46, 6, shown),
    stalk: () =>
      line('M0 0V-66', greens[2], 7) +
      line(
        droops ? 'M0-18q-18-4-24 14M0-34q20-4 26 16' : 'M0-14q-12-26-34-20M0-26q12-26 34-18',
        greens[1],
        8,
      ) +
      line(droops ? 'M0-50q-16-6-20 12M0-58q14-4 18 12' : 'M0-42q-8-22-26-20M0-52q6-20 22-20', greens[0], 7),
    flower: () => line('M0 0V-48', greens[2], 6) + fans(38, [-58, 58], 0.24) + oval(0, -56, 10, 14, shown),
    vine: () =>
      fans(50, [-84, 84, -42, 42], 0.36) +
      fans(34, [0], 0.4) +
      blossom(-12, -14, 9, shown) +
      blossom(17, -22, 7, shown),
    head: () => fans(46, [-76, 76, -42, 42], 0.34) + fans(40, [-14, 16], 0.34) + circle(0, -14, 9, shown),
  };
  return young[habit]();
}

/** Draws the ripe plant. The harvest is large, so that it can be recognised on a phone. */
function harvest({ habit, picture, turn }: Crop): string {
  // Here `x` is the middle of the fruit and `y` its lower edge. `fruit(82, 0, 18)` starts at -41,
  // -64 and ends 18 below the soil line, which is at 0.
  const fruit = (size: number, x: number, y: number): string =>
    thing(picture, { x: x - size / 2, y: y - size, size, rotate: turn });
  // A root is cut off at the clip path `soil`, just below the soil line, and `heap` covers the
  // cut. That clip path is defined in `bed`, so the result of `harvest` belongs inside a bed.
  // Tubers come after `heap` because they lie on top of it.
  const ripe: Record<Habit, () => string> = {
    root: () => `${tops(FRESH)}<g clip-path="url(#soil)">${fruit(82, 0, 18)}</g>${heap}`,
    tuber: () => shrub(FRESH, 0.96) + heap + fruit(42, -21, 8) + fruit(42, 21, 8) + fruit(46, 0, 18),
    bush: () => shrub(FRESH, 1.06) + fruit(56, 0, 2),
    stalk: () => line('M0 0V-50', FRESH[2], 8) + fan(66, [-68, 66, -40, 40], FRESH, 0.13) + fruit(84, 0, -4),
    flower: () => fruit(90, 0, 2),
    vine: () => fan(54, [-88, 88, -50, 50], FRESH, 0.36) + fruit(70, 0, 4),
    head: () => fan(48, [-80, 80], FRESH, 0.34) + fruit(80, 0, 4),
  };
  return ripe[habit]();
}

/**
 * The upper row comes first, so the lower one is painted over it. Plants about 90 wide reach from
 * 9 to 99 and from 101 to 191, so neighbours in a row hardly touch.
 */
const PLACES = [
  [54, 92],
  [146, 92],
  [54, 172],
  [146, 172],
] as const;

/** Hides what is below the soil. */
const BURIED = '<clipPath id="soil"><path d="M-60-120H60V2H-60z"/></clipPath>';

/** Draws the same plant at each position of a bed, the nearer ones in front. */
function bed(name: string, plant: string, damp: boolean): string {
  // Contains crop and stage, as in `bed-Carrot-ripe`, so that different beds on one page don't
  // pick up each other's plant. The id `soil` may repeat because its shape is the same in each
  // bed.
  const id = `bed-${name}`;
  // The patches of soil are painted before the first plant, so none of them covers a leaf. Damp
  // soil gets larger and darker patches.
  const soil = PLACES.map(([x, y]) =>
    oval(x, y, damp ? 40 : 30, damp ? 11 : 7, '#43250f', `opacity="${damp ? 0.42 : 0.25}"`),
  );
  // The markup of the plant is stored once and referenced four times, which keeps the picture
  // small.
  const copies = PLACES.map(([x, y]) => `<use href="#${id}" x="${x}" y="${y}"/>`);
  return `<defs>${BURIED}<g id="${id}">${plant}</g></defs>${soil.join('')}${copies.join('')}`;
}

const CRACKS = 'M84 58l12 10-4 12M100 132l-10 10 8 8M24 120l12-8M176 118l-12-6M96 100l14-4';

/** Draws a whole plot of a crop, in a square of 200. */
export function bedOf(name: string, stage: Stage): string {
  const crop = crops.get(name);
  // An unknown crop yields an empty string instead of an error.
  if (!crop) return '';
  const id = `${name}-${stage}`;
  if (stage === 'ripe') return bed(id, harvest(crop), false);
  if (stage === 'thirsty')
    return line(CRACKS, '#6b3f1d', 4, 'opacity=".7"') + bed(id, group(leaves(crop, DRY), 0, 0, 0.92), false);
  // Shared by the last two stages. An ill bed is a young one with three beetles painted over it.
  const plants = bed(id, leaves(crop, FRESH), true);
  if (stage === 'young') return plants;
  const guest = (x: number, y: number, size: number): string =>
    thing('lady-beetle', { x, y, size, rotate: 24 });
  return plants + guest(28, 96, 44) + guest(118, 30, 38) + guest(128, 120, 46);
}

const TRUNK =
  path('M88 112q6 34-6 62h38q-12-28-6-62z', '#8a5a2c') + path('M88 112q6 34-6 62h16q0-34 0-62z', '#a9713d');
const CROWN = [
  [54, 86, 36],
  [146, 86, 36],
  [100, 52, 44],
  [100, 98, 42],
] as const;

const SHINE = [
  [80, 38, 18],
  [40, 74, 13],
  [138, 72, 12],
] as const;
/**
 * Centres of the fruits. The larger blossoms of a young tree use the same points, so fruits appear
 * where it bloomed.
 */
const FRUITS = [
  [58, 86],
  [102, 52],
  [144, 90],
  [100, 108],
] as const;

/**
 * All the dark circles come before the first light one. If each pair were drawn together, dark
 * rims would run through the middle of the crown. The dark ones lie 6 lower and are 2 larger, so
 * the shade shows at the bottom.
 */
const round = ([light, face, dark]: Greens): string =>
  [
    TRUNK,
    ...CROWN.map(([x, y, r]) => circle(x, y + 6, r, dark)),
    ...CROWN.map(([x, y, r]) => circle(x, y, r - 2, face)),
    ...SHINE.map(([x, y, r]) => oval(x, y, r, r * 0.6, light, 'opacity=".7"')),
  ].join('');

/**
 * Four fronds in darker tones form the back, and five lighter ones are painted over them. All grow
 * from the top of the trunk at 100, 70.
 */
const palm = ([light, face, dark]: Greens): string => {
  const frond = (turn: number, greens: Greens): string => group(leaf(88, 0, greens, 0.24), 100, 70, 1, turn);
  return [
    path('M90 66q-2 60-14 110h38q-10-50-4-110z', '#8a5a2c') +
      path('M90 66q-2 60-14 110h20q2-50 0-110z', '#a9713d'),
    line('M88 92h20M86 114h22M83 136h25M80 158h28', '#6b4320', 4, 'opacity=".6"'),
    ...[-128, 128, -40, 40].map((turn) => frond(turn, [face, dark, dark])),
    ...[-98, 98, -66, 66, 0].map((turn) => frond(turn, [light, face, dark])),
  ].join('');
};

const SHADOW = oval(100, 176, 54, 10, '#2b3a14', 'opacity=".3"');
export const plainTree = SHADOW + round(FRESH);

/**
 * Fruits that grow on a palm. Any other name gets the round tree.
 */
const TROPICAL = ['banana', 'coconut'];

/** Draws a single tree on its plot, with blossoms, fruits or neither. */
export function treeOf(fruit: string, bud: string, stage: Stage): string {
  const greens = stage === 'thirsty' ? DRY : FRESH;
  const tree = (TROPICAL.includes(fruit) ? palm : round)(greens);
  // Unlike `fruit` in `harvest`, this centres the picture on the point: size 46 at 58, 86 starts
  // at 35, 63.
  const hung = (size: number, x: number, y: number): string =>
    thing(fruit, { x: x - size / 2, y: y - size / 2, size });
  // The second, smaller blossom is 22 to the right, and its height shifts with the index: 18
  // higher for the first pair, level for the last.
  const more: Record<Stage, string> = {
    young: FRUITS.map(([x, y], i) => blossom(x, y, 10, bud) + blossom(x + 22, y - 18 + i * 6, 7, bud)).join(
      '',
    ),
    ripe: FRUITS.map(([x, y]) => hung(46, x, y)).join(''),
    ill: [
      thing('lady-beetle', { x: 36, y: 62, size: 46 }),
      thing('lady-beetle', { x: 112, y: 30, size: 40, rotate: 30 }),
    ].join(''),
    thirsty: '',
  };
  return SHADOW + tree + more[stage];
}
