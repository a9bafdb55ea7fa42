import { now } from '../../core/clock.ts';
import { raise } from '../../platform/events.ts';
import type { TubeMessage } from '../../vod/records.ts';
import { recordPaidMessage } from '../api/pendingPayments.ts';
import type { GamesId, Milliseconds, PlotCrd, PlotType } from '../api/records.ts';

/** The player's money: barn bucks, credits and crop coins. */
export interface Money {
  bb?: number;
  credits?: number;
  cropCoins?: number;
}

/** Identifies a plot by its farm, its type and its coordinate. */
export interface PlotKey {
  gamesId: GamesId;
  plotType: PlotType;
  s_crd: PlotCrd;
}

/**
 * A message that a screen may be showing. In that case, the screen sets `shown`, and the player gets no notification.
 */
export interface Letter {
  about: 'chat' | 'team' | 'teamInvitation' | 'friend' | 'comment' | 'teamGift' | 'derby';
  message: TubeMessage;
  shown: boolean;
}

declare module '../../platform/events.ts' {
  /**
   * Events about changes in the game, raised on the window after the caches are updated. Screens listen to what they
   * show.
   */
  interface GcEvents {
    'fyn.money': Money;
    /**
     * A payment was made, and the purchase has been delivered. If the player has opened a dialog after this time, they
     * knew of the payment.
     */
    'fyn.paid': Milliseconds;
    'fyn.plot': PlotKey;
    /** An action on a plot of that farm has started or ended. */
    'fyn.plotPending': GamesId;
    /** The cached farm has expired. Its screen reads it again. */
    'fyn.farm': GamesId;
    /** The farm has been drawn again. */
    'fyn.farmDrawn': GamesId;
    'fyn.barn': undefined;
    'fyn.quests': GamesId;
    'fyn.trophies': GamesId;
    'fyn.letter': Letter;
    /** Whether boxes from the team wait for the player. */
    'fyn.boxes': boolean;
    /** Changes to one auction, to the list of watched auctions, and to the player's own auctions. */
    'fyn.listing': number;
    'fyn.watchList': undefined;
    'fyn.ownListings': undefined;
    'fyn.wishes': undefined;
    'fyn.marathon': undefined;
    /** A player has a new photo, or was blocked or unblocked. */
    'fyn.player': GamesId;
  }
}

export const notifyPlotPending = (userId: GamesId): void => raise(window, 'fyn.plotPending', userId);

export function announcePayment(paid = now()): void {
  // Without a confirmation, the player may be about to repeat the payment.
  const isFirst = recordPaidMessage(paid);
  raise(window, 'fyn.paid', isFirst ? now() : paid);
}

/** Passes a message to the screens, and returns whether one of them shows it. */
export function deliver(about: Letter['about'], message: TubeMessage): boolean {
  const letter: Letter = { about, message, shown: false };
  raise(window, 'fyn.letter', letter);
  return letter.shown;
}
