import { each_a } from '../core/flow.ts';
import type { Fail, Http, Ok } from '../core/http.ts';
import { localStorage } from './storage.ts';

type Entries<E> = Record<string, E | null>;

const GROUP = 20;

/**
 * What all caches of server data share: a map of entries, held in memory and written whole to the local storage
 * under the cache's name. An entry that is a record goes stale at its `_expire`. How an entry is asked for is up
 * to each cache: a plain one is a `Cache`, the others have a `get` of their own.
 */
export class Store<E> {
  readonly _key: string;
  _storage: Entries<E> = Object.create(null);
  protected _onChunk: ((count: number, total: number) => void) | null = null;
  private mayKeep = (): boolean => true;

  constructor(name: string) {
    this._key = name;
  }

  /** Hears how a fetch of many keys goes on. */
  onChunk(callback: (count: number, total: number) => void): this {
    this._onChunk = callback;
    return this;
  }

  reset(): this {
    this._storage = Object.create(null);
    return this.save();
  }

  /** Takes up what an earlier visit has stored, without what has gone stale since. */
  init(): this {
    const stored = localStorage.getItem(this._key);
    this._storage = Object.assign(Object.create(null), isRecord(stored) ? stored : {});
    const stale = Object.keys(this._storage).filter((key) => this.expired(this._storage[key]));
    for (const key of stale) this.del(key);
    return stale.length ? this.save() : this;
  }

  expired(entry: E | null | undefined): boolean {
    const expire = isRecord(entry) ? Number(entry._expire ?? 0) : 0;
    return expire !== 0 && expire < Date.now();
  }

  getFromCache(key: string, ignoreExpired = false): E | null {
    const entry = this._storage[key];
    return entry && (ignoreExpired || !this.expired(entry)) ? entry : null;
  }

  /** Changes the copy in memory; `save` makes it last. */
  set(key: string, entry: E | null): this {
    this._storage[key] = entry;
    return this;
  }

  del(key: string): this {
    delete this._storage[key];
    return this;
  }

  expire(key: string): void {
    const entry = this._storage[key];
    if (isRecord(entry)) Object.assign(entry, { _expire: 1 });
  }

  save(): this {
    if (this.mayKeep()) localStorage.setItem(this._key, this._storage);
    return this;
  }

  /** Lets the cache write to the local storage only where a condition holds. */
  keepWhere(mayKeep: () => boolean): this {
    this.mayKeep = mayKeep;
    return this;
  }

  protected fetch(_key: string, _success: Ok<E>, _fail: Fail): void {
    throw new Error(`${this._key}::fetch not implemented`);
  }

  protected fetchBatch(_keys: string[], _success: Ok<Entries<E>>, _fail: Fail): void {
    throw new Error(`${this._key}::fetchBatch not implemented`);
  }

  /** A fresh entry at once, else the fetched one. What was asked for before a reset is answered, but not kept. */
  protected find(key: string, success: Ok<E>, fail: Fail): void {
    const present = this.getFromCache(key);
    if (present) return success(present);
    const asked = this._storage;
    this.fetch(
      key,
      (entry) => {
        if (this._storage === asked) this.set(key, entry).save();
        success(entry);
      },
      fail,
    );
  }

  /** The fresh entries at once when there is one for each key, else with the missing ones fetched. */
  protected findAll(keys: string[], success: Ok<Entries<E>>, fail: Fail): void {
    const found: Entries<E> = Object.create(null);
    const missing = keys.filter((key) => {
      const present = this.getFromCache(key);
      if (present) found[key] = present;
      return !present;
    });
    if (!missing.length) return success(found);
    const asked = this._storage;
    this.fetchBatch(
      missing,
      (fetched) => {
        for (const key of missing) found[key] = fetched[key] ?? null;
        if (this._storage === asked) {
          for (const key of missing) this.set(key, found[key] ?? null);
          this.save();
        }
        success(found);
      },
      fail,
    );
  }

  /**
   * Asks the service for many ids, 20 with each request and all requests at once. A group that fails counts as a
   * reply that holds none of its ids. `construct` makes an entry of a reply's value, or none.
   */
  protected _chunk<V>(
    client: Http,
    ids: string[],
    url: (ids: string[]) => string,
    construct: (value: V | null) => E | null | undefined,
    success: Ok<Entries<E>>,
  ): void {
    const groups = Array.from({ length: Math.ceil(ids.length / GROUP) }, (_, i) =>
      ids.slice(i * GROUP, (i + 1) * GROUP),
    );
    const found: Entries<E> = Object.create(null);
    const progress = this._onChunk;
    let count = 0;
    each_a(
      groups,
      (group, next) => {
        const take = (reply?: Record<string, V>): void => {
          for (const id of group) {
            const entry = construct(reply?.[id] ?? null);
            if (entry) found[id] = entry;
          }
          count += group.length;
          progress?.(count, ids.length);
          next();
        };
        client.get(url(group), take, () => take());
      },
      () => success(found),
    );
  }
}

/** A cache that is asked by key, or by a list of keys, for entries as they are. */
export class Cache<E> extends Store<E> {
  get(key: string, success: Ok<E>, fail: Fail): void;
  get(keys: string[], success: Ok<Entries<E>>, fail: Fail): void;
  get(keys: string | string[], success: Ok<E> & Ok<Entries<E>>, fail: Fail): void {
    if (typeof keys === 'string') this.find(keys, success, fail);
    else this.findAll(keys, success, fail);
  }
}

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}
