import type { Next } from '../core/flow.ts';
import type { Address } from '../core/url.ts';
import type { CarrierConfig, UserRecord } from '../vod/records.ts';
import { createApi } from './api/fynAPI.ts';
import type { TitleOptions } from './ui/screen/title.ts';

/** What screens ask of the one game object. */
export interface TheGame {
  /** The page's address as it was at the start. */
  url: Address;
  carrierConfigs: CarrierConfig;
  /** Loads a group of pictures before a screen that needs them opens. */
  loadDefer(group: string, callback: () => void): void;
  /** Brings the pictures that the first screen does not need. */
  loadLater(): void;
  startTube(): void;
  login(done?: () => void): void;
  onSignOut(): void;
  /** Goes on with a player who has just signed in, in place of the one before. */
  changePlayer(): void;
  _loadStrings(next: Next): void;
}

/** The signed-in player, with what the farm's account adds. */
export interface Player extends UserRecord {
  /** Barn bucks, the credits of the wallet, and crop coins. */
  bb?: number;
  credits?: number;
  cropCoins?: number;
  isVIP?: boolean;
  level?: number;
  /** The level of each emote that the player owns. */
  emotes?: Record<string, number>;
  noAd?: boolean;
  isAdmin?: boolean;
}

/**
 * The running session. Read it at the moment of use: a new sign-in brings new objects.
 */
export const fyn = {
  /** The client of the game's service. */
  api: createApi(),
  theGame: undefined as TheGame | undefined,
  user: {} as Player,
  /** What the navigation bar calls the screen on show. */
  currentView: undefined as { title: string; options: TitleOptions } | undefined,
  /** The farm on screen. */
  currentFarm: undefined as
    | { userId: string; farm?: { isVIP?: boolean | 0 | 1 }; refresh(): void }
    | undefined,
};
