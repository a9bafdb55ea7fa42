import { GC } from '../core/gc.ts';
import { raise, raiseOwn } from '../platform/events.ts';

const POLL = 50;
const RETRIES = 10;
const LANDSCAPE_RATIO = 1.1;
/** What the keyboard of a phone leaves of the window, at most. Other things that make it lower take less. */
const ABOVE_KEYBOARD = 0.8;

type Callback<T> = (value: T) => void;

const watched = new WeakSet<object>();
/** The window's width when the main element was last fitted. */
let fittedWidth = 0;

const framed = (): boolean => window.parent !== window;

/** How large the game's window is, which way it is turned, and that the game fills it exactly. */
export const Fullscreen = {
  /** The place of the next layer: each one comes above all that were made before. */
  zIndex: 10_000,
  /** The short and the long side of the screen, once captured. */
  width: -1,
  height: -1,
  Orientations: { Portrait: 0, Landscape: 1 },
  current: 0,
  resizeHandler: undefined as (() => void) | undefined,

  /** The window's usable height. A frame is as high as what it holds, where its page lets it grow. */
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

  /** Calls back with a size once it stays the same, or after a number of tries. One watch runs for each object. */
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

  /** Lays the main element over the whole window, and keeps it there. With `scroll`, it may grow beyond. */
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

  /** Tells the registry of every change of the window. */
  register(): void {
    window.addEventListener('resize', () => {
      Fullscreen.current = Fullscreen.orientation();
      raise(window, 'resized');
    });
  },

  /** Fits the main element again as soon as the window has come to rest, and tells the registry. */
  resize(main: HTMLElement, scroll = false): void {
    Fullscreen.watchHeight(Fullscreen.theHeight, Fullscreen.innerHeight(), RETRIES, (height) => {
      fitMain(main, scroll, height);
      raiseOwn(window, 'resized');
    });
  },

  /** The keyboard of a phone takes a part of the window. The game stays as it is, and the keyboard covers it. */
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
  // Elsewhere the main element follows the window by itself.
  if (!Fullscreen.resizeHandler || !height) return;
  main.style[scroll ? 'minHeight' : 'height'] = `${height}px`;
  // For what else goes by the window's height, such as a width.
  main.style.setProperty('--window-height', `${height}px`);
}
