import { theCrons } from '../../../core/cron.ts';
import { readPrivateRecord, savePrivateRecord } from '../../../vod/deviceOwner.ts';
import { localStorage } from '../../../vod/storage.ts';
import { forThisPlayer } from '../../../vod/users.ts';
import { RESPONSE_TIMEOUT, UNLOAD_DELAY } from '../../api/pendingPurchases.ts';
import { resync } from '../../models/resync.ts';

/**
 * Tracks requests that change data and have no response yet. If the page is closed or reloaded before the response, the
 * next page fetches the player's data again.
 */

const KEY = 'pendingChange';
/**
 * Milliseconds after which the data is fetched. The server has usually finished by the first time, and always by the
 * second.
 */
const REFETCH_DELAYS = [5000, RESPONSE_TIMEOUT];

let pending = 0;

/**
 * Registers a request that changes data. Call the returned function when it ends. If the response was lost, the
 * player's data is fetched again later.
 */
export function trackChange(): (hasResponse: boolean) => void {
  pending++;
  return (hasResponse) => {
    setTimeout(() => pending--, hasResponse ? 0 : UNLOAD_DELAY);
    if (!hasResponse) scheduleRefetch();
  };
}

function scheduleRefetch(): void {
  const refetch = forThisPlayer(resync);
  for (const delay of REFETCH_DELAYS) theCrons.once(refetch, delay);
}

/**
 * Fetches the player's data again if a page was closed before a response arrived: this one before a reload, or another
 * tab.
 */
export function refetchAfterLostResponses(): void {
  addEventListener('pagehide', () => pending && savePrivateRecord(KEY, { gone: Date.now() }));
  addEventListener('storage', ({ key }) => key === KEY && refetchAfterUnload());
  refetchAfterUnload();
}

function refetchAfterUnload(): void {
  if (!readPrivateRecord(KEY)) return;
  const mark = localStorage.getText(KEY);
  scheduleRefetch();
  // Keeps the mark for a while: if this page is reloaded too, the next one must also fetch the data. Another page may
  // have set a new mark meanwhile.
  setTimeout(() => localStorage.getText(KEY) === mark && localStorage.removeItem(KEY), RESPONSE_TIMEOUT);
}
