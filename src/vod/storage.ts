import { GC } from '../core/gc.ts';

/** Stores JSON values by key. A value that cannot be stored or read counts as missing. */
export interface Storage {
  getItem(key: string): unknown;
  /** Returns the stored text, to detect changes. */
  getText(key: string): string | null;
  /** Stores a value, and returns whether it will survive the page. */
  setItem(key: string, value: unknown): boolean;
  removeItem(key: string): void;
}

/** Replaces the local storage where the browser has none. The values are lost with the page. */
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

/** The browser's local storage. If it is full or blocked, the caches still work, but are lost with the page. */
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
      return false;
    }
  }

  removeItem(key: string): void {
    try {
      window.localStorage.removeItem(key);
    } catch {
      // A blocked storage has nothing to remove.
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

/** The storage that all caches share. */
export const localStorage: Storage = GC.supportLS ? new JsonStorage() : new MemoryStorage();

/** Prefix of the keys that `clearLocalStorage` keeps. Without these records, a player could pay twice. */
export const ORDER_PREFIX = 'orders/';

/** Deletes everything that this device has stored, except the records with this prefix. */
export function clearLocalStorage(): void {
  try {
    const { localStorage } = window;
    for (const key of Object.keys(localStorage))
      if (!key.startsWith(ORDER_PREFIX)) localStorage.removeItem(key);
  } catch {
    // A blocked storage is empty.
  }
}
