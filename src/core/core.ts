import { safely } from '../platform/errors.ts';
import { each_a, once } from './flow.ts';
import { GC } from './gc.ts';
import { Utils } from './language.ts';

type Name = string | string[];
type Done = () => void;
type Include = [...Name[]] | [...Name[], Done] | [...Name[], Done, Done];

interface Waiter {
  done: Done;
  failed?: Done;
}

const NO_INTERNET: Record<string, string> = {
  es: 'Lo sentimos, esta aplicacion necesita de una conexion de internet. Esperando...',
  de: 'Sorry, die Applikation braucht eine Internet-Verbindung. Warte...',
};

/** Loads each script and style sheet only once. A bundle can report when its execution starts and ends. */
export const Core = {
  /** Prefix of all relative names. The phone app sets it; on the web it is empty. */
  _prefix: '',
  _included: new Set<string>(),
  _pending: new Map<string, Waiter[]>(),
  _executing: new Set<string>(),
  /** Scripts that failed to load. The next `include` retries them. */
  _failed: new Set<string>(),

  init(prefix = ''): void {
    Core._prefix = prefix && !prefix.endsWith('/') ? `${prefix}/` : prefix;
  },

  /**
   * Loads the scripts that are not loaded yet, then calls back. The optional second callback runs if a script fails to
   * load. The next `include` retries it.
   */
  include(...args: Include): void {
    const all: (Name | Done)[] = args;
    const names = all.filter(isName).flat();
    const [success, fail] = all.filter(isDone);
    const failed = fail && once(fail);
    each_a(
      names,
      (name, done) => Core._include(name, { done, failed }),
      () => success?.(),
    );
  },

  _include(name: string, waiter: Waiter): void {
    if (Core._included.has(name)) return waiter.done();
    const isLoading = Core._pending.has(name) && !Core._failed.delete(name);
    wait(name, waiter);
    if (isLoading || Core._executing.has(name)) return;
    const script = document.createElement('script');
    script.src = Core._normalize(name);
    script.onload = () => {
      if (!Core._executing.has(name)) Core.executed(name);
    };
    script.onerror = () => {
      console.error(`Failed to load: ${name}`);
      const waiters = Core._pending.get(name) ?? [];
      // Callers without a failure callback keep waiting, since a later `include` may succeed.
      const remaining = waiters.filter((one) => !one.failed);
      Core._pending.set(name, remaining);
      Core._failed.add(name);
      callEach(waiters.map((one) => one.failed));
    };
    document.head.append(script);
  },

  /** Waits for scripts that are loaded or announced elsewhere. */
  ready(...args: [...string[], Done]): void {
    const all: (string | Done)[] = args;
    const names = all.filter((arg) => typeof arg === 'string');
    const [callback] = all.filter(isDone);
    each_a(
      names,
      (name, done) => (Core._included.has(name) ? done() : wait(name, { done })),
      () => callback?.(),
    );
  },

  executing(name: string): void {
    Core._executing.add(name);
  },

  executed(name: string): void {
    Core._included.add(name);
    Core._executing.delete(name);
    const waiters = Core._pending.get(name) ?? [];
    Core._pending.delete(name);
    callEach(waiters.map((one) => one.done));
  },

  style(name: string): void {
    if (Core._included.has(name)) return;
    Core._included.add(name);
    whenReady(() => {
      const link = document.createElement('link');
      link.rel = 'stylesheet';
      link.href = Core._normalize(name);
      document.body.append(link);
    });
  },

  /** Returns a value against caching: the build number or, if the build has none, the current time. */
  revision(): string {
    const revision: string = import.meta.env.VITE_REVISION ?? '';
    return /^\d/.test(revision) ? revision : String(Date.now());
  },

  /** Whether the pages run inside a portal. */
  sdk(): boolean {
    return 'SDK' in window || (window.parent !== window && hasPortal(window.parent));
  },

  /** Shows a notice that there is no connection. The caller removes it. */
  noInternet(): HTMLElement {
    const notice = document.createElement('div');
    notice.id = 'nointernet';
    const line = document.createElement('p');
    line.textContent =
      NO_INTERNET[Utils.languageId()] ??
      'Sorry, this application requires an internet connection. Waiting...';
    notice.append(line);
    document.body.append(notice);
    return notice;
  },

  _normalize(name: string): string {
    return Core._prefix && !name.startsWith('http') ? Core._prefix + name.replace(/^\//, '') : name;
  },
};

// Pages and the phone app use the loader as `GC.Core`.
Object.assign(GC, { Core });

const isDone = (arg: Name | Done): arg is Done => typeof arg === 'function';
const isName = (arg: Name | Done): arg is Name => !isDone(arg);

function wait(name: string, waiter: Waiter): void {
  Core._pending.set(name, [...(Core._pending.get(name) ?? []), waiter]);
}

function callEach(callbacks: (Done | undefined)[]): void {
  // If one callback throws, the others still run.
  for (const callback of callbacks) safely(() => callback?.());
}

function whenReady(callback: Done): void {
  if (document.body) callback();
  else document.addEventListener('DOMContentLoaded', callback, { once: true });
}

function hasPortal(parent: Window): boolean {
  try {
    return 'ZP' in parent;
  } catch {
    return false;
  }
}
