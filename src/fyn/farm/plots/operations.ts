/*
 * Sends the requests that change a plot and handles their answers in one place. The exported
 * operations spread the pair of callbacks from finish behind their own arguments, success first
 * and failure second, so that order must match the parameters of the fyn.api methods. Nothing is
 * returned: the outcome reaches the caller through done. Operations that need no further choice
 * sit in OPERATIONS under the id of their button, while the others get an item, a land or a trade
 * from their caller.
 */
import { string, type TextKey } from '../../../core/strings.ts';
import type { ItemSource } from '../../api/endpoints/plots.ts';
import type { ActionReply, GameError, ItemId, PayType } from '../../api/records.ts';
import { showSuperGiftRewards } from '../../doors.ts';
import { fyn } from '../../fyn.ts';
import { theAccount } from '../../models/account.ts';
import type { PlotKey } from '../../models/news.ts';
import type { Plot } from '../../models/plots.ts';
import { onError } from '../../ui/failures.ts';
import { processNotification } from '../../ui/replies.ts';
import { smokeySimple } from '../../ui/toast.ts';

/** Hears how an operation has ended. What it has changed is in the caches by then, and drawn. */
export type Done = (done: boolean) => void;

/** Takes up the answer to something done on a plot. A refusal brings the plot as it is now, too. */
function finish(
  plot: PlotKey,
  done: Done,
  said?: TextKey,
): [(reply: ActionReply) => void, (error: GameError) => void] {
  // A refusal reaches the caller as done(false) through this callback, so the failure path below
  // does not call done itself.
  const refused = onError('Plot', () => done(false));
  return [
    (reply) => {
      // A truthy result counts as a failure, even though the request itself was answered. The
      // coordinates go along for sector plots only.
      const fine = !processNotification(reply, plot.plotType === 'sector' ? plot.s_crd : undefined);
      if (fine && said) smokeySimple(string(said));
      // This does not depend on fine: reward ids in the reply are offered even when done is about
      // to hear false.
      offerRewards(plot, reply.Misc?.superGiftItems);
      done(fine);
    },
    (error) => {
      // The error is taken up first because offerRewards looks the plot up in theAccount, and
      // should find it as it is after the refusal.
      theAccount.take(error);
      // Without data, superGiftItems is undefined, which the default in offerRewards turns into an
      // empty list.
      const { superGiftItems } = (error.data ?? {}) as { superGiftItems?: ItemId[] };
      offerRewards(plot, superGiftItems);
      refused(error);
    },
  ];
}

/** The harvest has come full circle: its farmer may choose a reward. */
function offerRewards(plot: PlotKey, rewardIds: ItemId[] = []): void {
  // An unknown plot, or one whose itemId is 0, stops the offer even if there are reward ids.
  const harvested = theAccount.plot(plot)?.itemId;
  if (harvested && rewardIds.length) showSuperGiftRewards(harvested, rewardIds);
}

/** What a button does on a plot by itself, by the button's id. */
export const OPERATIONS: Record<string, (plot: PlotKey, done: Done) => void> = {
  actionBuild: (plot, done) => fyn.api.doBuild(plot.gamesId, plot.s_crd, ...finish(plot, done)),
  actionHarvest: (plot, done) => harvest(plot, undefined, done),
  actionClear: (plot, done) => fyn.api.doRemove(plot.s_crd, ...finish(plot, done)),
  // The same request as for actionClear: nothing in the call tells the two apart.
  actionMoveToZedo: (plot, done) => fyn.api.doRemove(plot.s_crd, ...finish(plot, done)),
  actionSpy: (plot, done) => fyn.api.contestSpy(plot.gamesId, plot.s_crd, ...finish(plot, done)),
  actionRub: (plot, done) =>
    fyn.api.contestRub(plot.gamesId, plot.s_crd, ...finish(plot, done, 'bodyRubSuccess')),
  actionQuitContest: (plot, done) => fyn.api.quitContest(plot.s_crd, ...finish(plot, done)),
  actionTrickOrTreat: (plot, done) => fyn.api.doTrickOrTreat(plot.gamesId, plot.s_crd, ...finish(plot, done)),
  action_pet: (plot, done) => fyn.api.doPet(plot.gamesId, plot.s_crd, plot.plotType, ...finish(plot, done)),
};

/** With a table of loot, the player takes the harvest from there. */
export function harvest(plot: PlotKey, loot: string | undefined, done: Done): void {
  fyn.api.doHarvest(plot.s_crd, { plotType: plot.plotType, loot }, ...finish(plot, done));
}

export const input = (plot: PlotKey, item: ItemSource, done: Done): void =>
  fyn.api.doInput(plot.gamesId, plot.s_crd, item, ...finish(plot, done));

/**
 * The id may be a text because the store picker passes the result of shortId, which turns "12_345"
 * into "345".
 */
export function place(plot: PlotKey, itemId: ItemId | string, item: ItemSource, done: Done): void {
  fyn.api.doPlaceItem(plot.gamesId, plot.s_crd, plot.plotType, itemId, item, ...finish(plot, done));
}

export const apply = (plot: PlotKey, item: ItemSource, done: Done): void =>
  fyn.api.doApplyItem(plot.gamesId, plot.s_crd, plot.plotType, item, ...finish(plot, done));

export const unlockWithBBs = (plot: PlotKey, done: Done): void =>
  fyn.api.doUnlockBBPlot(plot.s_crd, ...finish(plot, done));

export const changeLand = (plot: PlotKey, landId: ItemId, payType: PayType, done: Done): void =>
  fyn.api.doBuyLand(plot.s_crd, landId, payType, ...finish(plot, done, 'bodyLandChanged'));

export const offerTrade = (plot: PlotKey, item: ItemSource, done: Done): void =>
  fyn.api.doTrade(plot.gamesId, plot.s_crd, item, ...finish(plot, done));

/**
 * Needs the whole Plot, not just its key, because the trade id is read from it.
 */
export function acceptTrade(plot: Plot, done: Done): void {
  fyn.api.acceptTrade(plot.s_crd, plot.tradeId ?? '', ...finish(plot, done));
}

/** Everybody gets back what they have offered. */
export function cancelTrade(plot: Plot, done: Done): void {
  const { gamesId, s_crd, tradeId = '' } = plot;
  fyn.api.cancelTrade(gamesId, s_crd, tradeId, ...finish(plot, done));
}

export const askForHelp = (plot: PlotKey, done: Done): void =>
  fyn.api.askForHelp(plot.s_crd, ...finish(plot, done, 'feedAskedForHelp'));
