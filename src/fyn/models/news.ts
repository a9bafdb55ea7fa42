import { now } from '../../core/clock.ts';
import { raise } from '../../platform/events.ts';
import type { TubeMessage } from '../../vod/records.ts';
import { hearOfPayment } from '../api/paymentNotes.ts';
import type { GamesId, Milliseconds, PlotCrd, PlotType } from '../api/records.ts';

/** What the player owns: barn bucks, credits and crop coins. */
export interface Money {
  bb?: number;
  credits?: number;
  cropCoins?: number;
}

/** A plot is known by its farm, its kind and its coordinate. */
export interface PlotKey {
  gamesId: GamesId;
  plotType: PlotType;
  s_crd: PlotCrd;
}

/** A message that a screen may be showing. One that does says so, and nobody calls the player there. */
export interface Letter {
  about: 'chat' | 'team' | 'teamInvitation' | 'friend' | 'comment' | 'teamGift' | 'derby';
  message: TubeMessage;
  shown: boolean;
}

declare module '../../platform/events.ts' {
  /** What has changed in the game, told on the window once the caches know it. A screen hears what it shows. */
  interface GcEvents {
    'fyn.money': Money;
    /** Real money has been paid, at that time, and what was bought is there. */
    'fyn.paid': Milliseconds;
    'fyn.plot': PlotKey;
    /** Something has begun or ended on a plot of that farm. */
    'fyn.waiting': GamesId;
    /** The whole farm has to be drawn anew. */
    'fyn.farm': GamesId;
    /** It has been. */
    'fyn.farmDrawn': GamesId;
    'fyn.barn': undefined;
    'fyn.quests': GamesId;
    'fyn.trophies': GamesId;
    'fyn.letter': Letter;
    /** Whether boxes from the team wait for the player. */
    'fyn.boxes': boolean;
    /** An auction has changed, and so has what the player watches, or sells. */
    'fyn.listing': number;
    'fyn.watchList': undefined;
    'fyn.ownListings': undefined;
    'fyn.wishes': undefined;
    'fyn.marathon': undefined;
    /** A player shows another photo, or is seen in another way since a block. */
    'fyn.player': GamesId;
  }
}

export const tellWaiting = (userId: GamesId): void => raise(window, 'fyn.waiting', userId);

export function tellPaid(paid = now()): void {
  hearOfPayment(paid);
  raise(window, 'fyn.paid', paid);
}

/** Hands a message to the screens. Tells whether one shows it. */
export function deliver(about: Letter['about'], message: TubeMessage): boolean {
  const letter: Letter = { about, message, shown: false };
  raise(window, 'fyn.letter', letter);
  return letter.shown;
}
