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

/** Loads scripts and style sheets once by name, and lets a bundle announce its start and its end. */
export const Core = {
  /** Comes before every relative name; the phone app sets it, the web leaves it empty. */
  _prefix: '',
  _included: new Set<string>(),
  _pending: new Map<string, Waiter[]>(),
  _executing: new Set<string>(),
  /** Scripts that could not be had, until somebody asks for them again. */
  _failed: new Set<string>(),

  init(prefix = ''): void {
    Core._prefix = prefix && !prefix.endsWith('/') ? `${prefix}/` : prefix;
  },

  /**
   * Loads the scripts that are not in yet, then calls back. With a second callback, the caller learns of a script
   * that cannot be had. The next `include` tries it again.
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
    const underWay = Core._pending.has(name) && !Core._failed.delete(name);
    wait(name, waiter);
    if (underWay || Core._executing.has(name)) return;
    const script = document.createElement('script');
    script.src = Core._normalize(name);
    script.onload = () => {
      if (!Core._executing.has(name)) Core.executed(name);
    };
    script.onerror = () => {
      console.error(`Failed to load: ${name}`);
      const waiters = Core._pending.get(name) ?? [];
      // Who cannot be told goes on waiting: somebody else may try again.
      const patient = waiters.filter((one) => !one.failed);
      Core._pending.set(name, patient);
      Core._failed.add(name);
      callEach(waiters.map((one) => one.failed));
    };
    document.head.append(script);
  },

  /** Waits for names that somebody else loads or announces. */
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

  /** Defeats caches: the build's number, or a new value each time where the build has none. */
  revision(): string {
    const revision: string = import.meta.env.VITE_REVISION ?? '';
    return /^\d/.test(revision) ? revision : String(Date.now());
  },

  /** Whether a portal of the maker hosts the pages. */
  sdk(): boolean {
    return 'SDK' in window || (window.parent !== window && hasPortal(window.parent));
  },

  /** Says that there is no connection. Who asked for the notice removes it. */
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

// Pages and the phone app find the loader there.
Object.assign(GC, { Core });

const isDone = (arg: Name | Done): arg is Done => typeof arg === 'function';
const isName = (arg: Name | Done): arg is Name => !isDone(arg);

function wait(name: string, waiter: Waiter): void {
  Core._pending.set(name, [...(Core._pending.get(name) ?? []), waiter]);
}

function callEach(callbacks: (Done | undefined)[]): void {
  // Where one fails, the others have waited as long.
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
