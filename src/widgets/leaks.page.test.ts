/*
 * Looks for leaks by creating and removing the toolkit's widgets over and over. One round before
 * the measurement sets the baseline, then a hundred more must leave the counts of widgets, jobs,
 * resizable elements and page elements as they were. Listeners and timers cannot be read from the
 * browser, so spies on `document` and `window` keep their own count from the baseline on. A pause
 * before each reading lets delayed work finish, which would otherwise look like a leak.
 */
import { expect, test, vi } from 'vitest';
import { theCrons } from '../core/cron.ts';
import { make, remove } from '../platform/dom.ts';
import { liveWidgets } from '../platform/widget.ts';
import { Alert } from './alert.ts';
import { gc_border } from './border.ts';
import { gc_button } from './button.ts';
import { gc_center } from './center.ts';
import { gc_checkbutton } from './checkbutton.ts';
import { gc_confirm } from './confirm.ts';
import { gc_draggable, gc_undraggable } from './draggable.ts';
import { gc_flexBox, gc_flexBoxH, gc_inlineFlexBoxH } from './flex.ts';
import { gc_ibutton } from './ibutton.ts';
import { gc_fullscreen } from './layer.ts';
import { gc_popup } from './popup.ts';
import { gc_progress } from './progress.ts';
import { gc_pulldown } from './pulldown.ts';
import { gc_scroll } from './scroll.ts';
import { gc_scrollex } from './scrollex.ts';
import { pause, stage } from './testing.ts';
import { gc_text } from './text.ts';
import { gc_toast } from './toast.ts';
import { gc_unload } from './unload.ts';
import { gc_wait, Wait } from './wait.ts';
import { Window } from './window.ts';

/** Creates each widget of the toolkit on its own element. */
const makers: ((element: HTMLElement) => unknown)[] = [
  (on) => gc_border.on(on),
  (on) => gc_button.on(on, { text: 'Go' }),
  (on) => gc_center.on(on),
  (on) => gc_checkbutton.on(on),
  (on) => gc_draggable.on(on),
  (on) => gc_undraggable.on(on),
  (on) => gc_flexBox.on(on),
  (on) => gc_flexBoxH.on(on),
  (on) => gc_inlineFlexBoxH.on(on),
  (on) => gc_ibutton.on(on, { text: 'Go' }),
  (on) => gc_progress.on(on, { percent: 50 }),
  (on) => gc_pulldown.on(on),
  (on) => gc_scroll.on(on, { scrollbar: 1, pulldown: 1 }),
  (on) => gc_scrollex.on(on, { getter: (_index, _count, callback) => callback([]) }).next(),
  (on) => gc_text.on(on, { target: 'next' }),
  (on) => gc_toast.on(on).show('Hello'),
  (on) => gc_unload.on(on),
  (on) => gc_fullscreen.on(on),
  (on) => gc_wait.on(on, { text: 'Wait' }),
  (on) => gc_popup.on(on, { ok: 'Ok', shade: 1 }),
  (on) => gc_confirm.on(on),
];

test('creating and removing each widget a hundred times leaves nothing behind', async () => {
  // Whatever is created once and then kept for good comes into being here, and so belongs to the
  // baseline.
  makeAndRemoveAll();
  await pause(50);
  const before = state();
  // Both counters have to be in place before the loop, since they see only calls made after their
  // spies are set.
  const listeners = countListeners();
  const timers = countTimers();
  // A leak of a single object per round shows up as a difference of 100.
  for (let i = 0; i < 100; i++) makeAndRemoveAll();
  await pause(50);
  expect(state()).toEqual(before);
  expect(listeners()).toBe(0);
  expect(timers()).toBe(0);
});

function makeAndRemoveAll(): void {
  const room = stage();
  for (const create of makers) {
    const element = make('div');
    room.append(element);
    create(element);
    // Some widgets move into their own layer.
    remove(element.closest('.gc_fullscreen') ?? element);
  }
  // These boxes make their own elements and are closed through `stop`, so they do not fit into
  // `makers`.
  Alert.start('Title', 'Text');
  Alert.stop();
  Wait.start('Text');
  Wait.stop();
}

/**
 * Plain numbers in one object, so that a failed comparison names the kind of thing that was left
 * over.
 */
const state = (): object => ({
  widgets: liveWidgets(),
  jobs: theCrons.mJobs.size,
  resizable: Window._widgets.size,
  elements: document.querySelectorAll('*').length,
});

/** Counts the listeners that are added to document and window from now on. */
function countListeners(): () => number {
  // Additions minus removals: two listeners added and one removed give 1. It counts calls, so a
  // listener that the browser drops by itself, as with `once`, stays in the number.
  let count = 0;
  for (const target of [document, window]) {
    // The originals must be taken before the spies replace them, or each wrapper would call itself
    // without end.
    const { addEventListener, removeEventListener } = target;
    vi.spyOn(target, 'addEventListener').mockImplementation((...args: unknown[]) => {
      count++;
      // Taken off its object, the method has lost its `this`, so the target is passed explicitly.
      Reflect.apply(addEventListener, target, args);
    });
    vi.spyOn(target, 'removeEventListener').mockImplementation((...args: unknown[]) => {
      count--;
      Reflect.apply(removeEventListener, target, args);
    });
  }
  return () => count;
}

/** Counts the timers that are started from now on and have neither run nor been cleared. */
function countTimers(): () => number {
  // Holds the ids of timers. Deleting an id that is not in it, such as that of a timer that has
  // already run, changes nothing.
  const pending = new Set<unknown>();
  const { setTimeout, setInterval, clearTimeout } = window;
  const once = (callback: () => void, delay?: number): number => {
    const run = (): void => {
      // `timer` is already assigned here, because `setTimeout` does not run its callback before it
      // returns. The id goes first, so a callback that throws still counts as run.
      pending.delete(timer);
      callback();
    };
    const timer = setTimeout(run, delay);
    pending.add(timer);
    return timer;
  };
  const repeated = (callback: () => void, delay?: number): number => {
    // An interval does not end by running, so only clearing it takes it out of `pending`.
    const timer = setInterval(callback, delay);
    pending.add(timer);
    return timer;
  };
  // The type definitions are those of timers in Node.js.
  vi.spyOn(window, 'setTimeout').mockImplementation(once as unknown as typeof globalThis.setTimeout);
  vi.spyOn(window, 'setInterval').mockImplementation(repeated as unknown as typeof globalThis.setInterval);
  // Browsers clear both kinds of timers with either function.
  for (const name of ['clearTimeout', 'clearInterval'] as const)
    vi.spyOn(window, name).mockImplementation((timer) => {
      pending.delete(timer);
      clearTimeout(timer);
    });
  // A function rather than a number, so that the test reads the size after its last round.
  return () => pending.size;
}
