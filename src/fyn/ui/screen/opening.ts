import { make, remove } from '../../../platform/dom.ts';
import type { Wrap } from '../../../platform/latest.ts';
import { Widget } from '../../../platform/widget.ts';
import { showBusy } from '../../../widgets/busy.ts';
import { Drag } from '../../../widgets/drag.ts';
import { hasDialog, topLayer } from '../../../widgets/onTop.ts';

/**
 * How to wait for an answer:
 *
 * - `act` where the player changes something at the service;
 * - `busy` where a widget can do nothing else meanwhile, and `busyInAnyCase` where the answer counts without it, too;
 * - `busyMeanwhile` where the dialog has closed already;
 * - `opening` where a tap opens something only then, and `whileThere` where nobody has tapped for it;
 * - `latest` where one question replaces another, such as those of a search.
 */

/** So many taps wait for what they open. */
let waiting = 0;

/** The busy sign goes with the answer, and as soon as the player sees anything new. */
class Sign extends Widget {
  private readonly observer = new MutationObserver((records) => {
    if (records.some(({ addedNodes }) => addedNodes.length)) this.end();
  });

  protected override create(): void {
    super.create();
    showBusy(this);
    waiting++;
    this.own(() => void waiting--);
    this.observer.observe(document.body, { childList: true });
    this.own(() => this.observer.disconnect());
    addEventListener('hashchange', this.end);
    this.own(() => removeEventListener('hashchange', this.end));
  }

  readonly end = (): void => remove(this.element);
}

/** Whether the player has something before them, or has asked for it: what the game says by itself would take its place. */
export const isOccupied = (): boolean => hasDialog() || waiting > 0;

/** In milliseconds: longer than from one tap of a row to the next. */
const REST = 1000;

/**
 * For a dialog that nobody has asked for, such as news of a reward: whoever goes on from plot to plot is not held up. It would
 * take the next tap, which sends it away unread.
 */
export function atRest(callback: () => void): void {
  const left = (Drag.pressed?.at ?? 0) + REST - Date.now();
  if (left > 0) setTimeout(atRest, left, callback);
  else callback();
}

/** Where the player is: in which part of the game, on which screen, and at what lies over it. */
const place = (): unknown[] => [location.hash, document.querySelector('.screen'), topLayer()];

/** The same callback, silent once the player has gone elsewhere, or has something else before them. */
export function whileThere<A extends unknown[]>(callback: (...args: A) => void): (...args: A) => void {
  let start: unknown[] | undefined;
  // A layer that the tap has closed is gone by then.
  queueMicrotask(() => {
    start = place();
  });
  return (...args) => {
    const here = place();
    if (!start || start.every((part, i) => part === here[i])) callback(...args);
  };
}

/**
 * For what a tap opens late, such as a dialog that needs an answer of the service first. Call it at once, and wrap the
 * callbacks of the question in what it gives, that of the failure, too:
 *
 *     const answered = opening();
 *     fyn.api.getPrizes(answered((prizes) => showModal(list(prizes))), answered(onError('Plot')));
 *
 * The busy sign shows until one of them is called. None is heard once the player has left. Other taps work meanwhile:
 * what comes first opens, and the rest is dropped.
 */
export function opening(): Wrap {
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
