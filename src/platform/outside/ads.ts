/** How a video that pays has gone, as its provider says. */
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
  /** Whom the provider tells the game's service to reward. */
  custom1: string;
  custom2: number;
  /** How much the provider writes to the console. */
  verbosity?: number;
  status(status: VideoStatus): void;
}

export interface AdSlot {
  setTargeting(key: string, value: string): AdSlot;
  attach(): AdSlot;
}

export type AdSize = [width: number, height: number];

/** The service that puts ads into the page. */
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

/** What the service is to do. It reads them once it has loaded, and from then on takes each at once. */
export interface AdQueue {
  push(command: (tags: AdTags) => void): unknown;
}

/** A place for which advertisers can bid. */
export interface AdBid {
  elementId: string;
  path: string;
  sizes: AdSize[];
}

/** Asks the advertisers what a place is worth to them, and hands their bids to the ad service. */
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
