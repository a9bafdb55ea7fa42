import { string } from '../../../../core/strings.ts';
import type { ItemSource } from '../../../api/endpoints/plots.ts';
import type { GameError, ItemId } from '../../../api/records.ts';
import { buildingOn } from '../../../landmarks.ts';
import { type Stack, strongLast, theInventory } from '../../../models/inventory.ts';
import { theItem } from '../../../models/items.ts';
import type { Plot } from '../../../models/plots.ts';
import { costsOf, type StoreItem, theStoreSummary } from '../../../models/store.ts';
import type { Choice } from '../../../ui/controls/itemGrid.ts';
import { offerMarks } from '../../../ui/money/offerMarks.ts';

/** An item to use on a plot, and its source. */
export interface Supply extends Choice {
  source: ItemSource;
  /** The store's offer, if the item comes from there. */
  offer?: StoreItem;
  /** Price for selling one item, in barn bucks. */
  sellPrice?: number;
  donationMax?: number;
}

const fromBarn = (stack: Stack): Supply => ({
  ...stack,
  note: string('labelFromZedo'),
  source: { source: 'inventory', payType: 'bb', itemId: stack.itemId },
});

/** To plant an item, the server needs its exact slot. For other uses, it takes the item from any slot. */
const asPlant = (stack: Stack): Supply => ({
  ...fromBarn(stack),
  source: { source: 'inventory', itemId: stack.itemId, location: stack.id },
});

/** Returns one choice for each price of an offer. */
const fromStore = (offer: StoreItem, quantity = 1): Supply[] =>
  costsOf(offer, quantity).map((cost) => ({
    offer,
    itemId: offer.itemId,
    itemDisplayName: offer.itemDisplayName,
    itemImgUrl: offer.itemImgUrl,
    isFriend: offer.isFriend,
    cost,
    ...offerMarks(offer),
    unavailable: offer.soldOut ? string('labelSoldOut') : undefined,
    // Must be a string, because the server searches it for the id of a sale.
    source: { source: 'store', itemId: String(offer.specialId ?? offer.itemId), payType: cost.payType },
  }));

const growsOn = ({ land }: Plot, { landRequiredIds }: Stack | StoreItem): boolean =>
  Boolean(landRequiredIds?.includes(land.id));

/** Finds everything in the barn that can be planted on an empty plot. Friends' animals are excluded. */
export const plantableStacks = (
  plot: Plot,
  callback: (stacks: Supply[]) => void,
  fail: (error: GameError) => void,
): void =>
  theInventory.search(
    (stack) => growsOn(plot, stack) && !(stack.itemTypeName === 'livestock' && stack.isFriend),
    (stacks) => callback(stacks.map(asPlant)),
    fail,
  );

/**
 * Finds everything in the store that can be planted on an empty plot, and one random super special. Contests and
 * buildings accept only items of their type.
 */
export const plantableOffers = (
  plot: Plot,
  callback: (offers: Supply[], special: Supply[]) => void,
  fail?: (error: GameError) => void,
): void => {
  const building = buildingOn(plot);
  theStoreSummary.search(
    (offer) =>
      growsOn(plot, offer) &&
      (!building || offer.itemTypeName === building) &&
      (!plot.actions.startContest || offer.contestType === plot.details.contest?.type),
    (offers) => {
      const specials = offers.filter(({ isSuperSpecial }) => isSuperSpecial);
      const others = offers.filter(({ isSuperSpecial }) => !isSuperSpecial);
      const [special] = specials.slice(Math.floor(Math.random() * specials.length));
      callback(
        others.flatMap((offer) => fromStore(offer)),
        special ? fromStore(special) : [],
      );
    },
    fail,
  );
};

/**
 * Items that an action accepts: those with the given ids, everything in the barn ("all"), or, without ids, all items of
 * a type.
 */
interface SupplyFilter {
  itemIds: readonly (ItemId | 'all')[];
  itemTypeName?: string;
  /** False on a friend's farm, where only the items made for friends can be used. */
  own: boolean;
}

/**
 * Finds all items that can be used on a plot: from the barn, from the store, then those that are unavailable. If the
 * barn cannot be read and the store has none, it fails, because the barn may still contain some.
 */
export function findSupplies(
  { itemIds, itemTypeName, own }: SupplyFilter,
  callback: (choices: Supply[]) => void,
  fail: (error: GameError) => void,
): void {
  const named = itemIds.filter((id) => id !== 'all');
  const all = named.length < itemIds.length;
  const ofKind = (item: StoreItem | Stack): boolean =>
    item.itemTypeName === itemTypeName && Boolean(item.isFriend) !== own;
  const complete = (stacks: Stack[], unread?: GameError): void => {
    const take = (offers: StoreItem[]): void => {
      const found = [...strongLast(stacks).map(fromBarn), ...offers.flatMap((offer) => fromStore(offer))];
      if (unread && !found.length) return fail(unread);
      const missing = named.filter((id) => !found.some(({ itemId }) => itemId === id));
      theItem.all(missing, (items) => callback([...found, ...items.map(notAvailable)]));
    };
    if (named.length) theStoreSummary.byItems(named, take);
    else theStoreSummary.search(ofKind, take);
  };
  theInventory.search(
    (stack) => all || (itemIds.length ? named.includes(stack.itemId) : ofKind(stack)),
    (stacks) => complete(stacks),
    (error) => complete([], error),
  );
}

/**
 * Returns the same items in the quantity that completes all remaining steps at once. Items from the barn need
 * sufficient stock.
 */
export function inBulk(choices: readonly Supply[], times: number): Supply[] {
  const own = choices.filter(({ count = 0, offer, unavailable }) => !offer && !unavailable && count >= times);
  const offers = new Set(choices.flatMap(({ offer }) => offer ?? []));
  return [...own, ...[...offers].flatMap((offer) => fromStore(offer, times))].map((choice) => ({
    ...choice,
    count: times,
    note: string('titleFullGrowthFertilize'),
    source: { ...choice.source, doComplete: 1 },
  }));
}

const notAvailable = (item: Choice): Supply => ({
  itemId: item.itemId,
  itemDisplayName: item.itemDisplayName,
  itemImgUrl: item.itemImgUrl,
  unavailable: string('labelNotAvailable'),
  missing: true,
  source: { source: 'inventory' },
});
