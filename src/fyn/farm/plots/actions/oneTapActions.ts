import { dict, string } from '../../../../core/strings.ts';
import type { Wrap } from '../../../../platform/latest.ts';
import type { Html } from '../../../../platform/markup.ts';
import type { ItemSource } from '../../../api/endpoints/plots.ts';
import { fyn } from '../../../fyn.ts';
import { theAccount } from '../../../models/account.ts';
import { type Barn, byItem, type Stack, theInventory } from '../../../models/inventory.ts';
import { theItem } from '../../../models/items.ts';
import type { Plot } from '../../../models/plots.ts';
import { theStoreSummary } from '../../../models/store.ts';
import { getAssetImage } from '../../../pictures.ts';
import { smokeyItem } from '../../../ui/dialogs/itemToast.ts';
import { price } from '../../../ui/money/price.ts';
import { getStaticVars } from '../../../ui/screen/deviceSettings.ts';
import { onError } from '../../../ui/screen/failures.ts';
import { applyItem, input } from './operations.ts';
import { markPending } from './pendingPlots.ts';

/** Feeds and sprays with a single tap. `choose` runs if the player has to pick the item. */

/**
 * Number of items that pending requests take from the barn, by item, and by the API object that sent them, as in
 * `pendingPlots.ts`. Until the responses arrive, the barn still lists these items.
 */
const pendingItems = new WeakMap<object, Map<number, number>>();

/** Counts an item as taken from the barn, until the returned function is called. */
function reserveItem(itemId: number): () => void {
  const counts = pendingItems.get(fyn.api) ?? new Map<number, number>();
  pendingItems.set(fyn.api, counts);
  const add = (change: 1 | -1): void => void counts.set(itemId, (counts.get(itemId) ?? 0) + change);
  add(1);
  return () => add(-1);
}

const isLeft = ({ itemId, count }: Stack): boolean => count > (pendingItems.get(fyn.api)?.get(itemId) ?? 0);

export function feedAtOnce(plot: Plot, choose: () => void): void {
  if (plot.occupant.noOneClickInput) return choose();
  const endPendingFirst = markPendingWhileChoosing(plot);
  if (!endPendingFirst) return;
  const instead = endPendingFirst(choose);
  theItem.getInputs(
    plot,
    (itemIds) =>
      theInventory.search(
        ({ itemId }) => itemIds.includes(itemId),
        (found) =>
          getStaticVars(({ regularFeed, superFeed }) => {
            const stacks = found.filter(isLeft);
            const plain = stacks.find((stack) => !/^(Super|Uber)Feed$/.test(stack.itemStringKey));
            const strong = stacks.find((stack) => stack.itemStringKey === 'SuperFeed');
            const feed = (regularFeed && plain) || (superFeed && strong);
            if (!feed) return instead();
            const release = reserveItem(feed.itemId);
            endPendingFirst(input)(plot, { source: 'inventory', itemId: feed.itemId }, (result) => {
              release();
              if (result === 'succeeded') showRemaining(feed.itemId, feed.itemImgUrl);
            });
          }),
        instead,
      ),
    endPendingFirst(onError('Plot')),
  );
}

/**
 * Sprays with an item from the barn, or else buys one from the store. A player who has too few barn bucks to buy one
 * picks the item, even if the barn has a spray.
 */
export function sprayAtOnce(plot: Plot, choose: () => void): void {
  const endPendingFirst = markPendingWhileChoosing(plot);
  if (!endPendingFirst) return;
  const instead = endPendingFirst(choose);
  theItem.one(
    'BugSpray',
    ({ itemId, buyPrice = 0 }) => {
      if ((theAccount.mine()?.credits ?? 0) < buyPrice) return instead();
      const spray = (source: ItemSource, message: string | Html): void => {
        const release = source.source === 'inventory' ? reserveItem(itemId) : undefined;
        endPendingFirst(applyItem)(plot, { ...source, action: 'killsBugs' }, (result) => {
          release?.();
          if (result === 'succeeded')
            smokeyItem({ itemImgUrl: getAssetImage('action_killbug') ?? '' }, message);
        });
      };
      theInventory.search(
        (stack) => stack.itemId === itemId,
        ([own]) => {
          if (own && isLeft(own))
            return spray({ source: 'inventory', itemId }, string('bodyUsedBugSprayFromZedo'));
          theStoreSummary.byItems([itemId], ([offer]) =>
            spray(
              { source: 'store', payType: 'bbs', itemId: offer?.specialId ?? itemId },
              dict('bodyUsedBugSprayFromStore', price({ payType: 'bb', amount: buyPrice })),
            ),
          );
        },
        // The barn may contain a spray, so the game does not buy one without asking.
        instead,
      );
    },
    endPendingFirst(onError('Plot')),
  );
}

/**
 * Marks the plot as pending while the item is being chosen. Returns a wrapper for callbacks that ends this first;
 * undefined if an action is pending already.
 */
function markPendingWhileChoosing(plot: Plot): Wrap | undefined {
  const endPending = markPending(plot);
  return (
    endPending &&
    ((callback) =>
      (...args) => {
        endPending();
        callback(...args);
      })
  );
}

/** Shows how many items are left. The barn is reloaded first if the response only marked it as outdated. */
function showRemaining(itemId: number, itemImgUrl: string): void {
  const tell = ({ stacks }: Barn): void => {
    const [left] = byItem(stacks.filter((stack) => stack.itemId === itemId));
    smokeyItem({ itemImgUrl }, string('msgOneClickInput', left?.count ?? 0));
  };
  theInventory.get(tell, () => {});
}
