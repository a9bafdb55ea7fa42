/** The result of a rewarded video, as its provider reports it. */
export type VideoStatus =
  | 'ads-unavailable'
  | 'network-error'
  | 'ad-blocker'
  | 'cors-error'
  | 'ad-interrupted'
  | 'ad-watched'
  | (string & {});

export interface VideoOrder {
  zoneId: string;
  gameId: string;
  developerId: string;
  /** The player to reward. The provider passes this id to the game's server. */
  custom1: string;
  custom2: number;
  /** How much the provider logs to the console. */
  verbosity?: number;
  status(status: VideoStatus): void;
}

export interface AdSlot {
  setTargeting(key: string, value: string): AdSlot;
  attach(): AdSlot;
}

export type AdSize = [width: number, height: number];

/** The library that displays ads in the page. */
export interface AdTags {
  defineSlot(path: string, sizes: AdSize[], elementId: string): AdSlot;
  configure(options: {
    initialLoad: boolean;
    singleRequest: boolean;
    collapseEmpty: boolean;
    centred: boolean;
  }): void;
  enable(): void;
  display(elementId: string): void;
  refresh(slots: AdSlot[]): void;
  on(event: 'rendered' | 'viewable', heard: (elementId: string) => void): void;
}

/** Commands for the ad library. It runs them once it has loaded, and all later ones immediately. */
export interface AdQueue {
  push(command: (tags: AdTags) => void): unknown;
}

/** An ad slot for which advertisers can bid. */
export interface AdBid {
  elementId: string;
  path: string;
  sizes: AdSize[];
}

/** Requests the advertisers' bids for an ad slot, and passes them to the ad library. */
export interface AdBidder {
  init(options: { publisherId: string; adServer: string }): void;
  fetchBids(options: { slots: AdBid[]; timeout: number }, done: () => void): void;
  applyBids(): void;
}

declare global {
  interface Window {
    adQueue?: AdQueue;
    adBidder?: AdBidder;
    playVideoAd?: (order: VideoOrder) => void;
  }
}

export const videoAds = (): Window['playVideoAd'] => window.playVideoAd;
