import { GC } from '../../core/gc.ts';
import { openOutside, page, safeUrl } from '../../platform/address.ts';
import { isRecord } from '../../vod/merge.ts';
import { localStorage } from '../../vod/storage.ts';
import { CONFIG } from '../config.ts';
import { getUrlPrefix } from '../host.ts';

/** The player's account in the makers' other game, once they have signed in there. */
export function sisterUser(): string | undefined {
  const kept = localStorage.getItem('mhuser');
  return isRecord(kept) && typeof kept.userId === 'string' ? kept.userId : undefined;
}

/**
 * Has the player sign in to the other game, and come back. Tells whether there is a way. In the phone app, the phone's own
 * browser may know them there already.
 */
export function goToSister(hash: string): boolean {
  const login = safeUrl(CONFIG.mhLoginUrl);
  if (!login) return false;
  const address = `${login}?from=${encodeURIComponent(`${getUrlPrefix(true)}${hash}`)}`;
  if (GC.native.ready) openOutside(address, '_system');
  page.go(address);
  return true;
}
