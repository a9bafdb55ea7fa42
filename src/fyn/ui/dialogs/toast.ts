import { theCrons } from '../../../core/cron.ts';
import { type Content, make, remove, setContent } from '../../../platform/dom.ts';
import { showTutorial } from '../../doors.ts';

const DURATION = 5000;
const FADE = 200;
/** Milliseconds. A toast that is newer than this stays when the screen changes. */
const ON_THE_WAY = 1000;

let toast: HTMLElement | undefined;
let shownAt = 0;

/** Shows a short message that fades out by itself. A new message replaces the current one. */
export function smokey(body: Content, duration = DURATION): void {
  toast ??= make('div');
  toast.id = 'smokey';
  toast.role = 'status';
  toast.classList.remove('leaving');
  // Screen readers only announce changes inside an element that is already on the page.
  document.body.append(toast);
  setContent(toast, body);
  shownAt = performance.now();
  addEventListener('hashchange', onScreen);
  addEventListener('pointerdown', onPress, true);
  document.addEventListener('visibilitychange', onReturn);
  theCrons.stop('smokey');
  theCrons.once('smokey', hideToast, duration || DURATION);
}

/** Shows a toast with one line of text. Without text, there is no toast. */
export function smokeySimple(text: Exclude<Content, Node>, duration?: number): void {
  if (String(text)) smokey(make('div', 'msg', text), duration);
}

/** In a hidden tab, the player has not seen the toast, so it stays for a while after their return. */
function onReturn(): void {
  if (document.hidden) return;
  theCrons.stop('smokey');
  theCrons.once('smokey', hideToast, DURATION);
}

/** If the player taps before the screen changes, they have seen the toast, so it does not stay. */
function onPress(): void {
  shownAt = 0;
}

/** Removes an older toast at once: its position depends on the screen, so it would jump while it fades. */
function onScreen(): void {
  if (performance.now() - shownAt >= ON_THE_WAY) end();
}

export function hideToast(): void {
  if (!toast || document.hidden) return;
  toast.classList.add('leaving');
  theCrons.stop('smokey');
  theCrons.once('smokey', end, FADE);
}

function end(): void {
  removeEventListener('hashchange', onScreen);
  removeEventListener('pointerdown', onPress, true);
  document.removeEventListener('visibilitychange', onReturn);
  theCrons.stop('smokey');
  if (toast) remove(toast);
  toast = undefined;
  // Many toasts report an action that completes a step of the tutorial, so the next step may be due.
  showTutorial();
}
