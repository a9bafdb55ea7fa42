import { GC } from '../../core/gc.ts';
import { escapeUrl, openOutside, page, safeUrl } from '../../platform/address.ts';
import { readPrivateRecord } from '../../vod/deviceOwner.ts';
import { text } from '../../vod/shapes.ts';
import { CONFIG } from '../config.ts';
import { getUrlPrefix } from '../host.ts';

/** Returns the id of the player's account in the sister game, if they have signed in there. */
export const sisterUser = (): string | undefined => text(readPrivateRecord('mhuser')?.userId);

/**
 * Opens the sign-in page of the sister game, which leads back here. Returns false if there is none. The phone app also
 * opens it in the phone's own browser, where the player may already be signed in.
 */
export function goToSister(hash: string, go = page.go): boolean {
  const login = safeUrl(CONFIG.mhLoginUrl);
  if (!login) return false;
  const address = `${login}?from=${escapeUrl(`${getUrlPrefix(true)}${hash}`)}`;
  if (GC.native.ready) openOutside(address, '_system');
  go(address);
  return true;
}
