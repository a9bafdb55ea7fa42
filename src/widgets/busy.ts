import { make, remove } from '../platform/dom.ts';
import type { Wrap } from '../platform/latest.ts';
import { Widget } from '../platform/widget.ts';
import { Wait } from './wait.ts';

const operations = new Map<unknown, Widget>();

/** Whether a widget waits for an answer: then it begins nothing else. */
export const isBusy = (widget: Widget): boolean => [...operations.values()].includes(widget);

/**
 * Shows the busy sign for one operation of a widget, and gives what its callbacks are wrapped in:
 *
 *     const answered = busy(this, string('waitSave'));
 *     fyn.api.save(name, answered(() => this.close()), answered((error) => this.tell(error)));
 *
 * The sign ends with the answer, with the widget, and on a page that the browser brings back; where several operations
 * are under way, with the last. An answer that comes after the widget has ended is not heard.
 */
export function busy(widget: Widget, text = ''): Wrap {
  const answered = busyInAnyCase(widget, text);
  return (callback) => answered(widget.whileHere(callback));
}

/** The same for an answer that counts also after the widget has ended, such as that to a purchase. */
export function busyInAnyCase(widget: Widget, text = ''): Wrap {
  const end = showBusy(widget, text);
  return (callback) =>
    (...args) => {
      end();
      callback(...args);
    };
}

/**
 * The same for what goes on once its dialog has closed, so that no widget waits for it. What an impatient tap could begin
 * once more has a name, by which `isUnderWay` knows it.
 */
export function busyMeanwhile(name?: string): Wrap {
  const place = make('span');
  showBusy(Widget.on(place), '', name);
  return (callback) =>
    (...args) => {
      remove(place);
      callback(...args);
    };
}

export const isUnderWay = (name: string): boolean => operations.has(name);

/** The sign alone. Gives the operation that ends it. */
export function showBusy(widget: Widget, text = '', operation: unknown = {}): () => void {
  // The same listener is added once, however many operations begin.
  document.addEventListener('gc.drag.click', onTap, true);
  operations.set(operation, widget);
  Wait.start(text);
  return widget.own(() => {
    if (operations.delete(operation) && !operations.size) Wait.stop();
  });
}

/** While a widget waits, its controls do nothing, so that impatient taps ask for nothing twice. A cross still closes it. */
function onTap(event: Event): void {
  const { target } = event;
  if (!(target instanceof Element) || target.closest('.close, .exit')) return;
  if ([...operations.values()].some(({ element }) => element.contains(target))) event.stopPropagation();
}

/** For answers that will never arrive, such as those to a player who has been signed out. */
export function endBusy(): void {
  if (!operations.size) return;
  operations.clear();
  Wait.stop();
}

/** A page that comes back from the browser's memory has lost its requests. */
export function endBusyOnReturn(): void {
  addEventListener('pageshow', ({ persisted }) => persisted && endBusy());
}
