import { now } from '../../core/clock.ts';
import { DAY, MINUTE } from '../../core/dates.ts';
import { readCookie, writeCookie } from '../../platform/cookies.ts';
import { number, tableOf } from '../../vod/shapes.ts';
import { localStorage, ORDERS, parse } from '../../vod/storage.ts';
import { theUser } from '../../vod/users.ts';
import type { Milliseconds } from './records.ts';

const times = tableOf(number);

/** What the player has ordered and has no answer to yet, as all pages of this browser know it. */
export class Orders {
  private readonly key = ORDERS + theUser.userId;

  has(what: string): boolean {
    return this.isUnderWay(what, DAY);
  }

  /** Nobody waits for an answer that has not come after a minute. */
  isUnderWay(what: string, span = MINUTE): boolean {
    return isWithin(span, this.read()[what]);
  }

  /** Gives what takes it off again, whoever plays by then. */
  add(what: string): () => void {
    const since = now();
    const others = Object.entries(this.read()).filter(([, time]) => isWithin(DAY, time));
    this.write({ ...Object.fromEntries(others), [what]: since });
    return () => {
      if (this.read()[what] === since) this.drop(what);
    };
  }

  drop(what: string): void {
    const { [what]: _, ...others } = this.read();
    this.write(others);
  }

  private read(): Record<string, Milliseconds> {
    return times(parse(readCookie(this.key) ?? null) ?? localStorage.getItem(this.key)) ?? {};
  }

  /** A cookie has room for it where the local storage is full. */
  private write(open: Record<string, Milliseconds>): void {
    const isKept = localStorage.setItem(this.key, open);
    writeCookie(this.key, JSON.stringify(open), isKept ? 0 : 1);
  }
}

/** A time far ahead is none of ours: the clock was wrong then. */
const isWithin = (span: Milliseconds, time = Number.NaN): boolean => Math.abs(now() - time) < span;
