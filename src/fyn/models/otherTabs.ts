import { theCrons } from '../../core/cron.ts';
import { raise } from '../../platform/events.ts';
import { onTabMessage, sendToTabs } from '../../vod/browserTabs.ts';
import { theGuilds } from './guilds.ts';
import { resync } from './resync.ts';

declare module '../../vod/browserTabs.ts' {
  interface TabNews {
    /** The player has changed data that the services store. */
    changed: Changed;
  }
}

/** What has changed: the player's possessions and farm, their team, or their auctions. */
type Changed = 'things' | 'team' | 'auctions';

const READ: Record<Changed, () => void> = {
  things: resync,
  team: () => theGuilds.findOwn(),
  auctions: () => raise(window, 'fyn.ownListings'),
};

/** Milliseconds. Changes in quick succession are handled together. */
const PAUSE = 500;

const behind = new Set<Changed>();

/** Notifies the player's other tabs in this browser that their possessions or farm have changed. */
export const notifyOtherTabs = (): void => sendToTabs('changed', 'things');

/** Updates this tab after changes in other tabs: at once, or when the player returns to it. */
export function listenToOtherTabs(): void {
  onTabMessage('changed', (what) => {
    behind.add(what);
    theCrons.stop('otherTabs');
    theCrons.once('otherTabs', catchUp, PAUSE);
  });
  document.addEventListener('visibilitychange', catchUp);
}

function catchUp(): void {
  if (document.hidden) return;
  const changed = [...behind];
  behind.clear();
  for (const what of changed) READ[what]();
}
