import { readUrl } from '../../platform/address.ts';
import { settings } from '../../platform/settings.ts';

const webPage = (address: string): URL | undefined => {
  const url = readUrl(address);
  return url && ['https:', 'http:'].includes(url.protocol) ? url : undefined;
};

/** An address on the maker's portal, in full; nothing for any other. */
export function portalPage(address: string): string | undefined {
  const url = webPage(address);
  return url && url.origin === webPage(settings.portalUrl)?.origin ? url.href : undefined;
}

/** Whether a player may be sent there on leaving: the game's own site, and those that the operator names. */
export function mayReturnTo(address: string): boolean {
  const url = webPage(address);
  return url !== undefined && (url.origin === location.origin || settings.returnHosts.includes(url.host));
}
