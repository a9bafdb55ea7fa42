/*
 * Builds all item records once, when the module loads, and finds them by ID or key. Each kind is
 * first made from its own list. The records are then linked in place: products to their sources,
 * foods to the animals that eat them, plants and animals to their heirlooms. ITEMS comes last
 * because counted may copy a record, and a link added after that could miss the copy. Many IDs
 * follow from a position in a list, so reordering a list changes them.
 */
import type { ItemId, ItemRecord } from '../../src/fyn/api/records.ts';
import { FISHING_ITEMS } from './fishing.ts';
import { ANIMALS, CROPS, GOODS, type Goods, GROWS_ON, HEIRLOOMS, KNOWN, MACHINES, TREES } from './growing.ts';
import { LANDS, landId } from './lands.ts';
import { nameOf } from './names.ts';
import { OTHERS } from './others.ts';
import { questsFor, trophyItems } from './trophies.ts';

/** The catalogue of all items that players can own, plant or use. Everything grows within minutes. */

/** Returns an item with the fields that all kinds have in common. */
function item(itemId: ItemId, key: string, kind: string, more: Partial<ItemRecord>): ItemRecord {
  // The fields in more come last and replace the common ones. The picture follows its icon too:
  // key WheatSeeds with icon Wheat and ID 105 would give Wheat_105_0.
  return {
    itemId,
    ...named(key),
    itemTypeName: kind,
    icon: key,
    itemIcon: `${more.icon ?? key}_${itemId}_0`,
    isFriend: 0,
    ...more,
  };
}

function named(key: string): Pick<ItemRecord, 'itemStringKey' | 'itemName' | 'itemDisplayName'> {
  const name = nameOf(key);
  return { itemStringKey: key, itemName: name, itemDisplayName: name };
}

/** The first ID of each kind. The others follow in the order of the lists. */
const FIRST = { crop: 101, heirloom: 181, tree: 201, livestock: 301, goods: 401, machine: 501 };

const lands = LANDS.map(({ key, icon = key }) =>
  item(landId(key), key, 'land', { icon, canNotSell: 1, doNotListInAuctionHouse: 1 }),
);

/**
 * An ID in KNOWN goes before the one by position, where place 3 gives 104. The remainder lets the
 * place after the last crop lead back to the first, which reGift below relies on.
 */
const cropId = (place: number): ItemId => {
  const i = place % CROPS.length;
  return KNOWN[CROPS[i]?.[0] ?? ''] ?? FIRST.crop + i;
};
/**
 * The yield spans two amounts, such as 4 to 5, and there are as many growth states as waterings. A
 * crop without an entry in GROWS_ON grows on DirtPlot and FriendPlot.
 */
const crops = CROPS.map(([key, buyPrice, sellPrice, waterRequired, waterFrequency, amount], i) =>
  item(cropId(i), key, 'crop', {
    buyPrice,
    sellPrice,
    waterRequired,
    waterFrequency,
    minProduced: amount,
    maxProduced: amount + 1,
    minLifespan: 1,
    maxLifespan: 1,
    growthStates: waterRequired,
    readyState: 'harvest',
    landRequiredIds: (GROWS_ON[key] ?? ['DirtPlot', 'FriendPlot']).map(landId),
    ...(key === 'WheatSeeds' && { icon: 'Wheat', produces: KNOWN.Wheat }),
    leaderboards: [1, 2],
    superGiftCycle: 20,
    reGift: { friend: [], personal: [cropId(i + 1)] },
  }),
);

/**
 * The second tree is 202. A tree inserted before others shifts all their IDs, so new ones belong
 * at the end.
 */
const trees = TREES.map(([key, buyPrice, sellPrice, waterFrequency, amount], i) =>
  item(FIRST.tree + i, key, 'tree', {
    buyPrice,
    sellPrice,
    waterRequired: 1,
    waterFrequency,
    minProduced: amount,
    maxProduced: amount + 2,
    minLifespan: 3,
    maxLifespan: 5,
    growthStates: 1,
    readyState: 'harvest',
    landRequiredIds: ['DirtPlot', 'MeadowPlot'].map(landId),
    leaderboards: [1, 3],
  }),
);

const goods = GOODS.map((one, i) => item(FIRST.goods + i, one.key, one.kind ?? 'goods', made(one)));
/**
 * The IDs of all goods of kind feed, for animals whose own food is not in KNOWN.
 */
const feeds = Object.fromEntries(
  goods.flatMap(({ itemId, itemTypeName }) => (itemTypeName === 'feed' ? [[itemId, 1 as const]] : [])),
);

/**
 * The key must be in KNOWN or ANIMALS. For any other, findIndex gives -1 and the ID comes out as
 * 300, just before the first animal.
 */
const animalId = (key: string): ItemId =>
  KNOWN[key] ?? FIRST.livestock + ANIMALS.findIndex((animal) => animal.key === key);
/**
 * This must number goods just as the list above does, since products are matched by these IDs.
 */
const goodsId = (key: string): ItemId => FIRST.goods + GOODS.findIndex((one) => one.key === key);
/**
 * The selling price is half the price, rounded up, so 25 gives 13. An animal with grown is a baby
 * that matures into the animal of that key.
 */
const animals = ANIMALS.map(({ key, icon = key, eats = '', price, gives, rarely, grown, meals, pause }) =>
  item(animalId(key), key, grown ? 'babyLivestock' : 'livestock', {
    icon,
    buyPrice: price,
    sellPrice: Math.ceil(price / 2),
    foodRequired: meals,
    foodFrequency: pause,
    fedByItemIds: KNOWN[eats] ? { [KNOWN[eats]]: 1 } : feeds,
    minProduced: 1,
    maxProduced: 2,
    minLifespan: 6,
    maxLifespan: 8,
    growthStates: 1,
    landRequiredIds: (GROWS_ON[key] ?? ['MeadowPlot']).map(landId),
    leaderboards: [1, 4],
    ...(gives && { produces: goodsId(gives) }),
    ...(rarely && { rareItemId: goodsId(rarely), rarePercentage: 5 }),
    ...(grown && { maturesInto: animalId(grown) }),
  }),
);

/**
 * The input is found by key among crops and goods, so a machine can take either. A key that
 * matches none leaves fedByItemIds empty.
 */
const machines = MACHINES.map(({ key, icon, price, eats, gives, steps, loads, pause }, i) =>
  item(FIRST.machine + i, key, 'machine', {
    icon,
    vcPrice: price,
    buildRequired: steps,
    buildFrequency: 5,
    inputRequired: loads,
    inputFrequency: pause,
    fedByItemIds: Object.fromEntries(
      [...crops, ...goods]
        .filter(({ itemStringKey }) => itemStringKey === eats)
        .map(({ itemId }) => [itemId, 1]),
    ),
    produces: goodsId(gives),
    minProduced: 2,
    maxProduced: 3,
    minLifespan: 50,
    maxLifespan: 50,
    landRequiredIds: ['DirtPlot', 'MeadowPlot'].map(landId),
  }),
);

for (const { itemId, produces } of [...animals, ...machines]) {
  const product = goods.find((one) => one.itemId === produces);
  // Earlier sources are kept, since several animals or machines can give the same product. One
  // made by 301 and 501 ends with both IDs. Rare items are not entered here.
  if (product) product.availability = { harvest: { ...sourcesOf(product), [itemId]: 1 } };
}

// Turns fedByItemIds round, so that each food also names the animals that eat it. Machines are
// left out.
for (const { itemId, fedByItemIds = {} } of animals) {
  for (const food of [...crops, ...goods]) {
    if (fedByItemIds[food.itemId]) food.feedsItemIds = { ...food.feedsItemIds, [itemId]: 1 };
  }
}

const common = [...lands, ...crops, ...trees, ...animals, ...goods, ...machines];
const heirlooms = HEIRLOOMS.flatMap(([key, of, rarity], i) => {
  const base = common.find((one) => one.itemStringKey === of);
  // A missing base skips the heirloom, but its number stays unused, so the later ones keep their
  // IDs.
  if (!base) return [];
  const itemId = FIRST.heirloom + i;
  // This changes the record in common itself, so it must happen before ITEMS is made.
  base.heirloom = { spawn: itemId, percentage: 2, vipPercentage: 4 };
  base.lootTables = { harvest: `${of}Harvest` };
  // The heirloom takes over the rest of its base. Without this, it would have a buying price,
  // spawn an heirloom itself and show the picture of its base.
  const { buyPrice, heirloom, lootTables, icon, itemIcon, ...like } = base;
  // Names and ID are set again after like, which still carries those of the base. A base that
  // sells for 4 gives an heirloom that sells for 20.
  return item(itemId, key, base.itemTypeName, {
    ...like,
    ...named(key),
    itemId,
    rarity,
    availability: { harvest: { [base.itemId]: 1 } },
    sellPrice: (base.sellPrice ?? 1) * 5,
    ...(rarity === 'Legendary' && { customType: 'limited', limitedQty: 50 }),
  });
});

/** A variety that grows only on friends' farms. It can be shown in the public part of a barn. */
const forFriends = crops
  .filter(({ itemStringKey }) => itemStringKey === 'Strawberry')
  .map((strawberry) => ({
    ...strawberry,
    ...named('FriendStrawberry'),
    itemId: FIRST.crop + 60,
    isFriend: 1 as const,
    landRequiredIds: [landId('FriendPlot')],
  }));
/**
 * The friends' variety has ID 161, so crops numbered by position must end at 160.
 */
const grown = [...common, ...heirlooms, ...forFriends];
/**
 * Gives 0 for a key that is not among the grown items.
 */
const idOf = (key: string): ItemId => grown.find((one) => one.itemStringKey === key)?.itemId ?? 0;

/**
 * Only grown items pass through counted; the others come as their own lists describe them.
 */
export const ITEMS: readonly ItemRecord[] = [
  ...grown.map(counted),
  ...[...OTHERS, ...FISHING_ITEMS, ...trophyItems(idOf)].map(({ itemId, key, kind, ...more }) =>
    item(itemId, key, kind, more),
  ),
];

/**
 * IDs and keys must be unique, because a Map keeps the last of two equal ones.
 */
const byId = new Map(ITEMS.map((one) => [one.itemId, one]));
const byKey = new Map(ITEMS.map((one) => [one.itemStringKey, one]));

/**
 * Takes IDs from paths as text, too. Text that is no number becomes NaN and finds nothing.
 */
export const itemById = (id: ItemId | string): ItemRecord | undefined => byId.get(Number(id));

/** Returns an item that the services depend on. Throws if it does not exist. */
export function itemNamed(key: string): ItemRecord {
  const found = byKey.get(key);
  if (!found) throw new Error(`There is no item called ${key}.`);
  return found;
}

export const findByKey = (key: string): ItemRecord | undefined => byKey.get(key);

function sourcesOf({ availability }: ItemRecord): object {
  return typeof availability?.harvest === 'object' ? availability.harvest : {};
}

/** Adds the trophy quests for which an item counts. */
function counted(one: ItemRecord): ItemRecord {
  const trophyActionToQuestMap = questsFor(one.itemStringKey);
  // An item without quests stays the same object and gets no empty map.
  return Object.keys(trophyActionToQuestMap).length ? { ...one, trophyActionToQuestMap } : one;
}

/**
 * A missing icon is left out altogether, because an undefined one would replace the key as icon in
 * item. Only foods can be bought, at twice their selling price: 6 gives 12.
 */
function made({ sell, icon, food }: Goods): Partial<ItemRecord> {
  return {
    sellPrice: sell,
    leaderboards: [1, 4],
    ...(icon && { icon }),
    ...(food && { foodAmount: food, buyPrice: sell * 2 }),
  };
}
