import { theCrons } from '../../core/cron.ts';
import { theUser } from '../../vod/users.ts';
import { resync } from './resync.ts';

/** In milliseconds: a row of quick deeds is taken up at once. */
const PAUSE = 500;

let tabs: BroadcastChannel | undefined;
let behind = false;

/** Tells the player's other tabs of this browser that their things have changed. */
export const tellOtherTabs = (): void => tabs?.postMessage(theUser.userId);

/** From now on, this tab shows what the player does in others: at once, or when they come back to it. */
export function followOtherTabs(): void {
  tabs = new BroadcastChannel('fyn');
  tabs.onmessage = ({ data }) => {
    if (data !== theUser.userId) return;
    behind = true;
    theCrons.once('otherTabs', catchUp, PAUSE);
  };
  document.addEventListener('visibilitychange', catchUp);
}

function catchUp(): void {
  if (!behind || document.hidden) return;
  behind = false;
  resync();
}
