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
  /** Runs at once when the service has loaded, else as soon as it has. */
  queue: { push(command: () => void): unknown };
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

/** Asks the advertisers what a place is worth to them, and hands their bids to the ad service. */
export interface AdBidder {
  init(options: { publisherId: string; adServer: string }): void;
  fetchBids(
    options: { slots: { elementId: string; path: string; sizes: AdSize[] }[]; timeout: number },
    done: () => void,
  ): void;
  applyBids(): void;
}

declare global {
  interface Window {
    /** Before the service has loaded, only its queue is there. */
    adTags?: Pick<AdTags, 'queue'> & Partial<AdTags>;
    adBidder?: AdBidder;
    playVideoAd?: (order: VideoOrder) => void;
  }
}

export const videoAds = (): Window['playVideoAd'] => window.playVideoAd;
