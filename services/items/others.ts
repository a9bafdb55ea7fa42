import type { ItemId, ItemRecord, Prices } from '../../src/fyn/api/records.ts';
import { DAY } from '../ground/values.ts';

/** Land, tools, packages and whatever else does not grow. */

export interface Land {
  key: string;
  name: string;
  /** How the client calls a plot with this land. */
  type: string;
  pool: string;
  category: string;
  prices: Prices;
}

export const LANDS: Land[] = [
  { key: 'DirtPlot', name: 'Field', type: 'dirtPlot', pool: 'basic', category: 'Fields', prices: { bb: 10 } },
  {
    key: 'MeadowPlot',
    name: 'Meadow',
    type: 'meadowPlot',
    pool: 'basic',
    category: 'Fields',
    prices: { bb: 25, vc: 1 },
  },
  {
    key: 'FriendPlot',
    name: 'Friends’ field',
    type: 'friendBasic',
    pool: 'friends',
    category: 'For friends',
    prices: { bb: 40 },
  },
  {
    key: 'StockingPlot',
    name: 'Gift corner',
    type: 'stockingPlot',
    pool: 'gifts',
    category: 'For gifts',
    prices: { vc: 5, fc: 5 },
  },
  { key: 'FreeholdPlot', name: 'Yard', type: 'freeholdPlot', pool: 'none', category: '', prices: {} },
];

export function landNamed(key: string): Land {
  const land = LANDS.find((one) => one.key === key);
  if (!land) throw new Error(`There is no land called ${key}.`);
  return land;
}

type Other = Partial<ItemRecord> & { itemId: ItemId; key: string; kind: string };

const DAYS = DAY / 1000;

export const OTHERS: Other[] = [
  { itemId: 601, key: 'BugSpray', kind: 'tool', buyPrice: 5, sellPrice: 1 },
  { itemId: 602, key: 'Fertilizer', kind: 'fertilizer', buyPrice: 8, sellPrice: 2 },
  { itemId: 603, key: 'MagicWand', kind: 'wand', vcPrice: 3, sellPrice: 10 },
  {
    itemId: 604,
    key: 'AlarmClock',
    kind: 'clock',
    vcPrice: 1,
    sellPrice: 4,
    reduceTimeInSec: 60,
    itemDescription: 'Shortens every wait by %0.',
    itemDescriptionFiller: { 0: { value: 'reduceTimeInSec', isProperty: 1 } },
  },
  {
    itemId: 605,
    key: 'LivestockMunchiesInjection',
    icon: 'Munchies',
    kind: 'munchies',
    itemDisplayName: 'Munchies',
    buyPrice: 15,
    sellPrice: 3,
    feedIntervalMultiplier: 50,
  },

  { itemId: 620, key: 'ExtraPlantingLimit', icon: 'Seedling', kind: 'planting', vcPrice: 2, canNotSell: 1 },
  {
    itemId: 621,
    key: 'LandUnlockWithFYNCurrency',
    icon: 'Key',
    kind: 'unlock',
    canNotSell: 1,
    priceArray: [50, 100, 200, 400, 800, 1600, 3200],
  },
  {
    itemId: 622,
    key: 'FwbPackage7',
    icon: 'Ribbon',
    kind: 'fwbPackage',
    vcPrice: 20,
    canNotSell: 1,
    subscriptionDuration: 7 * DAYS,
  },
  {
    itemId: 623,
    key: 'FwbPackage30',
    icon: 'Rosette',
    kind: 'fwbPackage',
    vcPrice: 60,
    canNotSell: 1,
    subscriptionDuration: 30 * DAYS,
  },
  {
    itemId: 624,
    key: 'PlotRental7',
    icon: 'Ticket',
    kind: 'PlotRental',
    vcPrice: 10,
    canNotSell: 1,
    subscriptionDuration: 7 * DAYS,
  },
  // The client knows what these two cost by their numbers.
  {
    itemId: 383,
    key: 'PlotSwap',
    icon: 'CounterclockwiseArrowsButton',
    kind: 'fee',
    vcPrice: 1,
    canNotSell: 1,
  },
  { itemId: 798, key: 'PremiumListing', icon: 'Star', kind: 'fee', vcPrice: 5, canNotSell: 1 },

  ...[30, 40, 60, 100].map(
    (inventorySize, i): Other => ({
      itemId: 640 + i,
      key: `BarnSize${inventorySize}`,
      icon: 'Barn',
      kind: 'barnUpgrade',
      inventorySize,
      buyPrice: 100 * 2 ** i,
      vcPrice: 5 * 2 ** i,
      canNotSell: 1,
    }),
  ),
  { itemId: 650, key: 'RedBarn', icon: 'Barn', kind: 'barnStyle', canNotSell: 1 },
  { itemId: 651, key: 'StoneBarn', icon: 'House', kind: 'barnStyle', buyPrice: 150, canNotSell: 1 },
  { itemId: 655, key: 'FarmHand', kind: 'farmHand', canNotSell: 1, workDuration: 600, restDuration: 300 },
  { itemId: 656, key: 'Sanctuary', kind: 'sanctuary', inventorySize: 10, canNotSell: 1 },
  { itemId: 657, key: 'TrophyStand', icon: 'Trophy', kind: 'bling', canNotSell: 1 },
  { itemId: 660, key: 'GiftBasket', icon: 'Basket', kind: 'collector', buyPrice: 30, canNotSell: 1 },
];
