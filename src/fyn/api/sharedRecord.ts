import { readCookie, writeCookie } from '../../platform/cookies.ts';
import type { Shape } from '../../vod/shapes.ts';
import { localStorage, ORDER_PREFIX, parse } from '../../vod/storage.ts';
import { theUser } from '../../vod/users.ts';

/** Data about a player's pending orders, shared by all tabs of this browser. */
export class SharedRecord<T extends object> {
  private readonly key: string;
  private readonly shape: Shape<T>;

  constructor(kind: string, shape: Shape<T>) {
    this.key = ORDER_PREFIX + kind + theUser.userId;
    this.shape = shape;
  }

  read(): T | undefined {
    return this.shape(parse(readCookie(this.key) ?? null) ?? localStorage.getItem(this.key));
  }

  /** Uses a cookie if the local storage is full. */
  write(open: T): void {
    const isKept = localStorage.setItem(this.key, open);
    writeCookie(this.key, JSON.stringify(open), isKept ? 0 : 1);
  }

  clear(): void {
    localStorage.removeItem(this.key);
    writeCookie(this.key, '', 0);
  }
}

/** Milliseconds. Time until other tabs can see what this one has stored. */
const STORAGE_SYNC_DELAY = 250;
/** Milliseconds. Timeout for the lock: a tab that the phone has suspended may never release it. */
const TAB_LOCK_TIMEOUT = 30_000;

/**
 * Runs `step` under a lock (mutex) that all tabs share. Without browser support, or after a timeout, it runs without
 * the lock.
 */
export function withTabLock<T>(step: () => T, name = 'orders'): Promise<Awaited<T>> {
  return new Promise((done, fail) => {
    const turn = async (): Promise<void> => {
      done(await step());
      await new Promise((over) => setTimeout(over, STORAGE_SYNC_DELAY));
    };
    const wait = async (): Promise<void> =>
      navigator.locks.request(name, { signal: AbortSignal.timeout(TAB_LOCK_TIMEOUT) }, turn);
    wait()
      .catch(async () => done(await step()))
      .catch(fail);
  });
}
