import { theCrons } from '../../../core/cron.ts';
import { keepOwn, ownRecord } from '../../../vod/owner.ts';
import { localStorage } from '../../../vod/storage.ts';
import { forThisPlayer } from '../../../vod/users.ts';
import { ANSWER, GOING } from '../../api/purchases.ts';
import { resync } from '../../models/resync.ts';

/** What the player has done and the service has not answered yet: a page that is loaded anew never hears the answer. */

const KEY = 'deed';
/** In milliseconds: the first time the service has mostly acted, the second time surely. */
const LOOKS = [5000, ANSWER];

let open = 0;

/** Something begins that acts on the service. Gives the operation that ends it, with an answer or without. */
export function deed(): (isAnswered: boolean) => void {
  open++;
  return (isAnswered) => {
    setTimeout(() => open--, isAnswered ? 0 : GOING);
    if (!isAnswered) lookLater();
  };
}

function lookLater(): void {
  const look = forThisPlayer(resync);
  for (const delay of LOOKS) theCrons.once(look, delay);
}

/** Reads once more what the player owns where a page has gone too early: this one before it was loaded anew, or another. */
export function followDeeds(): void {
  addEventListener('pagehide', () => open && keepOwn(KEY, { gone: Date.now() }));
  addEventListener('storage', ({ key }) => key === KEY && lookAgain());
  lookAgain();
}

function lookAgain(): void {
  if (!ownRecord(KEY)) return;
  const mark = localStorage.getText(KEY);
  lookLater();
  // Whoever loads the page once more before has not heard of it either. Yet another page may have gone meanwhile.
  setTimeout(() => localStorage.getText(KEY) === mark && localStorage.removeItem(KEY), ANSWER);
}
