import { colour, mixed } from './palette.ts';
import { isThing, thing } from './shapes/thing.ts';
import { circle, faded, line, oval, rect, svg } from './svg.ts';

/**
 * What grows, lives and stands on farms, by the names that the game's servers use: "Corn" is the item itself,
 * "Corn_water" the same on a plot that is thirsty, "Corn_harvest" one that is ripe.
 */

const SIZE = 200;

type Kind = 'crop' | 'tree' | 'animal' | 'thing';

/** Names whose picture is called otherwise. All others are looked up by themselves: "HotPepper" is "hot-pepper". */
const PICTURES: Record<Kind, string> = {
  crop: `Barley:sheaf-of-rice Bean:beans BellPepper:bell-pepper Blueberry:blueberries Broccoli Carrot Corn:ear-of-corn
    Cucumber Eggplant Flower:hibiscus Garlic Grape:grapes Herb HotPepper:hot-pepper Lettuce:leafy-green Melon Mushroom Onion
    Pea:pea-pod Peanut:peanuts Pepper:bell-pepper Pineapple Potato Pumpkin:jack-o-lantern Rice:sheaf-of-rice Rose Strawberry
    Sunflower Tomato Tulip Turnip:ginger-root Watermelon Wheat:sheaf-of-rice`,
  tree: `Apple:red-apple Avocado Banana Cherry:cherries Chestnut Coconut Kiwi:kiwi-fruit Lemon Lime Mango Olive
    Orange:tangerine Peach Pear Plum:grapes`,
  animal: `Bee:honeybee Bull:ox Calf:cow Cat Chick:baby-chick Chicken:rooster Cow Dog Donkey Duck Ewe Goat
    Goose Hen:rooster Horse Lamb:ewe Llama Ox Pig Piglet:pig Pony:horse Rabbit Ram Rooster Sheep:ewe Swan Turkey`,
  thing: `Barn:barn Bling:shelf BugSpray:bug Farmhand:farmer FarmHand:farmer Fertilizer:seeds Hay:hay Key:key Manure:seeds
    Munchies:popcorn Sanctuary:nest-with-eggs Scarecrow:man-farmer Trophy:trophy Zedo:barn`,
};

const kebab = (name: string): string => name.replace(/(?<=[a-z\d])(?=[A-Z])/g, '-').toLowerCase();

const known = new Map(
  Object.entries(PICTURES).flatMap(([kind, names]) =>
    names.split(/\s+/).map((entry): [string, { kind: Kind; picture: string }] => {
      const [name = '', picture = kebab(name)] = entry.split(':');
      return [name, { kind: kind as Kind, picture }];
    }),
  ),
);

const GROUNDS: [word: RegExp, face: string, edge: string][] = [
  [/water|pond|lake|sea/i, '#58b7de', '#22729c'],
  [/grass|pasture|meadow|animal/i, '#8fce55', '#4f9d35'],
  [/sand|beach|contest/i, '#f0d9a0', '#b98d55'],
  [/stock|straw|hay/i, '#f6c94f', '#b8801a'],
  [/freehold|stone|paved/i, '#d9c9ae', '#9a8766'],
  [/snow|ice|winter/i, '#e6f3f9', '#9fc8da'],
  [/plot|land|soil|dirt|field/i, '#b57a42', '#6b4320'],
];

/** The picture of an item, with others over it, as SVG. Names that nobody knows get a wrapped gift. */
export function itemPicture(key: string, overlays: string[] = []): string {
  return svg(SIZE, SIZE, [key, ...overlays].map(layer).join(''));
}

function layer(key: string): string {
  const [first = '', ...states] = key.split('_');
  const name = first.replace(/^Friend(?=[A-Z])/, '');
  if (first === 'farmHandStatus') return badge(states[0] === 'locked' ? 'locked' : 'hammer');
  if (first === 'safe') return badge('shield');
  const ground = known.has(name) ? undefined : GROUNDS.find(([word]) => word.test(name));
  if (ground) return soil(ground[1], ground[2], ground === GROUNDS.at(-1));
  const { kind, picture } = known.get(name) ?? { kind: 'thing', picture: kebab(name) };
  if (!states.length) return whole(picture);
  const ripe = states.includes('harvest');
  if (kind === 'crop') return ripe ? patch(picture, 86) : patch('seedling', 66);
  if (kind === 'tree') return orchard(picture, ripe);
  return shadow(100, 168, 68) + one(picture, 28, 22, 144);
}

const one = (picture: string, x: number, y: number, size: number): string =>
  thing(isThing(picture) ? picture : 'wrapped-gift', { x, y, size });

const whole = (picture: string): string => one(picture, 10, 10, 180);
const badge = (picture: string): string =>
  circle(156, 44, 36, '#fffdf5', 'stroke="#d9c391" stroke-width="5"') +
  thing(picture, { x: 132, y: 20, size: 48 });
const shadow = (x: number, y: number, r: number): string =>
  oval(x, y, r, r * 0.18, '#43301d', 'opacity=".22"');

const FURROWS = 'M34 58h132M34 102h132M34 146h132';
const TUFTS = 'M48 62l6-14 6 14M120 92l6-14 6 14M70 142l6-14 6 14M146 150l6-14 6 14';

function soil(face: string, edge: string, ploughed: boolean): string {
  return [
    rect(4, 12, 192, 184, edge, 26),
    faded((fill) => rect(4, 4, 192, 182, fill, 26), mixed(face, colour.white, 0.18), face),
    line(ploughed ? FURROWS : TUFTS, edge, ploughed ? 9 : 5, 'opacity=".3"'),
  ].join('');
}

/** The same thing at several points, which are where it stands. */
function several(picture: string, size: number, points: [x: number, y: number][]): string {
  const id = `several-${picture}`;
  const copies = points.map(([x, y]) => `<use href="#${id}" x="${x - size / 2}" y="${y - size}"/>`);
  return `<defs><g id="${id}">${one(picture, 0, 0, size)}</g></defs>${copies.join('')}`;
}

/** The nearer ones stand in front. */
const PLANTS: [x: number, y: number][] = [
  [58, 84],
  [142, 84],
  [100, 126],
  [54, 168],
  [146, 168],
];
const patch = (picture: string, size: number): string =>
  PLANTS.map(([x, y]) => shadow(x, y - 4, size * 0.36)).join('') + several(picture, size, PLANTS);

const FRUITS: [x: number, y: number][] = [
  [66, 88],
  [112, 66],
  [136, 110],
  [88, 122],
];
const orchard = (fruit: string, ripe: boolean): string =>
  shadow(100, 180, 62) +
  thing('deciduous-tree', { x: 12, y: 8, size: 176 }) +
  (ripe ? several(fruit, 34, FRUITS) : '');
