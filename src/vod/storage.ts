import { GC } from '../core/gc.ts';

/** Keeps values under keys, as JSON or as they are. A value that cannot be kept or read is simply not there. */
export interface Storage {
  getItem(key: string): unknown;
  /** The value as it lies there, to see whether it has changed. */
  getText(key: string): string | null;
  /** Tells whether the value will outlast the page. */
  setItem(key: string, value: unknown): boolean;
  removeItem(key: string): void;
}

/** Stands in where the browser has no local storage: everything lasts as long as the page. */
export class MemoryStorage implements Storage {
  private readonly items = new Map<string, string>();

  getItem(key: string): unknown {
    return parse(this.getText(key));
  }

  getText(key: string): string | null {
    return this.items.get(key) ?? null;
  }

  setItem(key: string, value: unknown): boolean {
    this.items.set(key, JSON.stringify(value));
    return false;
  }

  removeItem(key: string): void {
    this.items.delete(key);
  }
}

/** The browser's local storage. A full or forbidden one loses nothing but what should outlast the page. */
export class JsonStorage implements Storage {
  getItem(key: string): unknown {
    return parse(this.getText(key));
  }

  getText(key: string): string | null {
    try {
      return window.localStorage.getItem(key);
    } catch {
      return null;
    }
  }

  setItem(key: string, value: unknown): boolean {
    try {
      window.localStorage.setItem(key, JSON.stringify(value));
      return true;
    } catch {
      // The copy in memory goes on.
      return false;
    }
  }

  removeItem(key: string): void {
    try {
      window.localStorage.removeItem(key);
    } catch {
      // Then there was nothing.
    }
  }
}

export function parse(text: string | null): unknown {
  try {
    return JSON.parse(text ?? 'null');
  } catch {
    return null;
  }
}

/** The one storage of all caches. */
export const localStorage: Storage = GC.supportLS ? new JsonStorage() : new MemoryStorage();

/** What begins so is remembered also by a device that forgets its player: they would pay twice without it. */
export const ORDERS = 'orders/';

/** Forgets everything else that this device remembers between visits. */
export function clearLocalStorage(): void {
  try {
    const { localStorage } = window;
    for (const key of Object.keys(localStorage)) if (!key.startsWith(ORDERS)) localStorage.removeItem(key);
  } catch {
    // Nothing was remembered.
  }
}
