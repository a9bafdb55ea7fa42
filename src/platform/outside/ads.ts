export interface AdSlot {
  /** Id of the element that the ad goes into. */
  id: string;
  path: string;
  sizes: [width: number, height: number][];
}

/** The service that shows ads in places of the page. */
export interface AdTags {
  /** Runs commands in their order, once the service has loaded. */
  queue: { push(command: () => void): void };
  defineSlot(slot: AdSlot, targeting: Record<string, string>): void;
  enable(options: {
    initialLoad: boolean;
    singleRequest: boolean;
    collapseEmpty: boolean;
    centered: boolean;
  }): void;
  display(id: string): void;
  refresh(ids: string[]): void;
  onRendered(listener: (id: string) => void): void;
  onViewable(listener: (id: string) => void): void;
}

/** Lets advertisers bid for a place before its ad is asked for. */
export interface AdBids {
  initialize(publisherId: string): void;
  /** Calls back when the bids are in, or the time is over. */
  fetch(slots: AdSlot[], timeout: number, done: () => void): void;
  apply(): void;
}

export interface VideoAd {
  zoneId: string;
  gameId: string;
  developerId: string;
  /** The player who is to be rewarded. */
  custom1: string;
  custom2: number;
  verbosity?: number;
}

/** Plays a video for a reward, and tells how it went. */
export type PlayVideoAd = (video: VideoAd, onStatus: (status: string) => void) => void;

declare global {
  interface Window {
    adTags?: AdTags;
    adBids?: AdBids;
    playVideoAd?: PlayVideoAd;
  }
}

export const adTags = (): AdTags | undefined => window.adTags;
export const adBids = (): AdBids | undefined => window.adBids;
export const videoAds = (): PlayVideoAd | undefined => window.playVideoAd;
