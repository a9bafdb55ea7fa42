import { GC } from '../core/gc.ts';
import { raise, raiseOwn } from '../platform/events.ts';

const POLL = 50;
const RETRIES = 10;
const LANDSCAPE_RATIO = 1.1;
/** The share of the window that a phone's keyboard leaves at most. Anything else that reduces the height takes less. */
const ABOVE_KEYBOARD = 0.8;

type Callback<T> = (value: T) => void;

const watched = new WeakSet<object>();
/** The window's width when the size of the main element was last set. */
let fittedWidth = 0;

const framed = (): boolean => window.parent !== window;

/** The size and orientation of the game's window. Makes the game fill it exactly. */
export const Fullscreen = {
  /** The `z-index` of the next layer: each one appears above all earlier ones. */
  zIndex: 10_000,
  /** The short and the long side of the window, once measured. */
  width: -1,
  height: -1,
  Orientations: { Portrait: 0, Landscape: 1 },
  current: 0,
  resizeHandler: undefined as (() => void) | undefined,

  /** The usable height of the window. An iframe may be as high as its content, if the page around it allows that. */
  theHeight: {
    get offsetHeight(): number {
      return framed() ? Math.max(window.innerHeight, document.body.scrollHeight) : window.innerHeight;
    },
  },

  orientation(): number {
    const { Landscape, Portrait } = Fullscreen.Orientations;
    return window.innerWidth / window.innerHeight > LANDSCAPE_RATIO ? Landscape : Portrait;
  },

  portrait: (): boolean => Fullscreen.current === Fullscreen.Orientations.Portrait,

  innerHeight: (): number => Fullscreen.theHeight.offsetHeight,

  capture(height: number): void {
    Fullscreen.width = Math.min(window.innerWidth, height);
    Fullscreen.height = Math.max(window.innerWidth, height);
  },

  /**
   * Calls back with a size once it no longer changes, or after a number of tries. Only one watch runs for each object.
   */
  watch<T extends object>(
    object: T,
    read: (object: T) => number,
    last: number,
    retries: number,
    done: Callback<number>,
  ): void {
    if (watched.has(object)) return;
    watched.add(object);
    setTimeout(() => {
      watched.delete(object);
      const size = read(object);
      if ((size && size === last) || retries <= 0) done(size);
      else Fullscreen.watch(object, read, size, retries - 1, done);
    }, POLL);
  },

  watchHeight(object: { offsetHeight: number }, last: number, retries: number, done: Callback<number>): void {
    Fullscreen.watch(object, ({ offsetHeight }) => offsetHeight, last, retries, done);
  },

  watchWidth(object: { offsetWidth: number }, last: number, retries: number, done: Callback<number>): void {
    Fullscreen.watch(object, ({ offsetWidth }) => offsetWidth, last, retries, done);
  },

  /** Makes the main element fill the window, and keeps it that way. With `scroll`, it can be higher. */
  hideAddressBar(mainId: string, scroll: boolean, callback: Callback<string>): void {
    const main = document.getElementById(mainId);
    if (!main) return callback(mainId);
    const phone = GC.supportTouch && !framed();
    if (phone || !scroll)
      Object.assign(main.style, { position: 'absolute', inset: scroll ? '0 0 auto' : '0' });
    if (!scroll) document.body.style.overflow = 'hidden';
    const begin = (height: number): void => {
      Fullscreen.current = Fullscreen.orientation();
      if (phone) {
        Fullscreen.resizeHandler = Fullscreen.onResize(main, scroll);
        window.addEventListener('resize', Fullscreen.resizeHandler);
      } else Fullscreen.register();
      fitMain(main, scroll, height);
      callback(mainId);
    };
    const height = Fullscreen.innerHeight();
    // A page that opens in the background has no size yet.
    if (height) begin(height);
    else Fullscreen.watchHeight(Fullscreen.theHeight, 0, RETRIES, begin);
  },

  /** Notifies the registered widgets of every change of the window. */
  register(): void {
    window.addEventListener('resize', () => {
      Fullscreen.current = Fullscreen.orientation();
      raise(window, 'resized');
    });
  },

  /** Adjusts the main element once the window has stopped changing, and notifies the registered widgets. */
  resize(main: HTMLElement, scroll = false): void {
    Fullscreen.watchHeight(Fullscreen.theHeight, Fullscreen.innerHeight(), RETRIES, (height) => {
      fitMain(main, scroll, height);
      raiseOwn(window, 'resized');
    });
  },

  /** When a phone's keyboard reduces the window, the game keeps its size and the keyboard covers a part of it. */
  onResize:
    (main: HTMLElement, scroll = false) =>
    (): void => {
      const covered = Fullscreen.innerHeight() < main.offsetHeight * ABOVE_KEYBOARD;
      if (covered && window.innerWidth === fittedWidth && typing()) return;
      Fullscreen.current = Fullscreen.orientation();
      Fullscreen.resize(main, scroll);
    },
};

const typing = (): boolean => document.activeElement?.matches('input, textarea, [contenteditable]') ?? false;

function fitMain(main: HTMLElement, scroll: boolean, height: number): void {
  Fullscreen.capture(height);
  fittedWidth = window.innerWidth;
  // Otherwise, the main element follows the window by itself.
  if (!Fullscreen.resizeHandler || !height) return;
  main.style[scroll ? 'minHeight' : 'height'] = `${height}px`;
  // For other styles that depend on the window's height, such as widths.
  main.style.setProperty('--window-height', `${height}px`);
}
