import { theCrons } from '../../../core/cron.ts';
import { type Content, make, remove, setContent } from '../../../platform/dom.ts';
import { showTutorial } from '../../doors.ts';

const DURATION = 5000;
const FADE = 200;
/** What has been said so shortly before a new screen comes is said on the way there. */
const ON_THE_WAY = 1000;

let toast: HTMLElement | undefined;
let shownAt = 0;

/** Shows a short message that fades away by itself. A new one takes the place of the one that is up. */
export function smokey(body: Content, duration = DURATION): void {
  toast ??= make('div');
  toast.id = 'smokey';
  toast.role = 'status';
  toast.classList.remove('leaving');
  // What is read out must change inside an element that is there.
  document.body.append(toast);
  setContent(toast, body);
  shownAt = performance.now();
  addEventListener('hashchange', onScreen);
  addEventListener('pointerdown', onPress, true);
  theCrons.stop('smokey');
  theCrons.once('smokey', hush, duration || DURATION);
}

/** A toast of one line; of no text, none. */
export function smokeySimple(text: Exclude<Content, Node>, duration?: number): void {
  if (String(text)) smokey(make('div', 'msg', text), duration);
}

/** Where the player goes by themselves, they have read it. */
function onPress(): void {
  shownAt = 0;
}

/** Its place depends on the screen: on a new one, it would jump while it fades. */
function onScreen(): void {
  if (performance.now() - shownAt >= ON_THE_WAY) end();
}

/** What has been said no longer holds. */
export function hush(): void {
  if (!toast) return;
  toast.classList.add('leaving');
  theCrons.stop('smokey');
  theCrons.once('smokey', end, FADE);
}

function end(): void {
  removeEventListener('hashchange', onScreen);
  removeEventListener('pointerdown', onPress, true);
  theCrons.stop('smokey');
  if (toast) remove(toast);
  toast = undefined;
  showTutorial();
}
