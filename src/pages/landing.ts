import { startAnalytics } from '../core/analytics.ts';
import { GC } from '../core/gc.ts';
import { escapeUrl, page, readUrl, storeUrl } from '../platform/address.ts';
import { settings } from '../platform/settings.ts';

/** Pages that send visitors to the game or to the store of their phone, and report which campaign has brought them. */

const GAME = '/fyn5/';
/** Milliseconds. The page stays empty for at most this time. */
const CONFIG_TIMEOUT = 8000;

interface StoreAddresses {
  ios?: { url?: string };
  android?: { url?: string };
}

/** Queues an event for the statistics script, which reads it once it is loaded. */
const report = (label: string): void =>
  void window.analyticsQueue?.push(['_trackEvent', 'Landing', 'Campaign', label]);

/** Returns the name of the campaign in the referrer of a store's link. */
function campaign(): string {
  const referrer = new URLSearchParams(location.search).get('referrer');
  if (referrer === null) return 'Invite';
  return new URLSearchParams(referrer).get('utm_campaign') ?? 'Unknown';
}

interface Target {
  address: string;
  /** The kind of phone, if its store has the game. */
  phone?: keyof StoreAddresses;
}

/** Returns the address of the game for this device. The parameters of the page's address are passed on. */
async function target(): Promise<Target> {
  const signal = AbortSignal.timeout(CONFIG_TIMEOUT);
  const answer = await fetch(`/1/gameconfigs/fyn?ts=${Date.now()}`, { signal });
  if (!answer.ok) return { address: GAME };
  const stores: StoreAddresses = await answer.json();
  const phone = GC.apple ? 'ios' : GC.android ? 'android' : undefined;
  const store = phone && storeUrl(stores[phone]?.url);
  const address = store ?? GAME;
  const { search } = location;
  return {
    address: address + (address.includes('?') ? search.replace('?', '&') : search),
    phone: store ? phone : undefined,
  };
}

/**
 * Shows the badge of the phone's store, which leads there. On other devices, and on pages without a place for the
 * badge, opens the game or the store at once.
 */
export async function download(place?: HTMLElement | null): Promise<void> {
  startAnalytics(settings.landingAnalyticsAccount);
  report(campaign());
  const { address, phone } = await target().catch((): Target => ({ address: GAME }));
  if (!place || !phone) return page.go(address);
  const badge = Object.assign(new Image(), { src: `${GAME}land/${phone}.png`, alt: 'Furrowfen' });
  const link = Object.assign(document.createElement('a'), { href: address });
  link.append(badge);
  place.append(link);
}

/** Milliseconds. In this time, the statistics script can send its event. */
const REDIRECT_DELAY = 500;

/** Handles an invitation link that one phone has sent to another. */
export function invited(sender: 'I' | 'AN'): void {
  startAnalytics(settings.landingAnalyticsAccount);
  const { userAgent } = navigator;
  const device = /iPhone|iPad|iPod/.test(userAgent) ? 'I' : /Android/.test(userAgent) ? 'AN' : 'WEB';
  const name = `${sender}-${device}-SMS`;
  const token = `${sender.toLowerCase()}-${device.toLowerCase()}-SMS0622`;
  report(name);
  const { appStoreCampaignUrl, androidPackageId } = settings;
  if (device === 'AN' && androidPackageId) return page.go(marketLink(token));
  const apple = device === 'I' && appStoreCampaignUrl && readUrl(`${appStoreCampaignUrl}&ct=${token}&mt=8`);
  setTimeout(() => page.go(apple ? apple.href : GAME), REDIRECT_DELAY);
}

function marketLink(token: string): string {
  const referrer = escapeUrl(`utm_source=${token}&utm_campaign=${token}`);
  return `market://details?id=${settings.androidPackageId}&referrer=${referrer}`;
}
