import { string } from '../../../core/strings.ts';
import type { ItemSource } from '../../api/endpoints/plots.ts';
import type { ItemId } from '../../api/records.ts';
import { type Stack, strongLast, theInventory } from '../../models/inventory.ts';
import { theItem } from '../../models/items.ts';
import type { Plot } from '../../models/plots.ts';
import { costsOf, type StoreItem, theStoreSummary } from '../../models/store.ts';
import type { Choice } from '../../ui/itemGrid.ts';

/** An item for a plot, and where it comes from. */
export interface Supply extends Choice {
  source: ItemSource;
}

export const fromBarn = (stack: Stack): Supply => ({
  ...stack,
  note: string('labelFromZedo'),
  source: { source: 'inventory', itemId: stack.itemId, location: stack.id },
});

/** An offer with several prices is a choice for each of them. */
export const fromStore = (offer: StoreItem): Supply[] =>
  costsOf(offer).map((cost) => ({
    itemId: offer.itemId,
    itemDisplayName: offer.itemDisplayName,
    itemImgUrl: offer.itemImgUrl,
    isFriend: offer.isFriend,
    cost,
    mark: offer.sale ? string('labelSale') : undefined,
    source: { source: 'store', itemId: offer.specialId ?? offer.itemId, payType: cost.payType },
  }));

type Fits = Pick<Plot, 'land'>;
type Placed = Pick<Partial<Stack>, 'landRequiredIds' | 'itemTypeName' | 'isFriend'>;

/** Friends' animals stay with their friends: they cannot be put on a plot. */
export const plantable = ({ land }: Fits, { landRequiredIds, itemTypeName, isFriend }: Placed): boolean =>
  Boolean(landRequiredIds?.includes(land.id)) && !(itemTypeName === 'livestock' && isFriend);

/** What the barn has for an empty plot. */
export const plantableStacks = (plot: Plot, callback: (stacks: Supply[]) => void): void =>
  theInventory.search(
    (stack) => plantable(plot, stack),
    (stacks) => callback(stacks.map(fromBarn)),
  );

/** What the store has for an empty plot. A contest takes only its own kind. */
export const plantableOffers = (plot: Plot, callback: (offers: Supply[]) => void): void =>
  theStoreSummary.search(
    (offer) =>
      plantable(plot, offer) &&
      (!plot.actions.startContest || offer.contestType === plot.details.contest?.type),
    (offers) => callback(offers.flatMap(fromStore)),
  );

/** All that can serve a plot: from the barn, then from the store, then what cannot be had now. */
export function supplies(itemIds: readonly ItemId[], callback: (choices: Supply[]) => void): void {
  theInventory.search(
    ({ itemId }) => itemIds.includes(itemId),
    (stacks) =>
      theStoreSummary.byItems(itemIds, (offers) => {
        const found = [...strongLast(stacks).map(fromBarn), ...offers.flatMap(fromStore)];
        const missing = itemIds.filter((id) => !found.some(({ itemId }) => itemId === id));
        theItem.all(missing, (items) => callback([...found, ...items.map(notAvailable)]));
      }),
  );
}

const notAvailable = (item: Choice): Supply => ({
  itemId: item.itemId,
  itemDisplayName: item.itemDisplayName,
  itemImgUrl: item.itemImgUrl,
  unavailable: string('labelNotAvailable'),
  source: { source: 'inventory' },
});
