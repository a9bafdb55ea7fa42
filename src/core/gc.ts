import type { NativeShell, NativeValues } from '../platform/outside/native.ts';

type OnToken = (token: string, app: string | undefined) => void;

/** The framework's global object, `window.GC`, which the phone app and the pages use. Modules import what they need. */
export interface Root extends NativeValues {
  native: NativeShell;
  /** Without an argument, reports that the phone app is ready. With a callback, waits for that. */
  registerReady(onReady?: () => void): void;
  /** With a string, reports the device's push token. With a callback, waits for the token. */
  registerDevice(token: string | undefined | OnToken, app?: string): void;

  android: 0 | 1;
  apple: 0 | 1;
  chrome: 0 | 1;
  berry: 0 | 1;
  supportTouch: boolean;
  supportLS: boolean;
  webkit: boolean;
  mozilla: boolean;
  ie: boolean;

  /** The theme of sign-in pages and emails. */
  theme?: string;
}

const agent = globalThis.navigator?.userAgent ?? '';
const named = (part: string): 0 | 1 => (agent.includes(part) ? 1 : 0);

/**
 * An earlier script of the page creates the object and queues the calls that come before this module has loaded.
 */
const page = globalThis as typeof globalThis & { GC?: Partial<Root> & { early?: (() => void)[] } };

export const GC: Root = Object.assign(page.GC ?? {}, {
  native: page.GC?.native ?? { ready: 0 as const },
  registerReady,
  registerDevice,
  android: named('Android'),
  apple: named('Mac OS'),
  chrome: named('Chrome'),
  berry: named('BlackBerry'),
  supportTouch: 'ontouchstart' in (globalThis.document?.documentElement ?? {}),
  supportLS: hasLocalStorage(),
  webkit: /AppleWebKit/.test(agent),
  mozilla: /Gecko\//.test(agent),
  ie: /MSIE|Trident/.test(agent),
});
/** Callbacks that wait for the phone app. */
const readyCallbacks: (() => void)[] = [];
const early = page.GC?.early ?? [];
page.GC = GC;
for (const call of early) call();

/** Runs the callback as soon as the phone app is ready. On the web, it never runs. */
export function whenAppReady(callback: () => void): void {
  if (GC.native.ready) callback();
  else readyCallbacks.push(callback);
}

function registerReady(onReady?: () => void): void {
  const { native } = GC;
  if (onReady && native.ready) return onReady();
  if (onReady) {
    native.onReady = onReady;
    return;
  }
  native.ready = 1;
  native.onReady?.();
  for (const callback of readyCallbacks.splice(0)) callback();
}

function registerDevice(token: string | undefined | OnToken, app?: string): void {
  const { native } = GC;
  if (typeof token === 'function') {
    native.onToken = token;
    if (native.token !== undefined) token(native.token, native.app);
    return;
  }
  native.token = token ?? '';
  native.app = app;
  native.onToken?.(native.token, app);
}

function hasLocalStorage(): boolean {
  try {
    return Boolean(globalThis.localStorage);
  } catch {
    return false;
  }
}
