import type { Next } from '../core/flow.ts';
import type { Address } from '../core/url.ts';
import type { CarrierConfig, UserRecord } from '../vod/records.ts';
import { createApi } from './api/fynAPI.ts';
import type { TitleOptions } from './ui/screen/title.ts';

/** The part of the game object that screens use. */
export interface TheGame {
  /** The URL of the page at startup. */
  url: Address;
  carrierConfigs: CarrierConfig;
  /** Loads a group of pictures before a screen that needs them opens. */
  loadDefer(group: string, callback: () => void): void;
  /** Loads the pictures that the first screen does not need. */
  loadLater(): void;
  startTube(): void;
  login(done?: () => void): void;
  onSignOut(): void;
  /** Continues with a player who has just signed in and replaces the previous one. */
  changePlayer(): void;
  _loadStrings(next: Next): void;
}

/** The signed-in player, with data from the farm's account. */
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

/** The running session. Read its fields only when you need them, because each sign-in replaces them. */
export const fyn = {
  /** The client of the game's service. */
  api: createApi(),
  theGame: undefined as TheGame | undefined,
  user: {} as Player,
  /** Title of the current screen in the navigation bar. */
  currentView: undefined as { title: string; options: TitleOptions } | undefined,
  /** The farm on screen. */
  currentFarm: undefined as
    | { userId: string; farm?: { isVIP?: boolean | 0 | 1 }; refresh(): void }
    | undefined,
};
