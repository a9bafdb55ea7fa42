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

/** An item for a plot, and where it comes from. */
export interface Supply extends Choice {
  source: ItemSource;
  /** What the store says of it. */
  offer?: StoreItem;
  /** What one brings, in barn bucks. */
  sellPrice?: number;
  donationMax?: number;
}

const fromBarn = (stack: Stack): Supply => ({
  ...stack,
  note: string('labelFromZedo'),
  source: { source: 'inventory', payType: 'bb', itemId: stack.itemId },
});

/** A plant is taken out of one slot, and all else out of whichever has some. */
const asPlant = (stack: Stack): Supply => ({
  ...fromBarn(stack),
  source: { source: 'inventory', itemId: stack.itemId, location: stack.id },
});

/** An offer with several prices is a choice for each of them. */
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
    // The service looks for a sale in it, and so expects a text.
    source: { source: 'store', itemId: String(offer.specialId ?? offer.itemId), payType: cost.payType },
  }));

const growsOn = ({ land }: Plot, { landRequiredIds }: Stack | StoreItem): boolean =>
  Boolean(landRequiredIds?.includes(land.id));

/** What the barn has for an empty plot. Friends' animals stay there. */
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

/** What the store has for an empty plot, and one of its super specials. Contests and buildings take only their kind. */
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

/** What serves an action: the items of a list, all that the barn has, or all items of a kind. */
interface Wanted {
  itemIds: readonly (ItemId | 'all')[];
  itemTypeName?: string;
  /** Friends' farms take varieties of their own. */
  own: boolean;
}

/**
 * All that can serve a plot: from the barn, then from the store, then what cannot be had now. Where the barn cannot be read
 * and the store has nothing, nobody knows whether there is something.
 */
export function supplies(
  { itemIds, itemTypeName, own }: Wanted,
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

/** The same things for all that is left to do at once, where there are enough of them. */
export function forAll(choices: readonly Supply[], times: number): Supply[] {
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
