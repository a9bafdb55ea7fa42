import type { NativeShell, NativeValues } from '../platform/outside/native.ts';

type OnToken = (token: string, app: string | undefined) => void;

/** The framework's root, as the phone app and the pages find it on the window. Modules import what they need. */
export interface Root extends NativeValues {
  native: NativeShell;
  /** The app announces itself, or somebody waits for it. */
  registerReady(onReady?: () => void): void;
  /** The app hands over the device's push token, or somebody waits for it. */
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

  /** The look that sign-in pages and mails take on. */
  theme?: string;
}

const agent = globalThis.navigator?.userAgent ?? '';
const named = (part: string): 0 | 1 => (agent.includes(part) ? 1 : 0);

/** A script in the page's head makes the root early and keeps the calls that come before this module. */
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
/** They wait for the phone app. */
const greeters: (() => void)[] = [];
const early = page.GC?.early ?? [];
page.GC = GC;
for (const call of early) call();

/** Runs an operation as soon as the phone app is there. It may announce itself at any moment, or never. */
export function onceInApp(greet: () => void): void {
  if (GC.native.ready) greet();
  else greeters.push(greet);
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
  for (const greet of greeters.splice(0)) greet();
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
