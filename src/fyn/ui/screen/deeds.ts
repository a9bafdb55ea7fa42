import { keepOwn, ownRecord } from '../../../vod/owner.ts';
import { localStorage } from '../../../vod/storage.ts';
import { forThisPlayer } from '../../../vod/users.ts';
import { tellOtherTabs } from '../../models/otherTabs.ts';
import { resync } from '../../models/resync.ts';

/** What the player has done and the service has not answered yet: a page that is loaded anew never hears the answer. */

const KEY = 'deed';
/** In milliseconds: a page that goes may hear its requests fail before it is gone. */
const GOING = 1000;
/** In milliseconds after the start: the first time the service has mostly acted, the second time surely. */
const LOOKS = [5000, 30_000];

let open = 0;

/** Something begins that acts on the service. Gives the operation that ends it, with an answer or without. */
export function deed(): (isAnswered: boolean) => void {
  open++;
  return (isAnswered) => void setTimeout(() => open--, isAnswered ? 0 : GOING);
}

/** Reads once more what the player owns where the page before this one has gone too early, and tells the next one. */
export function followDeeds(): void {
  addEventListener('pagehide', () => open && keepOwn(KEY, {}));
  if (!ownRecord(KEY)) return;
  const look = forThisPlayer(() => {
    resync();
    tellOtherTabs();
  });
  for (const delay of LOOKS) setTimeout(look, delay);
  // Whoever loads the page once more before has not heard of it either.
  setTimeout(() => localStorage.removeItem(KEY), Math.max(...LOOKS));
}
