import { make, remove } from '../platform/dom.ts';
import type { DroppingWrap, Wrap } from '../platform/latest.ts';
import { Widget } from '../platform/widget.ts';
import { Wait } from './wait.ts';

const operations = new Map<unknown, Widget>();

/** Whether a widget waits for a response. It must not start anything else then. */
export const isBusy = (widget: Widget): boolean => [...operations.values()].includes(widget);

/**
 * Shows the busy indicator for one operation of a widget. Returns a function that wraps the callbacks of the operation:
 *
 *     const answered = busy(this);
 *     fyn.api.getNotes(answered((notes) => this.show(notes)), answered((error) => this.showError(error)));
 *
 * The indicator disappears with the response, with the widget, or when the browser restores the page from its cache. If
 * several operations are pending, it stays until the last one has ended. Responses that arrive after the widget has
 * ended are ignored, so requests that change data need `sendChange` or `busyEvenIfClosed` instead.
 */
export function busy(widget: Widget, text = ''): DroppingWrap {
  const answered = busyEvenIfClosed(widget, text);
  return (callback) => answered(widget.whileAlive(callback));
}

/**
 * Like `busy`, but the callbacks also run after the widget has ended. For requests that change data: the player has to learn
 * that a change has failed.
 */
export function busyEvenIfClosed(widget: Widget, text = ''): Wrap {
  const end = showBusy(widget, text);
  return (callback) =>
    (...args) => {
      end();
      callback(...args);
    };
}

/**
 * Like `busy`, for operations that continue after their dialog has closed. If an impatient tap could start the
 * operation again, give it a name and check `isInProgress` first.
 */
export function busyInBackground(name?: string): Wrap {
  const place = make('span');
  showBusy(Widget.on(place), '', name);
  return (callback) =>
    (...args) => {
      remove(place);
      callback(...args);
    };
}

export const isInProgress = (name: string): boolean => operations.has(name);

/** Shows only the indicator. Returns a function that hides it. */
export function showBusy(widget: Widget, text = '', operation: unknown = {}): () => void {
  // Adding the same listener again has no effect.
  document.addEventListener('gc.drag.click', onTap, true);
  operations.set(operation, widget);
  Wait.start(text);
  return widget.addCleanup(() => {
    if (operations.delete(operation) && !operations.size) Wait.stop();
  });
}

/**
 * While a widget is busy, its controls do nothing, so that impatient taps send no second request. Its close button
 * still works.
 */
function onTap(event: Event): void {
  const { target } = event;
  if (!(target instanceof Element) || target.closest('.close, .exit')) return;
  if ([...operations.values()].some(({ element }) => element.contains(target))) event.stopPropagation();
}

/** Ends all operations whose responses will never arrive, for example those of a player who has signed out. */
export function endBusy(): void {
  if (!operations.size) return;
  operations.clear();
  Wait.stop();
}

/** A page that the browser restores from its cache has lost its requests. */
export function endBusyOnReturn(): void {
  addEventListener('pageshow', ({ persisted }) => persisted && endBusy());
}
