import { GC } from '../../core/gc.ts';
import { escapeUrl, openOutside, page, safeUrl } from '../../platform/address.ts';
import { ownRecord } from '../../vod/owner.ts';
import { text } from '../../vod/shapes.ts';
import { CONFIG } from '../config.ts';
import { getUrlPrefix } from '../host.ts';

/** The player's account in the makers' other game, once they have signed in there. */
export const sisterUser = (): string | undefined => text(ownRecord('mhuser')?.userId);

/**
 * Has the player sign in to the other game, and come back. Tells whether there is a way. In the phone app, the phone's own
 * browser may know them there already.
 */
export function goToSister(hash: string, go = page.go): boolean {
  const login = safeUrl(CONFIG.mhLoginUrl);
  if (!login) return false;
  const address = `${login}?from=${escapeUrl(`${getUrlPrefix(true)}${hash}`)}`;
  if (GC.native.ready) openOutside(address, '_system');
  go(address);
  return true;
}
