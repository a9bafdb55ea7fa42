import { string, type TextKey } from '../../../../core/strings.ts';
import type { ItemSource } from '../../../api/endpoints/plots.ts';
import type { ActionReply, GameError, ItemId, PayType } from '../../../api/records.ts';
import { showSuperGiftRewards } from '../../../doors.ts';
import { fyn } from '../../../fyn.ts';
import { refreshPlot, theAccount } from '../../../models/account.ts';
import { theFarmStatus } from '../../../models/farmers.ts';
import type { PlotKey } from '../../../models/gameEvents.ts';
import type { Plot } from '../../../models/plots.ts';
import { readBarnAfter } from '../../../models/resync.ts';
import { smokeySimple } from '../../../ui/dialogs/toast.ts';
import type { TrackPurchase } from '../../../ui/money/buyAtConfirmedPrice.ts';
import { type Request, responseCallbacks } from '../../../ui/screen/act.ts';
import type { ButtonId } from './actionTable.ts';
import {
  animateGrowth,
  animateHarvest,
  animateItemUse,
  animateTap,
  animateUnlock,
  animateWatering,
  announceReturn,
  confirmRub,
  type EndAnimation,
  showItemEffect,
  showPetJoy,
} from './effects.ts';
import { lockPlot } from './locks.ts';

/**
 * Receives the result of an operation: true if it succeeded, false if the server refused it or another operation is
 * pending on the plot, undefined if the response was lost. The caches and the screen are already up to date.
 */
export type Done = (done: boolean | undefined) => void;

/**
 * Performs an operation on a plot. While one is pending, a second one is not sent. The response updates the caches; a
 * refusal also contains the current state of the plot. `tell` reports a success to the player, `begin` starts the
 * animation.
 */
function sendPlotAction(
  plot: PlotKey,
  done: Done = () => {},
  request: Request,
  showResult: (reply: ActionReply) => void = () => {},
  begin: (plot: PlotKey) => EndAnimation = animateTap,
): void {
  const free = lockPlot(plot);
  if (!free) return done(false);
  const settle = begin(plot);
  const harvested = theAccount.plot(plot)?.itemId;
  /** Lets the player choose a reward after a full cycle of harvests. */
  const offerRewards = (rewardIds: ItemId[] = []): void => {
    if (harvested && rewardIds.length) showSuperGiftRewards(harvested, rewardIds);
  };
  const ended = (fine: boolean | undefined): void => {
    theFarmStatus.expire(plot.gamesId);
    settle(fine);
    free();
    done(fine);
  };
  const [success, fail] = responseCallbacks(
    {
      context: 'Plot',
      onSuccess: (reply) => {
        const { superGiftProgress } = reply.Misc ?? {};
        if (harvested && superGiftProgress) theAccount.setSuperGiftProgress(harvested, superGiftProgress);
        try {
          showResult(reply);
          offerRewards(reply.Misc?.superGiftItems);
        } finally {
          ended(true);
        }
      },
      onRefused: ({ status }) => {
        // The plot on the screen is outdated.
        if (status === 404) refreshPlot(plot);
        ended(false);
      },
      // The plot stays locked until the farm is reloaded. It still offers the action, which the server may have
      // performed already.
      onLostResponse: () =>
        theAccount.get(
          plot.gamesId,
          () => ended(undefined),
          () => ended(undefined),
        ),
    },
    undefined,
    plot.plotType === 'sector' ? plot.s_crd : undefined,
  );
  request(success, (error) => {
    updatePlot(plot, error);
    offerRewards(error.data?.superGiftItems);
    fail(error);
  });
}

function updatePlot({ gamesId, plotType, s_crd }: PlotKey, { Accounts, accounts, sector }: GameError): void {
  theAccount.applyReply({ Accounts: Accounts ?? accounts });
  if (sector) theAccount.update(gamesId, { [`${plotType}s`]: { [`${plotType}_${s_crd}`]: sector } });
}

const toast = (key: TextKey) => (): void => smokeySimple(string(key));

/** Operations of buttons that need no further input, by button id. */
export const OPERATIONS: Partial<Record<ButtonId, (plot: PlotKey, done?: Done) => void>> = {
  actionBuild: (plot, done) =>
    sendPlotAction(
      plot,
      done,
      (...answer) => fyn.api.doBuild(plot.gamesId, plot.s_crd, ...answer),
      undefined,
      animateWatering,
    ),
  actionHarvest: (plot, done) => harvest(plot, undefined, done),
  actionClear: (plot, done) =>
    sendPlotAction(plot, done, (...answer) => fyn.api.doRemove(plot.s_crd, ...answer)),
  actionMoveToZedo: (plot, done) =>
    sendPlotAction(plot, done, (...answer) => fyn.api.doRemove(plot.s_crd, ...answer), announceReturn),
  actionSpy: (plot, done) =>
    sendPlotAction(plot, done, (...answer) => fyn.api.contestSpy(plot.gamesId, plot.s_crd, ...answer)),
  actionRub: (plot, done) =>
    sendPlotAction(
      plot,
      done,
      (...answer) => fyn.api.contestRub(plot.gamesId, plot.s_crd, ...answer),
      () => confirmRub(plot),
    ),
  actionQuitContest: (plot, done) =>
    sendPlotAction(plot, done, (...answer) => fyn.api.quitContest(plot.s_crd, ...answer)),
  actionTrickOrTreat: (plot, done) =>
    sendPlotAction(
      plot,
      done,
      (...answer) => fyn.api.doTrickOrTreat(plot.gamesId, plot.s_crd, ...answer),
      ({ Notification }) => Notification || smokeySimple(string('bodyTotNothing')),
    ),
  action_pet: (plot, done) =>
    sendPlotAction(
      plot,
      done,
      (...answer) => fyn.api.doPet(plot.gamesId, plot.s_crd, plot.plotType, ...answer),
      showPetJoy,
    ),
};

/** Harvests a plot. `loot` names the loot table of a reward that the player has chosen. */
export const harvest = (plot: PlotKey, loot?: string, done?: Done): void =>
  sendPlotAction(
    plot,
    done,
    (...answer) => fyn.api.doHarvest(plot.s_crd, { plotType: plot.plotType, loot }, ...answer),
    undefined,
    animateHarvest,
  );

export const input = (plot: PlotKey, item: ItemSource, done: Done): void =>
  sendPlotAction(
    plot,
    done,
    (...answer) => fyn.api.doInput(plot.gamesId, plot.s_crd, item, ...answer),
    undefined,
    () => animateItemUse(plot, item),
  );

export const placeItem = (plot: PlotKey, itemId: ItemId | string, item: ItemSource, done: Done): void =>
  sendPlotAction(
    plot,
    done,
    (...answer) => fyn.api.doPlaceItem(plot.gamesId, plot.s_crd, plot.plotType, itemId, item, ...answer),
    () => animateGrowth(plot),
  );

export const applyItem = (plot: PlotKey, item: ItemSource, done: Done): void =>
  sendPlotAction(
    plot,
    done,
    (...answer) => fyn.api.doApplyItem(plot.gamesId, plot.s_crd, plot.plotType, item, ...answer),
    showItemEffect,
    () => animateItemUse(plot, item),
  );

export const donate = (plot: PlotKey, itemId: ItemId, quantity: number, done: Done): void =>
  sendPlotAction(
    plot,
    done,
    (...answer) => fyn.api.donate(plot.gamesId, plot.s_crd, plot.plotType, itemId, quantity, ...answer),
    toast('bodyDonateThanks'),
  );

export const sendHelpers = (plot: PlotKey, item: ItemSource, done: Done): void =>
  sendPlotAction(
    plot,
    done,
    (...answer) => fyn.api.doSanctuaryDeploy(plot.gamesId, item.itemId ?? '', item, ...answer),
    toast('msgHelperReached'),
  );

export const unlockWithBBs = (plot: PlotKey, tracked: TrackPurchase, done?: Done): void =>
  sendPlotAction(
    plot,
    done,
    tracked((...answer) => fyn.api.doUnlockBBPlot(plot.s_crd, ...answer)),
    () => animateUnlock(plot),
  );

export const changeLand = (
  plot: PlotKey,
  landId: ItemId | string,
  payType: PayType,
  tracked: TrackPurchase,
  done: Done,
): void =>
  sendPlotAction(
    plot,
    done,
    tracked((...answer) => fyn.api.doBuyLand(plot.s_crd, landId, payType, ...answer)),
    toast('bodyLandChanged'),
  );

export const offerTrade = (plot: PlotKey, item: ItemSource, done: Done): void =>
  sendPlotAction(
    plot,
    done,
    (...answer) => fyn.api.doTrade(plot.gamesId, plot.s_crd, item, ...answer),
    readBarnAfter,
  );

/**
 * Accepts a trade. Status 404 means that the other player has changed the offer meanwhile, or cancelled it. The plot is
 * read again to find out which.
 */
export const acceptTrade = (plot: Plot, done: Done): void =>
  sendPlotAction(plot, done, (success, fail) =>
    fyn.api.acceptTrade(plot.s_crd, plot.tradeId ?? '', success, (error) => {
      if (error.status !== 404) return fail(error);
      refreshPlot(plot, () => {
        const isOpen = theAccount.plot(plot)?.details.trade;
        fail({ stringKey: isOpen ? 'bodyOfferChanged' : 'bodyOfferGone' });
      });
    }),
  );

/** Cancels a trade. Both players get back what they have offered. */
export const cancelTrade = (plot: Plot, done: Done): void =>
  sendPlotAction(
    plot,
    done,
    (...answer) => {
      // The offer may have changed before the player confirmed. The new one is cancelled, too.
      const tradeId = theAccount.plot(plot)?.tradeId ?? plot.tradeId ?? '';
      fyn.api.cancelTrade(plot.gamesId, plot.s_crd, tradeId, ...answer);
    },
    readBarnAfter,
  );

export const askForHelp = (plot: PlotKey, done: Done): void =>
  sendPlotAction(
    plot,
    done,
    (...answer) => fyn.api.askForHelp(plot.s_crd, ...answer),
    toast('feedAskedForHelp'),
  );
