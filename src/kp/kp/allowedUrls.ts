import { readUrl } from '../../platform/address.ts';
import { settings } from '../../platform/settings.ts';

const webPage = (address: string): URL | undefined => {
  const url = readUrl(address);
  return url && ['https:', 'http:'].includes(url.protocol) ? url : undefined;
};

/** Returns the full address if it is on the publisher's portal, otherwise undefined. */
export function portalPage(address: string): string | undefined {
  const url = webPage(address);
  return url && url.origin === webPage(settings.portalUrl)?.origin ? url.href : undefined;
}

/**
 * Whether the game may open this address when the player leaves: only on its own site or on a host that the operator
 * has allowed.
 */
export function mayReturnTo(address: string): boolean {
  const url = webPage(address);
  return url !== undefined && (url.origin === location.origin || settings.returnHosts.includes(url.host));
}
