import { mixed } from './palette.ts';
import { bedOf, isCrop, pictureOfCrop, type Stage, treeOf } from './shapes/crops.ts';
import { isThing, thing } from './shapes/thing.ts';
import { landNamed } from './shapes/tiles.ts';
import { circle, oval, path, svg } from './svg.ts';

/**
 * Pictures of everything on a farm, by the names that the game's servers use: "Corn" is the item itself, "Corn_water"
 * is the item on a thirsty plot, "Corn_harvest" a ripe one. Land has the same size, so that items can be placed on it
 * without an offset.
 */

const SIZE = 200;

/** The fruit and the colour of the blossoms. */
const TREES: Record<string, [fruit: string, bud: string]> = {
  Apple: ['red-apple', '#ffd0dc'],
  SilverApple: ['silver-apple', '#f4f7f9'],
  Avocado: ['avocado', '#fff4c4'],
  Banana: ['banana', '#c59be6'],
  Cherry: ['cherries', '#ff9fc0'],
  Chestnut: ['chestnut', '#fff4c4'],
  Coconut: ['coconut', '#ffe9b0'],
  Kiwi: ['kiwi-fruit', '#fff4c4'],
  Lemon: ['lemon', '#ffffff'],
  Lime: ['lime', '#ffffff'],
  Mango: ['mango', '#ffb9a0'],
  Olive: ['green-olive', '#fffbe0'],
  Orange: ['tangerine', '#ffffff'],
  Peach: ['peach', '#ff9f9f'],
  Pear: ['pear', '#ffffff'],
  Plum: ['grapes', '#e6d3ff'],
};

/** The picture of each animal, and what it produces. */
const ANIMALS: Record<string, [picture: string, gives?: string]> = {
  Bee: ['honeybee', 'honey-pot'],
  Bull: ['ox'],
  Calf: ['calf'],
  Cat: ['cat'],
  Chick: ['baby-chick'],
  Chicken: ['hen', 'egg'],
  Cow: ['cow', 'glass-of-milk'],
  Dog: ['dog'],
  Donkey: ['donkey'],
  Duck: ['duck', 'feather'],
  Ewe: ['ewe', 'wool'],
  Goat: ['goat', 'cheese-wedge'],
  Goose: ['goose', 'feather'],
  Hen: ['hen', 'egg'],
  Horse: ['horse'],
  Lamb: ['lamb'],
  Llama: ['llama', 'wool'],
  Ox: ['ox'],
  Pig: ['pig', 'truffle'],
  Piglet: ['piglet'],
  Pony: ['horse'],
  Rabbit: ['rabbit'],
  Ram: ['ram', 'wool'],
  Rooster: ['rooster'],
  Sheep: ['ewe', 'wool'],
  Swan: ['swan'],
  Turkey: ['turkey'],
};

/** The picture of what each workshop produces. */
const MACHINES: Record<string, string> = { Bakery: 'bread', PieHut: 'pie', Factory: 'bread', Hut: 'pie' };

/** Names that differ from the name of their picture. All others are only converted: "TopHat" becomes "top-hat". */
const THINGS: Record<string, string> = {
  BarnBucks: 'barnbuck',
  Basket: 'gift-basket',
  Bling: 'shelf',
  CropCoins: 'cropcoin',
  Credits: 'credit',
  Factory: 'bakery',
  Hut: 'pie-hut',
  Cheese: 'cheese-wedge',
  FarmHand: 'farmer',
  Farmhand: 'farmer',
  Fertilizer: 'seeds',
  Honey: 'honey-pot',
  Manure: 'seeds',
  Milk: 'glass-of-milk',
  Munchies: 'popcorn',
  Yarn: 'wool',
  Zedo: 'barn',
  missing: 'asking',
};

const kebab = (name: string): string => name.replace(/(?<=[a-z\d])(?=[A-Z])/g, '-').toLowerCase();
const find = <T>(table: Record<string, T>, name: string): T | undefined =>
  Object.hasOwn(table, name) ? table[name] : undefined;

const ADDRESS = /^\/images\/(?:fyn|emotes)\/([^/]+)\/[\d.]+\/[\d.]+\/(?:png|gif)$/;

/** Returns the picture for an address of the game's picture server, and nothing for any other address. */
export function itemAt(address: string): string | undefined {
  const [path = '', query] = address.split('?');
  const key = ADDRESS.exec(path)?.[1];
  return key && itemPicture(key, new URLSearchParams(query).get('overlay')?.split(','));
}

/** Returns the picture of an item as SVG, with others on top of it. For unknown names, it is a wrapped gift. */
export function itemPicture(key: string, overlays: string[] = []): string {
  return svg(SIZE, SIZE, [key, ...overlays].map(layer).join(''));
}

function layer(key: string): string {
  const [full = '', ...states] = key.split('_');
  const name = full.replace(/^Friend(?=[A-Z])/, '');
  if (full === 'farmHandStatus') return handStatus(states[0]);
  if (full === 'safe') return badge('shield');
  if (states.length) return standing(name, states);
  const picture = pictureOf(name);
  return (!isThing(picture) && landNamed(full)) || one(picture, 10, 10, 180);
}

const pictureOf = (name: string): string =>
  pictureOfCrop(name) ??
  find(TREES, name)?.[0] ??
  find(ANIMALS, name)?.[0] ??
  find(THINGS, name) ??
  kebab(name);

/** What plants look like, by the state of the plot that the server sends. */
const STAGES: Record<string, Stage> = {
  harvest: 'ripe',
  water: 'thirsty',
  bugs: 'ill',
};

/** Draws an item as it appears on a plot. */
function standing(name: string, states: string[]): string {
  const state = states.at(-1) ?? '';
  if (state === 'burst') return one('collision', 20, 24, 152) + one('feather', 74, 70, 60);
  const stage = STAGES[state] ?? 'young';
  if (isCrop(name)) return bedOf(name, stage);
  const tree = find(TREES, name);
  if (tree) return treeOf(...tree, stage);
  const picture = pictureOf(name);
  const gives = find(MACHINES, name) ?? find(ANIMALS, name)?.[1];
  const beside = stage === 'ripe' ? gives : state === 'growing' && find(ANIMALS, name) ? 'hay' : undefined;
  const main = shadow(96, 172, 66) + one(picture, 22, 24, 148);
  if (state === 'build') return main + scaffold;
  return main + (beside ? shadow(158, 184, 26) + one(beside, 126, 122, 64) : '');
}

const one = (picture: string, x: number, y: number, size: number): string =>
  thing(isThing(picture) ? picture : 'wrapped-gift', { x, y, size });

const badge = (picture: string): string =>
  circle(156, 44, 36, '#fffdf5', 'stroke="#d9c391" stroke-width="5"') +
  thing(picture, { x: 132, y: 20, size: 48 });
const shadow = (x: number, y: number, r: number): string =>
  oval(x, y, r, r * 0.17, '#2b3a14', 'opacity=".3"');

const handStatus = (status = ''): string => {
  if (status === 'locked') return one('shut-hut', 24, 14, 152);
  return badge(status === 'working' ? 'hammer' : 'zzz');
};

/** Beams in front of an unfinished building. */
const scaffold = [24, 84, 144]
  .map((x) => path(`M${x} 30h13v150h-13z`, '#a9713d'))
  .concat([66, 128].map((y) => path(`M12 ${y}h170v12H12z`, mixed('#d9a866', '#ffffff', 0.15))))
  .join('');
