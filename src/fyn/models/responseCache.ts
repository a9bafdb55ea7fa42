import { now } from '../../core/clock.ts';
import type { Fail } from '../../core/http.ts';
import { BaseCache, type Life } from '../../vod/cache.ts';
import { isRecord } from '../../vod/merge.ts';
import type { GameError } from '../api/records.ts';
import type { Request } from '../api/request.ts';
import { fyn } from '../fyn.ts';

interface Entry<T> {
  value: T;
  _expire: number;
}

type Callbacks<T> = [success: (value: T) => void, fail: (error: GameError) => void];

/**
 * Adapts a failure callback: the game's service passes one error object, while caches and the other services pass the
 * status first.
 */
export const statusFirst =
  (fail: Fail) =>
  (error: GameError): void =>
    fail(error.status ?? 0, error);

/**
 * Caches the responses to one kind of request to the game's service, with one entry for each set of arguments:
 *
 *     export const theTrophy = new ResponseCache('trophy', MINUTE, goals.getTrophy);
 *     theTrophy.get(userId, trophyId, (trophy) => this.show(trophy), onError('bling'));
 */
export class ResponseCache<A extends unknown[], T> extends BaseCache<Entry<T>> {
  private readonly lasts: number;
  private readonly ask: (...args: A) => Request<T>;

  constructor(name: string, lasts: number, ask: (...args: A) => Request<T>, life: Life = 'page') {
    super(name, life);
    this.lasts = lasts;
    this.ask = ask;
  }

  get(...args: [...A, ...Callbacks<T>]): void {
    const [success, fail] = args.slice(-2) as Callbacks<T>;
    this.find(
      JSON.stringify(args.slice(0, -2)),
      ({ value }) => success(value),
      (_, error) => fail(error),
    );
  }

  /** Stores a value that was part of another response. */
  storeValue(value: T, ...args: A): void {
    this.set(JSON.stringify(args), { value, _expire: now() + this.lasts });
  }

  /** Marks the entry as outdated: the next caller gets a new response. */
  invalidate(...args: A): void {
    this.expire(JSON.stringify(args));
  }

  protected override readEntry(stored: unknown): Entry<T> | undefined {
    const isEntry = isRecord(stored) && typeof stored.value === 'object' && stored.value !== null;
    return isEntry ? (stored as Entry<T> & typeof stored) : undefined;
  }

  protected override fetch(key: string, success: (entry: Entry<T>) => void, fail: Fail): void {
    fyn.api.send(
      this.ask(...(JSON.parse(key) as A)),
      // A refusal may be temporary, so it expires at once.
      (value) => success({ value, _expire: isRefusal(value) ? 1 : now() + this.lasts }),
      statusFirst(fail),
    );
  }
}

/** Returns whether a successful response contains a refusal. */
function isRefusal(answer: unknown): boolean {
  const notices = isRecord(answer) ? answer.Notification : undefined;
  return Array.isArray(notices) && notices.some((notice) => isRecord(notice) && notice.type === 'error');
}
