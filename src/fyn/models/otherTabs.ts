import { theCrons } from '../../core/cron.ts';
import { raise } from '../../platform/events.ts';
import { hearTabs, tellTabs } from '../../vod/browserTabs.ts';
import { theGuilds } from './guilds.ts';
import { resync } from './resync.ts';

declare module '../../vod/browserTabs.ts' {
  interface TabNews {
    /** The player has changed something that lies with the services. */
    changed: Changed;
  }
}

/** What the player owns and sees, their team, or what they sell by auction. */
type Changed = 'things' | 'team' | 'auctions';

const READ: Record<Changed, () => void> = {
  things: resync,
  team: () => theGuilds.findOwn(),
  auctions: () => raise(window, 'fyn.ownListings'),
};

/** In milliseconds: a row of quick deeds is taken up at once. */
const PAUSE = 500;

const behind = new Set<Changed>();

/** Tells the player's other tabs of this browser that their things have changed. */
export const tellOtherTabs = (): void => tellTabs('changed', 'things');

/** From now on, this tab shows what the player does in others: at once, or when they come back to it. */
export function followOtherTabs(): void {
  hearTabs('changed', (what) => {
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
