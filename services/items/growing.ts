import type { ItemId, ItemRecord } from '../../src/fyn/api/records.ts';

/** Crops, trees, animals, machines and their products. Machines cost credits, everything else barn bucks. */

/** Items with fixed IDs, because the client's tutorial refers to them. */
export const KNOWN: Record<string, ItemId> = {
  Potato: 47,
  Barley: 251,
  WheatSeeds: 255,
  Wheat: 256,
  WhiteCalf: 5670,
  WhiteCow: 5671,
  BabyBrownChicken: 5672,
  BrownChicken: 5673,
};

/** The lands of items that do not grow on the usual ones. */
export const GROWS_ON: Record<string, string[]> = {
  Barley: ['DirtPlot', 'FieldPlot'],
  WheatSeeds: ['FieldPlot'],
  WhiteCalf: ['RanchPlot'],
  WhiteCow: ['RanchPlot'],
  BabyBrownChicken: ['CoopPlot'],
  BrownChicken: ['CoopPlot'],
};

type Crop = [
  key: string,
  price: number,
  sells: number,
  waterings: number,
  secondsBetween: number,
  amount: number,
];

export const CROPS: Crop[] = [
  ['Carrot', 2, 1, 1, 20, 3],
  ['Lettuce', 3, 2, 1, 30, 3],
  ['Corn', 5, 2, 2, 30, 5],
  ['Tomato', 6, 3, 2, 40, 4],
  ['Potato', 4, 2, 2, 25, 4],
  ['Onion', 4, 2, 1, 45, 3],
  ['Wheat', 3, 1, 1, 40, 5],
  ['Strawberry', 12, 5, 3, 40, 5],
  ['Cucumber', 7, 3, 2, 45, 4],
  ['BellPepper', 9, 4, 2, 60, 4],
  ['Broccoli', 10, 5, 2, 60, 3],
  ['Eggplant', 11, 5, 2, 70, 4],
  ['Pea', 5, 1, 2, 30, 8],
  ['Garlic', 8, 4, 1, 90, 3],
  ['Pumpkin', 20, 18, 3, 60, 2],
  ['Watermelon', 22, 20, 3, 70, 2],
  ['Pineapple', 25, 22, 3, 80, 2],
  ['Sunflower', 15, 7, 2, 60, 4],
  ['Tulip', 14, 6, 2, 50, 4],
  ['Rose', 18, 8, 2, 75, 4],
  ['Barley', 4, 1, 1, 40, 5],
  ['WheatSeeds', 3, 1, 1, 20, 5],
];

type Tree = [key: string, price: number, sells: number, secondsToFruit: number, amount: number];

export const TREES: Tree[] = [
  ['Apple', 60, 4, 60, 6],
  ['Cherry', 70, 3, 70, 9],
  ['Lemon', 65, 4, 80, 6],
  ['Pear', 70, 5, 80, 6],
  ['Peach', 80, 6, 90, 5],
  ['Banana', 90, 5, 90, 7],
  ['Mango', 120, 9, 120, 5],
  ['Coconut', 110, 10, 150, 4],
  ['Olive', 75, 2, 60, 14],
  ['Orange', 65, 5, 70, 6],
];

type Heirloom = [key: string, of: string, rarity: NonNullable<ItemRecord['rarity']>];

/** Rare varieties that are not for sale. A harvest occasionally contains one. */
export const HEIRLOOMS: Heirloom[] = [
  ['PurpleCarrot', 'Carrot', 'Common'],
  ['GoldenCorn', 'Corn', 'Rare'],
  ['GiantPumpkin', 'Pumpkin', 'Epic'],
  ['SilverApple', 'Apple', 'Legendary'],
];

interface Animal {
  key: string;
  /** The name of the picture, if it is not the key. */
  icon?: string;
  /** The only food that this animal eats. If it is missing, the animal eats any feed. */
  eats?: string;
  price: number;
  /** What the animal produces when it is full. A young animal grows up instead. */
  gives?: string;
  /** What the animal occasionally produces instead. */
  rarely?: string;
  grown?: string;
  meals: number;
  /** Seconds between two meals. */
  pause: number;
}

export const ANIMALS: Animal[] = [
  { key: 'Chicken', price: 80, gives: 'Egg', meals: 2, pause: 30 },
  { key: 'Duck', price: 100, gives: 'Feather', rarely: 'Egg', meals: 2, pause: 40 },
  { key: 'Cow', price: 200, gives: 'Milk', meals: 3, pause: 40 },
  { key: 'Sheep', price: 180, gives: 'Wool', meals: 3, pause: 45 },
  { key: 'Goat', price: 160, gives: 'Cheese', meals: 3, pause: 40 },
  { key: 'Pig', price: 150, gives: 'Truffle', meals: 4, pause: 30 },
  { key: 'Bee', price: 120, gives: 'Honey', meals: 1, pause: 90 },
  { key: 'Calf', price: 90, grown: 'Cow', meals: 4, pause: 40 },
  { key: 'Lamb', price: 80, grown: 'Sheep', meals: 4, pause: 40 },
  { key: 'Piglet', price: 70, grown: 'Pig', meals: 4, pause: 30 },
  { key: 'WhiteCalf', icon: 'Calf', eats: 'Wheat', price: 90, grown: 'WhiteCow', meals: 2, pause: 20 },
  { key: 'WhiteCow', icon: 'Cow', eats: 'Wheat', price: 200, gives: 'Milk', meals: 2, pause: 30 },
  {
    key: 'BabyBrownChicken',
    icon: 'Chick',
    eats: 'Barley',
    price: 40,
    grown: 'BrownChicken',
    meals: 2,
    pause: 20,
  },
  { key: 'BrownChicken', icon: 'Chicken', eats: 'Barley', price: 80, gives: 'Egg', meals: 2, pause: 30 },
];

export interface Goods {
  key: string;
  /** The name of the picture, if it is not the key. */
  icon?: string;
  kind?: 'feed';
  sell: number;
  /** How many meals it counts for. */
  food?: number;
}

export const GOODS: Goods[] = [
  { key: 'Egg', sell: 12 },
  { key: 'Feather', sell: 14 },
  { key: 'Milk', icon: 'GlassOfMilk', sell: 25 },
  { key: 'Wool', icon: 'Yarn', sell: 24 },
  { key: 'Cheese', icon: 'CheeseWedge', sell: 22 },
  { key: 'Truffle', sell: 26 },
  { key: 'Honey', icon: 'HoneyPot', sell: 18 },
  { key: 'Bread', sell: 15 },
  { key: 'Pie', sell: 28 },
  { key: 'Hay', kind: 'feed', sell: 1, food: 1 },
  { key: 'SuperFeed', kind: 'feed', sell: 6, food: 3 },
  { key: 'UberFeed', kind: 'feed', sell: 20, food: 10 },
];

interface Machine {
  key: string;
  icon: string;
  price: number;
  eats: string;
  gives: string;
  /**
   * `steps`: how often players must work on the machine before it runs. `loads`: how many inputs it needs for each
   * harvest.
   */
  steps: number;
  loads: number;
  pause: number;
}

export const MACHINES: Machine[] = [
  { key: 'Bakery', icon: 'Factory', price: 20, eats: 'Wheat', gives: 'Bread', steps: 3, loads: 2, pause: 40 },
  { key: 'PieHut', icon: 'Hut', price: 35, eats: 'Apple', gives: 'Pie', steps: 4, loads: 3, pause: 50 },
];
