import { make, remove } from '../../../platform/dom.ts';
import type { Droppable, DroppingWrap } from '../../../platform/latest.ts';
import { Widget } from '../../../platform/widget.ts';
import { showBusy } from '../../../widgets/busy.ts';
import { getIdleTime } from '../../../widgets/idle.ts';
import { hasDialog, topLayer } from '../../../widgets/layerStack.ts';
import { shield } from '../../../widgets/shield.ts';

/**
 * How to wait for a response:
 *
 * - `sendChange` for a request that changes data;
 * - `busy` if the widget can do nothing else meanwhile, and `busyEvenIfClosed` if the response matters even after the
 *   widget is closed;
 * - `busyInBackground` if the dialog is already closed;
 * - `opening` if a tap opens something after the response;
 * - `whileThere` if something opens without a tap, and `whenPlayerPauses` if it is a dialog;
 * - `latest` if a new request replaces the previous one, as in a search.
 */

/** Number of taps whose dialog or screen is still loading. */
let waiting = 0;

/** The busy sign. It ends with the response, or as soon as anything new appears on the page. */
class Sign extends Widget {
  private readonly observer = new MutationObserver((records) => {
    if (records.some(({ addedNodes }) => addedNodes.length)) this.end();
  });

  protected override create(): void {
    super.create();
    showBusy(this);
    waiting++;
    this.addCleanup(() => void waiting--);
    this.observer.observe(document.body, { childList: true });
    this.addCleanup(() => this.observer.disconnect());
    addEventListener('hashchange', this.end);
    this.addCleanup(() => removeEventListener('hashchange', this.end));
  }

  readonly end = (): void => remove(this.element);
}

/** Whether a dialog is open or about to open. Then the game should not open another one by itself. */
export const isOccupied = (): boolean => hasDialog() || waiting > 0;

/** Milliseconds: longer than the pause between two taps in a row. */
const PAUSE = 1000;
/** Milliseconds that a player needs to notice a dialog that they did not expect. */
const REACTION_TIME = 800;

/**
 * Delays a dialog that opens by itself, such as news of a reward, until the player pauses and no other dialog is open.
 * Otherwise it would interrupt them as they tap plot after plot, and the next tap would close it unread. Players who
 * tap more slowly cannot close it by accident either: it ignores taps at first.
 */
export function whenPlayerPauses(callback: () => void, pause = PAUSE): void {
  const left = pause - (isOccupied() || isWriting() ? 0 : getIdleTime());
  if (left > 0) return void setTimeout(whenPlayerPauses, left, callback, pause);
  callback();
  setTimeout(() => isOccupied() && shield(REACTION_TIME));
}

/** Whether the focused field contains text. A dialog would interrupt the player, and could take what they type next. */
export const isWriting = (): boolean =>
  Boolean(document.querySelector(':is(input, textarea):focus:not([type="checkbox"], :placeholder-shown)'));

/** Where the player is: the address, the screen and the topmost dialog. */
const place = (): unknown[] => [location.hash, document.querySelector('.screen'), topLayer()];

/** Wraps a callback so that it does nothing if the player has moved to another screen or dialog since. */
export function whileThere<A extends unknown[]>(callback: (...args: A) => void): Droppable<A> {
  let start: unknown[] | undefined;
  // The same tap may close a dialog, so this waits until it is gone.
  queueMicrotask(() => {
    start = place();
  });
  return (...args) => {
    const here = place();
    if (!start || start.every((part, i) => part === here[i])) callback(...args);
  };
}

/**
 * For a dialog that a tap opens only after a response. Call it at once, and wrap both the success and the failure
 * callback:
 *
 *     const answered = opening();
 *     fyn.api.getPrizes(answered((prizes) => showModal(list(prizes))), answered(onError('Plot')));
 *
 * The busy sign shows until one of them is called. Neither runs if the player has moved elsewhere. Other taps still
 * work: the first response opens its dialog, and later ones are ignored.
 */
export function opening(): DroppingWrap {
  let sign: Sign | undefined;
  let isOver = false;
  const guard = whileThere((callback: () => void) => callback());
  queueMicrotask(() => {
    if (!isOver) sign = Sign.on(make('span'));
  });
  return (callback) =>
    (...args) => {
      isOver = true;
      sign?.end();
      guard(() => callback(...args));
    };
}
