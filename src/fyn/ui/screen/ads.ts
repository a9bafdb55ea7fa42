import { Core } from '../../../core/core.ts';
import { theCrons } from '../../../core/cron.ts';
import { GC } from '../../../core/gc.ts';
import { make, remove } from '../../../platform/dom.ts';
import type { AdBid, AdSize, AdSlot, AdTags } from '../../../platform/outside/ads.ts';
import { callExternal } from '../../../platform/outside/callExternal.ts';
import { settings } from '../../../platform/settings.ts';
import type { Milliseconds } from '../../api/records.ts';
import { CONFIG } from '../../config.ts';
import { fyn } from '../../fyn.ts';

/**
 * Ads in the lists of the game, for players who are not VIP. There are none in the phone app, or if no ad service is
 * configured.
 */

const VIEWS = ['barn', 'leaderboard', 'friends', 'auctions', 'forum', 'profilemodal', 'mail'] as const;
type View = (typeof VIEWS)[number];

const BANNERS: AdSize[] = [
  [320, 50],
  [320, 100],
];
const BOXES: AdSize[] = [
  [300, 250],
  [336, 280],
];
/** Height divided by width. Only taller windows have room for boxes. */
const TALL = 1.7;
/** Pixels of an ad that must be visible without scrolling. */
const VISIBLE = 0.6 * 280;
const BIDDING = 2000;
const REFRESH = 60_000;
const DISPLAY = 200;

const idOf = (view: View): string => `div-gpt-ad-${view}`;

/** Loads the ad service and, if configured, the service that collects bids for the ad slots. */
export function startAds(): void {
  window.adQueue ??= [];
  Core.include(settings.adTagsUrl);
  const define = (): void => void window.adQueue?.push(defineAdSlots);
  const bid = (): void => {
    window.adBidder?.init({ publisherId: settings.adPublisherId, adServer: 'adQueue' });
    define();
  };
  const { adBidderUrl } = settings;
  if (!adBidderUrl) return define();
  callExternal((answered) => Core.include(adBidderUrl, answered(bid), answered(define)), define);
}

function defineAdSlots(tags: AdTags): void {
  const slots = new Map<string, { slot: AdSlot; bid: AdBid }>();
  const platform = GC.native.ready ? (GC.android ? 'g-apk' : 'g-ios') : 'web-h5';
  const path = (view: string): string => `fyn_${platform}_${view}_atf1_336x280ms`;
  const tall = window.innerHeight / window.innerWidth > TALL;
  for (const view of VIEWS) {
    const bid: AdBid = {
      elementId: idOf(view),
      path: `/${settings.adNetworkCode}/${path('all')}/${path(view)}`,
      sizes: tall && view !== 'profilemodal' ? [...BANNERS, ...BOXES] : BANNERS,
    };
    const slot = tags.defineSlot(bid.path, bid.sizes, bid.elementId).setTargeting('refresh', 'true').attach();
    slots.set(bid.elementId, { slot, bid });
  }
  const refresh = (places: { slot: AdSlot; bid: AdBid }[]): void => {
    const show = (): void => tags.refresh(places.map(({ slot }) => slot));
    const { adBidder } = window;
    if (!adBidder) return show();
    const apply = (): void =>
      void window.adQueue?.push(() => {
        adBidder.applyBids();
        show();
      });
    const order = { slots: places.map(({ bid }) => bid), timeout: BIDDING };
    callExternal((answered) => adBidder.fetchBids(order, answered(apply)), apply);
  };
  // The first ads load together with the first bids.
  tags.configure({ initialLoad: false, singleRequest: true, collapseEmpty: true, centred: true });
  tags.enable();
  tags.on('rendered', (elementId) => window.dispatchEvent(new Event(`${elementId}-renderedEnded`)));
  tags.on('viewable', (elementId) => {
    const place = slots.get(elementId);
    if (place) onceAfter(REFRESH, `ad ${elementId}`, () => refresh([place]));
  });
  refresh([...slots.values()]);
}

/** Runs the callback after a pause. A new call with the same id restarts the timer. */
function onceAfter(pause: Milliseconds, id: string, callback: () => void): void {
  theCrons.stop(id);
  theCrons.once(id, callback, pause);
}

const showsAds = (): boolean =>
  Boolean(window.adQueue && CONFIG.googleAds) && !fyn.user.isVIP && !fyn.user.noAd && !GC.native.ready;

/**
 * Creates an ad, which the caller must insert at once; undefined for players who see no ads. Removes the previous ad of
 * the same view.
 */
export function getTag(
  view: View,
  rendered?: () => void,
  kind: 'div' | 'li' = 'div',
): HTMLElement | undefined {
  if (!showsAds()) return undefined;
  const id = idOf(view);
  if (rendered) window.addEventListener(`${id}-renderedEnded`, rendered, { once: true });
  const before = document.getElementById(id);
  if (before) remove(before);
  const row = make(kind, 'adRow');
  row.id = id;
  // If the ad service loads late, the player may have left the list.
  const show = (tags: AdTags): void => {
    if (row.isConnected) tags.display(id);
  };
  onceAfter(DISPLAY, `show ${id}`, () => window.adQueue?.push(show));
  return row;
}

/** Inserts an ad between the rows of a list, as far down as it is visible without scrolling. */
export function insertScrollerTag(
  view: View,
  box: HTMLElement,
  rowClass: string,
  rendered?: () => void,
): void {
  // Measuring the rows is slow, so this check comes first.
  if (!showsAds()) return;
  const rows = [...box.querySelectorAll<HTMLElement>(`.${rowClass}`)];
  const [first] = rows;
  if (!first) return;
  const top = first.getBoundingClientRect().top;
  const ends = rows.map((row) => row.getBoundingClientRect().bottom - top);
  const place = placeOfAd(ends, box.clientHeight);
  const ad = place && getTag(view, rendered, first instanceof HTMLLIElement ? 'li' : 'div');
  if (ad) rows[place - 1]?.after(ad);
}

/**
 * Returns the number of rows before the ad, given the bottom edge of each row. 0 if there is no room for a row and the
 * ad.
 */
export function placeOfAd(ends: readonly number[], height: number): number {
  const after = ends.findIndex((end) => end + VISIBLE > height);
  return after < 0 ? ends.length : after;
}
