import { GC } from '../core/gc.ts';

/** Keeps values under keys, as JSON or as they are. A value that cannot be kept or read is simply not there. */
export interface Storage {
  getItem(key: string): unknown;
  setItem(key: string, value: unknown): this;
}

/** Stands in where the browser has no local storage: everything lasts as long as the page. */
export class MemoryStorage implements Storage {
  private readonly items = new Map<string, unknown>();

  getItem(key: string): unknown {
    return this.items.get(key);
  }

  setItem(key: string, value: unknown): this {
    this.items.set(key, value);
    return this;
  }
}

/** The browser's local storage. A full or forbidden one loses nothing but what should outlast the page. */
export class JsonStorage implements Storage {
  getItem(key: string): unknown {
    try {
      return JSON.parse(window.localStorage.getItem(key) ?? 'null');
    } catch {
      return null;
    }
  }

  setItem(key: string, value: unknown): this {
    try {
      window.localStorage.setItem(key, JSON.stringify(value));
    } catch {
      // The copy in memory goes on.
    }
    return this;
  }
}

/** The one storage of all caches. */
export const localStorage: Storage = GC.supportLS ? new JsonStorage() : new MemoryStorage();

/** Forgets everything that this device remembers between visits. */
export function clearLocalStorage(): void {
  try {
    window.localStorage.clear();
  } catch {
    // Nothing was remembered.
  }
}
