import { runWhenOnline } from '../../../../core/connection.ts';
import { string, type TextKey } from '../../../../core/strings.ts';
import type { ItemSource } from '../../../api/endpoints/plots.ts';
import type { ActionReply, GameError, ItemId, PayType } from '../../../api/records.ts';
import { showSuperGiftRewards } from '../../../doors.ts';
import { fyn } from '../../../fyn.ts';
import { refreshPlot, theAccount } from '../../../models/account.ts';
import { theFarmStatus } from '../../../models/farmers.ts';
import type { PlotKey } from '../../../models/gameEvents.ts';
import type { Plot } from '../../../models/plots.ts';
import { expireBarnUnlessIncluded } from '../../../models/resync.ts';
import { smokeySimple } from '../../../ui/dialogs/toast.ts';
import type { TrackPurchase } from '../../../ui/money/buyAtConfirmedPrice.ts';
import { type ChangeResult, responseCallbacks, type SendRequest } from '../../../ui/screen/sendChange.ts';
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
import { markPending } from './pendingPlots.ts';

/** Receives the result of an action on a plot. The caches and the screen are already up to date. */
export type OnResult = (result: ChangeResult) => void;

interface Effects {
  /** Tells the player what a successful action has done. */
  showReply?: (reply: ActionReply) => void;
  /** Starts the animation. */
  animate?: (plot: PlotKey) => EndAnimation;
}

/**
 * Performs an action on a plot. While one is pending, another one is refused and not sent. The response updates the
 * caches; a refusal also contains the current state of the plot.
 */
function sendPlotAction(
  plot: PlotKey,
  send: SendRequest,
  onResult: OnResult = () => {},
  { showReply = () => {}, animate = animateTap }: Effects = {},
): void {
  const endPending = markPending(plot);
  if (!endPending) return onResult('refused');
  const endAnimation = animate(plot);
  const occupantId = theAccount.plot(plot)?.itemId;
  /** Lets the player choose a reward after a full cycle of harvests. */
  const offerRewards = (rewardIds: ItemId[] = []): void => {
    if (occupantId && rewardIds.length) showSuperGiftRewards(occupantId, rewardIds);
  };
  const finish = (result: ChangeResult): void => {
    theFarmStatus.expire(plot.gamesId);
    endAnimation(result);
    endPending();
    onResult(result);
  };
  const finishUnknown = (): void => finish('unknown');
  const [succeed, fail] = responseCallbacks(
    {
      context: 'Plot',
      onSuccess: (reply) => {
        const { superGiftProgress } = reply.Misc ?? {};
        if (occupantId && superGiftProgress) theAccount.setSuperGiftProgress(occupantId, superGiftProgress);
        try {
          showReply(reply);
          offerRewards(reply.Misc?.superGiftItems);
        } finally {
          finish('succeeded');
        }
      },
      onRefused: ({ status }) => {
        // The plot on the screen is outdated.
        if (status === 404) refreshPlot(plot);
        finish('refused');
      },
      // The plot stays pending until the farm is reloaded. It still offers the action, which the server may have
      // performed already. While the connection is down, the cache would return the old farm.
      onLostResponse: () => runWhenOnline(() => theAccount.get(plot.gamesId, finishUnknown, finishUnknown)),
    },
    undefined,
    plot.plotType === 'sector' ? plot.s_crd : undefined,
  );
  send(succeed, (error) => {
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
export const OPERATIONS: Partial<Record<ButtonId, (plot: PlotKey, onResult?: OnResult) => void>> = {
  actionBuild: (plot, onResult) =>
    sendPlotAction(
      plot,
      (...callbacks) => fyn.api.doBuild(plot.gamesId, plot.s_crd, ...callbacks),
      onResult,
      {
        animate: animateWatering,
      },
    ),
  actionHarvest: (plot, onResult) => harvest(plot, onResult),
  actionClear: (plot, onResult) =>
    sendPlotAction(plot, (...callbacks) => fyn.api.doRemove(plot.s_crd, ...callbacks), onResult),
  actionMoveToZedo: (plot, onResult) =>
    sendPlotAction(plot, (...callbacks) => fyn.api.doRemove(plot.s_crd, ...callbacks), onResult, {
      showReply: announceReturn,
    }),
  actionSpy: (plot, onResult) =>
    sendPlotAction(
      plot,
      (...callbacks) => fyn.api.contestSpy(plot.gamesId, plot.s_crd, ...callbacks),
      onResult,
    ),
  actionRub: (plot, onResult) =>
    sendPlotAction(
      plot,
      (...callbacks) => fyn.api.contestRub(plot.gamesId, plot.s_crd, ...callbacks),
      onResult,
      {
        showReply: () => confirmRub(plot),
      },
    ),
  actionQuitContest: (plot, onResult) =>
    sendPlotAction(plot, (...callbacks) => fyn.api.quitContest(plot.s_crd, ...callbacks), onResult),
  actionTrickOrTreat: (plot, onResult) =>
    sendPlotAction(
      plot,
      (...callbacks) => fyn.api.doTrickOrTreat(plot.gamesId, plot.s_crd, ...callbacks),
      onResult,
      {
        showReply: ({ Notification }) => Notification || smokeySimple(string('bodyTotNothing')),
      },
    ),
  action_pet: (plot, onResult) =>
    sendPlotAction(
      plot,
      (...callbacks) => fyn.api.doPet(plot.gamesId, plot.s_crd, plot.plotType, ...callbacks),
      onResult,
      { showReply: showPetJoy },
    ),
};

/** Harvests a plot. `loot` names the loot table of a reward that the player has chosen. */
export const harvest = (plot: PlotKey, onResult?: OnResult, loot?: string): void =>
  sendPlotAction(
    plot,
    (...callbacks) => fyn.api.doHarvest(plot.s_crd, { plotType: plot.plotType, loot }, ...callbacks),
    onResult,
    { animate: animateHarvest },
  );

export const input = (plot: PlotKey, item: ItemSource, onResult: OnResult): void =>
  sendPlotAction(
    plot,
    (...callbacks) => fyn.api.doInput(plot.gamesId, plot.s_crd, item, ...callbacks),
    onResult,
    {
      animate: () => animateItemUse(plot, item),
    },
  );

export const placeItem = (
  plot: PlotKey,
  itemId: ItemId | string,
  item: ItemSource,
  onResult: OnResult,
): void =>
  sendPlotAction(
    plot,
    (...callbacks) =>
      fyn.api.doPlaceItem(plot.gamesId, plot.s_crd, plot.plotType, itemId, item, ...callbacks),
    onResult,
    { showReply: () => animateGrowth(plot) },
  );

export const applyItem = (plot: PlotKey, item: ItemSource, onResult: OnResult): void =>
  sendPlotAction(
    plot,
    (...callbacks) => fyn.api.doApplyItem(plot.gamesId, plot.s_crd, plot.plotType, item, ...callbacks),
    onResult,
    { showReply: showItemEffect, animate: () => animateItemUse(plot, item) },
  );

export const donate = (plot: PlotKey, itemId: ItemId, quantity: number, onResult: OnResult): void =>
  sendPlotAction(
    plot,
    (...callbacks) => fyn.api.donate(plot.gamesId, plot.s_crd, plot.plotType, itemId, quantity, ...callbacks),
    onResult,
    { showReply: toast('bodyDonateThanks') },
  );

export const sendHelpers = (plot: PlotKey, item: ItemSource, onResult: OnResult): void =>
  sendPlotAction(
    plot,
    (...callbacks) => fyn.api.doSanctuaryDeploy(plot.gamesId, item.itemId ?? '', item, ...callbacks),
    onResult,
    { showReply: toast('msgHelperReached') },
  );

export const unlockWithBBs = (plot: PlotKey, tracked: TrackPurchase, onResult?: OnResult): void =>
  sendPlotAction(
    plot,
    tracked((...callbacks) => fyn.api.doUnlockBBPlot(plot.s_crd, ...callbacks)),
    onResult,
    { showReply: () => animateUnlock(plot) },
  );

export const changeLand = (
  plot: PlotKey,
  landId: ItemId | string,
  payType: PayType,
  tracked: TrackPurchase,
  onResult: OnResult,
): void =>
  sendPlotAction(
    plot,
    tracked((...callbacks) => fyn.api.doBuyLand(plot.s_crd, landId, payType, ...callbacks)),
    onResult,
    { showReply: toast('bodyLandChanged') },
  );

export const offerTrade = (plot: PlotKey, item: ItemSource, onResult: OnResult): void =>
  sendPlotAction(
    plot,
    (...callbacks) => fyn.api.doTrade(plot.gamesId, plot.s_crd, item, ...callbacks),
    onResult,
    {
      showReply: expireBarnUnlessIncluded,
    },
  );

/**
 * Accepts a trade. Status 404 means that the other player has changed the offer meanwhile, or cancelled it. The plot is
 * read again to find out which.
 */
export const acceptTrade = (plot: Plot, onResult: OnResult): void =>
  sendPlotAction(
    plot,
    (success, fail) =>
      fyn.api.acceptTrade(plot.s_crd, plot.tradeId ?? '', success, (error) => {
        if (error.status !== 404) return fail(error);
        refreshPlot(plot, () => {
          const isOpen = theAccount.plot(plot)?.details.trade;
          fail({ stringKey: isOpen ? 'bodyOfferChanged' : 'bodyOfferGone' });
        });
      }),
    onResult,
  );

/** Cancels a trade. Both players get back what they have offered. */
export const cancelTrade = (plot: Plot, onResult: OnResult): void =>
  sendPlotAction(
    plot,
    (...callbacks) => {
      // The offer may have changed before the player confirmed. The new one is cancelled, too.
      const tradeId = theAccount.plot(plot)?.tradeId ?? plot.tradeId ?? '';
      fyn.api.cancelTrade(plot.gamesId, plot.s_crd, tradeId, ...callbacks);
    },
    onResult,
    { showReply: expireBarnUnlessIncluded },
  );

export const askForHelp = (plot: PlotKey, onResult: OnResult): void =>
  sendPlotAction(plot, (...callbacks) => fyn.api.askForHelp(plot.s_crd, ...callbacks), onResult, {
    showReply: toast('feedAskedForHelp'),
  });
