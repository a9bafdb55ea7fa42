import { dict, string } from '../../../../core/strings.ts';
import type { Wrap } from '../../../../platform/latest.ts';
import type { Html } from '../../../../platform/markup.ts';
import type { ItemSource } from '../../../api/endpoints/plots.ts';
import { theAccount } from '../../../models/account.ts';
import { type Barn, byItem, theInventory } from '../../../models/inventory.ts';
import { theItem } from '../../../models/items.ts';
import type { Plot } from '../../../models/plots.ts';
import { theStoreSummary } from '../../../models/store.ts';
import { getAssetImage } from '../../../pictures.ts';
import { smokeyItem } from '../../../ui/dialogs/itemToast.ts';
import { price } from '../../../ui/money/price.ts';
import { getStaticVars } from '../../../ui/screen/deviceSettings.ts';
import { onError } from '../../../ui/screen/failures.ts';
import { lockPlot } from './locks.ts';
import { apply, input } from './operations.ts';

/** Feeding and spraying with one tap. Where the game cannot choose for the player, `choose` lets them. */

export function feedAtOnce(plot: Plot, choose: () => void): void {
  if (plot.occupant.noOneClickInput) return choose();
  const chosen = choosing(plot);
  if (!chosen) return;
  const instead = chosen(choose);
  theItem.getInputs(
    plot,
    (itemIds) =>
      theInventory.search(
        ({ itemId }) => itemIds.includes(itemId),
        (stacks) =>
          getStaticVars(({ regularFeed, superFeed }) => {
            const plain = stacks.find((stack) => !/^(Super|Uber)Feed$/.test(stack.itemStringKey));
            const strong = stacks.find((stack) => stack.itemStringKey === 'SuperFeed');
            const feed = (regularFeed && plain) || (superFeed && strong);
            if (!feed) return instead();
            chosen(input)(plot, { source: 'inventory', itemId: feed.itemId }, (fine) => {
              if (fine) tellLeft(feed.itemId, feed.itemImgUrl);
            });
          }),
        instead,
      ),
    chosen(onError('Plot')),
  );
}

/** Sprays with what the barn holds, else with a spray from the store. */
export function sprayAtOnce(plot: Plot, choose: () => void): void {
  const chosen = choosing(plot);
  if (!chosen) return;
  const instead = chosen(choose);
  theItem.one(
    'BugSpray',
    ({ itemId, buyPrice = 0 }) => {
      if ((theAccount.mine()?.credits ?? 0) < buyPrice) return instead();
      const spray = (source: ItemSource, said: string | Html): void =>
        chosen(apply)(plot, { ...source, action: 'killsBugs' }, (fine) => {
          if (fine) smokeyItem({ itemImgUrl: getAssetImage('action_killbug') ?? '' }, said);
        });
      theInventory.search(
        (stack) => stack.itemId === itemId,
        ([own]) => {
          if (own) return spray({ source: 'inventory', itemId }, string('bodyUsedBugSprayFromZedo'));
          theStoreSummary.byItems([itemId], ([offer]) =>
            spray(
              { source: 'store', payType: 'bbs', itemId: offer?.specialId ?? itemId },
              dict('bodyUsedBugSprayFromStore', price({ payType: 'bb', amount: buyPrice })),
            ),
          );
        },
        // There may be one: the player does not pay for another unasked.
        instead,
      );
    },
    chosen(onError('Plot')),
  );
}

/** Until it is known what to take, the plot shows that it has heard the tap, and takes no other. */
function choosing(plot: Plot): Wrap | undefined {
  const free = lockPlot(plot);
  return (
    free &&
    ((callback) =>
      (...args) => {
        free();
        callback(...args);
      })
  );
}

/** The answer may only say that the barn has changed: then it is read anew first. */
function tellLeft(itemId: number, itemImgUrl: string): void {
  const tell = ({ stacks }: Barn): void => {
    const [left] = byItem(stacks.filter((stack) => stack.itemId === itemId));
    smokeyItem({ itemImgUrl }, string('msgOneClickInput', left?.count ?? 0));
  };
  theInventory.get(tell, () => {});
}
