/*
 * Sells the unlocking of a plot at a price that depends on how many were unlocked before. The item
 * 'LandUnlockWithFYNCurrency' supplies the price list, and the farm's unlock count is the index
 * into it. A first price comes from what is already known; `look` then works it out again from a
 * newly read farm for `askToBuy`.
 */
import { dict, string } from '../../../../core/strings.ts';
import { html } from '../../../../platform/markup.ts';
import { type Farm, readOwnFarm, theAccount } from '../../../models/account.ts';
import { type Item, theItem } from '../../../models/items.ts';
import type { Plot } from '../../../models/plots.ts';
import type { Cost } from '../../../models/store.ts';
import { smokeySimple } from '../../../ui/dialogs/toast.ts';
import {
  askToBuy,
  countPendingPurchases,
  type FetchPrice,
  type TrackPurchase,
} from '../../../ui/money/buyAtConfirmedPrice.ts';
import type { Question } from '../../../ui/money/confirmPrice.ts';
import { opening } from '../../../ui/screen/opening.ts';
import { unlockWithBBs } from '../actions/operations.ts';

/** Lets the player unlock a plot of their farm for barn bucks. */
export function buyPlot(plot: Plot): void {
  const { gamesId } = plot;
  const ask = opening()(([unlocking]: Item[]) => {
    if (!unlocking) return smokeySimple(string('errorServerTrouble'));
    const { priceArray = [] } = unlocking;
    // With the prices 10, 20 and 30, a count of 1 gives 20 and a count of 5 gives 30. An empty
    // list gives 0.
    const costAt = (count: number): Cost => {
      // After the end of the list, the last price applies.
      const amount = priceArray[count] ?? priceArray.at(-1) ?? 0;
      return { payType: 'bbs', amount };
    };
    const countOn = (farm?: Farm): number => farm?.landUnlockWithBBsCount ?? 0;
    // Purchases still under way are not in the known count yet. With 2 unlocks known and 1
    // pending, the price at index 3 applies.
    const cost = costAt(countOn(theAccount.known(gamesId)) + countPendingPurchases('plot'));
    const look: FetchPrice = (success, fail) => {
      theAccount.expire(gamesId);
      const read = (farm: Farm): void => {
        // An undefined price tells `askToBuy` that the plot is no longer for sale. The farm is
        // then read again, since the plot was still taken for locked when the player chose it.
        const isLocked = theAccount.plot(plot)?.plotLocked;
        if (!isLocked) readOwnFarm();
        success(isLocked ? costAt(countOn(farm)) : undefined, farm.landUnlockWithBBsCount);
      };
      theAccount.get(gamesId, read, fail);
    };
    // The purchase may unlock other plots, too.
    const buy = (tracked: TrackPurchase): void =>
      unlockWithBBs(plot, tracked, (result) => result === 'succeeded' && readOwnFarm());
    const question: Question = (price) => dict('bodyUnlockPlot', html`<br>${price}`);
    askToBuy(cost, { name: 'plot', context: 'Plot', includesPending: true, question, fetchPrice: look, buy });
  });
  theItem.all(['LandUnlockWithFYNCurrency'], ask);
}
