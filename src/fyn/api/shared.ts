import { readCookie, writeCookie } from '../../platform/cookies.ts';
import type { Shape } from '../../vod/shapes.ts';
import { localStorage, ORDERS, parse } from '../../vod/storage.ts';
import { theUser } from '../../vod/users.ts';

/** What all pages of this browser know together of what a player has begun. */
export class Shared<T extends object> {
  private readonly key: string;
  private readonly shape: Shape<T>;

  constructor(kind: string, shape: Shape<T>) {
    this.key = ORDERS + kind + theUser.userId;
    this.shape = shape;
  }

  read(): T | undefined {
    return this.shape(parse(readCookie(this.key) ?? null) ?? localStorage.getItem(this.key));
  }

  /** A cookie has room for it where the local storage is full. */
  write(open: T): void {
    const isKept = localStorage.setItem(this.key, open);
    writeCookie(this.key, JSON.stringify(open), isKept ? 0 : 1);
  }

  clear(): void {
    localStorage.removeItem(this.key);
    writeCookie(this.key, '', 0);
  }
}

/** In milliseconds: so long it may take until other tabs see what this one has stored. */
const SEEN = 250;
/** In milliseconds: a tab that the phone has put to sleep may keep its turn for good. */
const ASLEEP = 30_000;

/** A lock (mutex): does something while no other tab does anything of the same name, where the browser can see to that. */
export function alone<T>(step: () => T, name = 'orders'): Promise<Awaited<T>> {
  return new Promise((done, fail) => {
    const turn = async (): Promise<void> => {
      done(await step());
      await new Promise((over) => setTimeout(over, SEEN));
    };
    const wait = async (): Promise<void> =>
      navigator.locks.request(name, { signal: AbortSignal.timeout(ASLEEP) }, turn);
    wait()
      .catch(async () => done(await step()))
      .catch(fail);
  });
}
