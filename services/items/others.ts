import type { ItemId, ItemRecord } from '../../src/fyn/api/records.ts';
import { DAY } from '../server/values.ts';
import { landId } from './lands.ts';
import { nameOf } from './names.ts';

/** Tools, packages, buildings and all other items that do not grow. */

export type Other = Partial<ItemRecord> & { itemId: ItemId; key: string; kind: string };

/** Returns the key of an item and its description, which the dictionaries contain as "...Info". */
const described = (key: string): Pick<Other, 'key' | 'itemDescription'> => ({
  key,
  itemDescription: nameOf(`${key}Info`),
});

const TOOLS: Other[] = [
  {
    itemId: 612,
    key: 'VipMonth',
    icon: 'GemStone',
    kind: 'vip',
    canNotSell: 1,
    subscriptionDuration: (30 * DAY) / 1000,
  },
  { itemId: 601, ...described('BugSpray'), kind: 'tool', buyPrice: 5, sellPrice: 1 },
  { itemId: 602, ...described('Fertilizer'), kind: 'fertilizer', buyPrice: 8, sellPrice: 2 },
  { itemId: 603, ...described('MagicWand'), kind: 'wand', vcPrice: 3, sellPrice: 10, canStackInventory: 20 },
  {
    itemId: 604,
    ...described('AlarmClock'),
    kind: 'clock',
    vcPrice: 1,
    sellPrice: 4,
    reduceTimeInSec: 60,
    itemDescriptionFiller: { 0: { value: 'reduceTimeInSec', isProperty: 1 } },
  },
  {
    itemId: 605,
    key: 'LivestockMunchiesInjection',
    icon: 'Munchies',
    kind: 'munchies',
    buyPrice: 15,
    sellPrice: 3,
    feedIntervalMultiplier: 50,
  },
  { itemId: 606, ...described('MysteriousToken'), kind: 'token', vcPrice: 4 },
  { itemId: 607, ...described('ReGiftToken'), kind: 'token', vcPrice: 2 },
  { itemId: 609, ...described('PetTest'), icon: 'TestTube', kind: 'petTest', buyPrice: 4, sellPrice: 1 },
  { itemId: 610, ...described('PetMask'), icon: 'DivingMask', kind: 'petMask', buyPrice: 15, sellPrice: 4 },
  { itemId: 611, ...described('PetHat'), icon: 'TopHat', kind: 'petHat', vcPrice: 1, sellPrice: 5 },
  {
    itemId: 613,
    key: 'GrowthHormone',
    icon: 'Syringe',
    kind: 'contest',
    buyPrice: 10,
    toxicity: 10,
    // In kilograms.
    minProduced: 1,
    maxProduced: 3,
  },
  { itemId: 614, ...described('HerbalTea'), icon: 'TeacupWithoutHandle', kind: 'antidote', buyPrice: 8 },
  { itemId: 608, ...described('Butterfly'), kind: 'cupid', buyPrice: 12, sellPrice: 3 },
  { itemId: 620, ...described('ExtraPlantingLimit'), kind: 'planting', vcPrice: 2, canNotSell: 1 },
];

/** Fees and prices that the client looks up, mostly by ID. */
const FEES: Other[] = [
  {
    itemId: 621,
    key: 'LandUnlockWithFYNCurrency',
    icon: 'Key',
    kind: 'unlock',
    priceArray: [50, 100, 200, 400, 800, 1600, 3200],
  },
  { itemId: 383, key: 'PlotSwap', icon: 'CounterclockwiseArrowsButton', kind: 'fee', vcPrice: 1 },
  { itemId: 12226, ...described('CalendarToken'), kind: 'token', vcPrice: 2 },
  // Money, for lists of rewards.
  { itemId: 760, key: 'Credits', icon: 'Credit', kind: 'money' },
  { itemId: 8510, key: 'TeamPoints', icon: 'SportsMedal', kind: 'money' },
  { itemId: 888, key: 'BarnBucks', icon: 'Barnbuck', kind: 'money' },
  { itemId: 10799, key: 'CropCoins', icon: 'Cropcoin', kind: 'money' },
  { itemId: 797, key: 'StandardListing', icon: 'Label', kind: 'fee', buyPrice: 5 },
  { itemId: 5277, key: 'TeamCharter', icon: 'Scroll', kind: 'fee', vcPrice: 20 },
  { itemId: 798, key: 'PremiumListing', icon: 'Star', kind: 'fee', vcPrice: 5 },
  { itemId: 10_414, key: 'MewheistCat', kind: 'trophy', canNotSell: 1 },
  { itemId: 625, key: 'NameChange', icon: 'NameBadge', kind: 'fee', vcPrice: 10 },
];

type Package = [key: string, icon: string, kind: string, price: number, days: number];

const PACKAGES: Package[] = [
  ['FwbPackage7', 'Ribbon', 'fwbPackage', 20, 7],
  ['FwbPackage30', 'Rosette', 'fwbPackage', 60, 30],
  ['PlotRental7', 'Ticket', 'PlotRental', 10, 7],
];

/** Each package exists twice: for the player, and as a gift for a friend. */
const packages = PACKAGES.flatMap(([key, icon, kind, vcPrice, days], i) =>
  ([0, 1] as const).map((isFriend): Other => {
    const common = { icon, kind, vcPrice, isFriend, subscriptionDuration: (days * DAY) / 1000 };
    return { ...common, key: isFriend ? `Friend${key}` : key, itemId: 630 + i * 2 + isFriend, canNotSell: 1 };
  }),
);

const GIFT_CORNER = landId('StockingPlot');

/** The number of slots that each upgrade adds to a barn. */
const SPACE = [10, 10, 20, 40];

/** The schedule of a farm hand, in seconds. */
const SHIFT = {
  workDuration: 600,
  restDuration: 300,
  jobs: { maintain: { delay: 30 }, bugs: { delay: 60 }, harvest: { delay: 60 } },
};

const BUILDINGS: Other[] = [
  ...SPACE.map((inventorySize, i): Other => {
    const prices = { buyPrice: 100 * 2 ** i, vcPrice: 5 * 2 ** i };
    return {
      itemId: 645 + i,
      key: `BarnSpace${i + 1}`,
      kind: 'barnUpgrade',
      inventorySize,
      ...prices,
    };
  }),
  { itemId: 650, key: 'RedBarn', icon: 'Barn', kind: 'barnStyle' },
  { itemId: 651, key: 'StoneBarn', kind: 'barnStyle', buyPrice: 150 },
  { itemId: 652, key: 'SmallBarn', kind: 'barnStyle', vcPrice: 5 },
  { itemId: 655, key: 'FarmHand', kind: 'farmHand', ...SHIFT },
  { itemId: 658, key: 'Scarecrow', kind: 'farmHand', vcPrice: 8, ...SHIFT },
  { itemId: 659, key: 'Robot', kind: 'farmHand', vcPrice: 15, ...SHIFT, workDuration: 1200 },
  { itemId: 656, key: 'Sanctuary', kind: 'sanctuary', inventorySize: 10 },
  {
    itemId: 661,
    key: 'GrandSanctuary',
    kind: 'sanctuary',
    inventorySize: 20,
    vcPrice: 10,
  },
  {
    itemId: 662,
    key: 'RoyalSanctuary',
    kind: 'sanctuary',
    inventorySize: 40,
    vcPrice: 30,
  },
  { itemId: 654, key: 'FarmPet', icon: 'Hedgehog', kind: 'Pandemic' },
  { itemId: 657, key: 'TrophyStand', icon: 'Trophy', kind: 'bling' },
  {
    itemId: 663,
    key: 'Cockerel',
    icon: 'Rooster',
    kind: 'contest',
    buyPrice: 40,
    landRequiredIds: [landId('ContestPlot')],
  },
  {
    itemId: 660,
    key: 'GiftBasket',
    icon: 'Basket',
    kind: 'collector',
    buyPrice: 30,
    restDuration: 600,
    landRequiredIds: [GIFT_CORNER],
  },
];

/** The premium emotes. Items with the same key raise their level. */
export const PREMIUM_EMOTES = ['Unicorn', 'Rocket', 'Owl', 'Fox', 'Octopus', 'Penguin'];
const emotes = PREMIUM_EMOTES.map(
  (key, i): Other => ({ itemId: 700 + i, key, kind: 'emotes', vcPrice: 2, sellPrice: 5 }),
);

export const OTHERS: Other[] = [...TOOLS, ...FEES, ...packages, ...BUILDINGS, ...emotes];
