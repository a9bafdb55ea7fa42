import { now } from '../core/clock.ts';
import type { ApiError, Fail, Http, Ok } from '../core/http.ts';
import type { Path } from '../core/path.ts';
import { ownsDevice } from './deviceOwner.ts';
import { entryOf, isRecord, merge, same } from './merge.ts';
import { GROUP, requestInGroups } from './requestInGroups.ts';
import { number } from './shapes.ts';
import { localStorage, parse } from './storage.ts';

/** Value of `_expire` that marks an entry as outdated, so that it is fetched again. */
export const OUTDATED = 1;

type Entries<E> = Record<string, E | null>;

/**
 * Lifetime of a cache. "page": until the page closes. "device": permanent, for all players. "session": until the player
 * signs out or another one signs in. "owner": until the player signs out; set aside while another one is signed in.
 */
export type Life = 'page' | 'device' | 'session' | 'owner';

interface Managed {
  readonly _key: string;
  readonly life: Life;
  readonly lasting: boolean;
  init(): unknown;
  save(): Managed;
  catchUp(): void;
  reset(): unknown;
  forget(): unknown;
  changeOwner(before: string | undefined, owner: string): void;
}

/** All caches of this page. */
export const caches = new Set<Managed>();

/** Returns the caches whose content belongs to one player. */
export const privateCaches = (): Managed[] =>
  [...caches].filter(({ life }) => life === 'session' || life === 'owner');

/** Clears the caches that live as long as the page: the next player may see other content. */
export function clearPageCaches(): void {
  for (const cache of caches) if (cache.life === 'page') cache.forget();
}

/** Caches with changes that are not yet written to the local storage. */
const waiting = new Set<Managed>();
let isBatching = false;

/** Milliseconds. Pending changes are written after this time. */
const SAVE_DELAY = 2000;
let timer: ReturnType<typeof setTimeout> | undefined;

/**
 * Runs work that changes many entries or a large cache. Writing a cache is slow, so each one is written only once,
 * after the player has seen the change.
 */
export function batchSaves(work: () => void): void {
  const wasBatching = isBatching;
  isBatching = true;
  try {
    work();
  } finally {
    isBatching = wasBatching;
  }
  // Adding the same listener again has no effect.
  addEventListener('pagehide', saveNow);
  document.addEventListener('visibilitychange', saveNow);
  if (document.hidden) saveNow();
  else timer ??= setTimeout(saveNow, SAVE_DELAY);
}

/** Writes all pending changes. Needed before the page closes or another player signs in. */
export function saveNow(): void {
  if (isBatching) return;
  clearTimeout(timer);
  timer = undefined;
  for (const cache of [...waiting]) cache.save();
}

/**
 * Keeps the private caches in sync with other tabs of this browser, for example when the player reads a message there.
 */
export function syncWithOtherTabs(): void {
  addEventListener('storage', ({ key }) => {
    for (const cache of privateCaches()) if (cache._key === key) cache.catchUp();
  });
  // Other tabs may have written something while this page was starting.
  for (const cache of privateCaches()) cache.catchUp();
}

/**
 * Base class of all caches of server data: a map of entries, held in memory and written as a whole to the local storage
 * under the cache's name. An entry that is a record expires at its `_expire`. A subclass defines the lifetime, how an
 * entry is fetched, and the methods that callers use:
 *
 *     class Albums extends BaseCache<PhotoList> {
 *       constructor() {
 *         super('albums', 'device');
 *       }
 *
 *       get(userId: string, success: Ok<Photo[]>, fail: Fail): void {
 *         this.find(userId, ({ list }) => success(list), fail);
 *       }
 *
 *       protected override fetch(userId: string, success: Ok<PhotoList>, fail: Fail): void {
 *         http.get<Photo[]>(api`/albums/${userId}`, (list) => success({ list, _expire: now() + DAY }), fail);
 *       }
 *     }
 *     export const theAlbums = new Albums().init();
 */
export class BaseCache<E> {
  readonly _key: string;
  _storage: Entries<E> = Object.create(null);
  protected _onChunk: ((count: number, total: number) => void) | null = null;
  readonly life: Life;
  /** The stored text, as this page last wrote or read it. */
  private savedText: string | null = null;
  /** True if the whole content is stored, so that it survives the page. */
  lasting = true;
  /** For each key, the number of changes that did not come from a response. See `responseHandler`. */
  private readonly changes = new Map<string, number>();

  constructor(name: string, life: Life = 'device') {
    this._key = name;
    this.life = life;
    caches.add(this);
  }

  /** Registers a progress callback for requests of many keys. */
  onChunk(callback: (count: number, total: number) => void): this {
    this._onChunk = callback;
    return this;
  }

  /** Deletes all entries, in memory and in the local storage. */
  reset(): this {
    this.forget().readSavedText();
    return this.save();
  }

  /** Deletes all entries from memory only. */
  forget(): this {
    this._storage = Object.create(null);
    this.savedText = null;
    return this;
  }

  /** Loads the entries of earlier visits, without expired and unreadable ones. */
  init(): this {
    this.readSavedText();
    const stored = entriesOf(this.savedText);
    this._storage = Object.create(null);
    for (const [key, value] of Object.entries(stored)) {
      const entry = this.readSafely(value);
      if (entry !== undefined && !this.isOver(entry)) this._storage[key] = entry;
    }
    return same(this._storage, entriesOf(this.savedText)) ? this : this.save();
  }

  /**
   * Switches to the content of another player. An "owner" cache sets the old content aside and restores that of the new
   * player.
   */
  changeOwner(before: string | undefined, owner: string): void {
    if (this.life === 'owner') {
      const left = localStorage.getItem(this._key);
      // The local storage may have no room for both.
      localStorage.removeItem(this._key);
      if (before && left) localStorage.setItem(this.asideKey(before), left);
      localStorage.setItem(this._key, localStorage.getItem(this.asideKey(owner)) ?? {});
      localStorage.removeItem(this.asideKey(owner));
    } else localStorage.setItem(this._key, {});
    this.init();
  }

  /** Storage key for the content of a player who is not signed in. */
  protected asideKey(userId: string): string {
    return `${this._key}/${userId}`;
  }

  /** An unreadable expiry time counts as expired. */
  expired(entry: E | null | undefined): boolean {
    if (!isRecord(entry) || !entry._expire) return false;
    return (number(entry._expire) ?? 0) < now();
  }

  /** Whether `init` drops this entry. */
  protected isOver(entry: E | null): boolean {
    return this.expired(entry);
  }

  /** Whether the old entries of these ids can be used while the connection is down. */
  protected areKnown(_ids: string[]): boolean {
    return false;
  }

  getFromCache(key: string, ignoreExpired = false): E | null {
    const entry = this._storage[key];
    return entry && (ignoreExpired || !this.expired(entry)) ? entry : null;
  }

  /** Changes the entry in memory. `save` writes it to the storage. */
  set(key: string, entry: E | null): this {
    this._storage[key] = entry;
    this.changes.set(key, this.changeOf(key) + 1);
    return this;
  }

  del(key: string): this {
    delete this._storage[key];
    this.changes.set(key, this.changeOf(key) + 1);
    return this;
  }

  /** Marks an entry as outdated, so that it is fetched again when needed. Until then, the old one stays available. */
  expire(key: string): unknown {
    return this.outdate(key);
  }

  /** Like `expire`, for all entries, including those being fetched. */
  expireAll(): void {
    for (const key of new Set([...Object.keys(this._storage), ...this.changes.keys()])) this.outdate(key);
  }

  /** Writes the map to the local storage, merged with the changes of other tabs. */
  save(): this {
    waiting.delete(this);
    if (this.life === 'page') return this;
    if (!this.mayWrite()) {
      this.lasting = false;
      return this;
    }
    if (isBatching) {
      waiting.add(this);
      this.lasting = false;
      return this;
    }
    this.write();
    return this;
  }

  protected write(): void {
    if (localStorage.getText(this._key) !== this.savedText) this.mergeStoredChanges();
    this.lasting = localStorage.setItem(this._key, this._storage);
    this.readSavedText();
  }

  /** Merges what another tab has written. */
  catchUp(): void {
    if (this.mayWrite() && localStorage.getText(this._key) !== this.savedText) this.mergeStoredChanges();
  }

  /** Private data may only be written while the stored data belong to this page's player. */
  private mayWrite(): boolean {
    return this.life === 'device' || ownsDevice();
  }

  /** Returns an entry as it is stored, which may be older than the one in memory. */
  protected stored(key: string): E | null | undefined {
    return this.readSafely(entryOf(entriesOf(this.savedText), key));
  }

  /**
   * Converts a stored value to an entry; most caches store records or lists. Returns undefined or throws if the value
   * is unusable.
   */
  protected readEntry(value: unknown): E | null | undefined {
    // Only this cache writes under its name.
    return typeof value === 'object' ? (value as E | null) : undefined;
  }

  /** Merges the changes that this page and another tab have made to an entry. */
  protected mergeEntry(before: unknown, mine: E | null | undefined, theirs: unknown): E | null | undefined {
    return this.readSafely(merge(before, mine, theirs));
  }

  protected fetch(_key: string, _success: Ok<E>, _fail: Fail): void {
    throw new Error(`${this._key}::fetch not implemented`);
  }

  protected fetchBatch(_keys: string[], _success: Ok<Entries<E>>, _fail: Fail): void {
    throw new Error(`${this._key}::fetchBatch not implemented`);
  }

  /** Passes on a fresh entry at once; otherwise fetches it. */
  protected find(key: string, success: Ok<E>, fail: Fail): void {
    const present = this.getFromCache(key);
    if (present) return success(present);
    const keep = this.responseHandler([key]);
    this.fetch(
      key,
      (entry) => {
        if (keep({ [key]: entry })) success(entry);
        else this.find(key, success, fail);
      },
      fail,
    );
  }

  /** Passes on the entries of all keys, after fetching the missing ones. */
  protected findAll(keys: string[], success: Ok<Entries<E>>, fail: Fail): void {
    const found: Entries<E> = Object.create(null);
    const missing = keys.filter((key) => {
      const present = this.getFromCache(key);
      if (present) found[key] = present;
      return !present;
    });
    if (!missing.length) return success(found);
    const keep = this.responseHandler(missing);
    this.fetchBatch(
      missing,
      (fetched) => {
        for (const key of missing) found[key] = entryOf(fetched, key) ?? null;
        if (keep(found)) success(found);
        else this.findAll(keys, success, fail);
      },
      fail,
    );
  }

  /** Number of ids per request. */
  protected readonly _group: number = GROUP;

  /**
   * Fetches many ids with several parallel requests. If a request fails, its ids count as not found. `construct`
   * converts a value of the response to an entry; its `isAnswered` is false if the request failed.
   */
  protected _chunk<V>(
    client: Http,
    ids: string[],
    url: (ids: string[]) => Path,
    construct: (value: V | null, isAnswered: boolean) => E | null | undefined,
    success: Ok<Entries<E>>,
  ): void {
    const found: Entries<E> = Object.create(null);
    const progress = this._onChunk;
    let count = 0;
    const take = (group: string[], reply?: Record<string, V>): void => {
      for (const id of group) {
        const entry = construct(entryOf(reply, id) ?? null, Boolean(reply));
        if (entry) found[id] = entry;
      }
      count += group.length;
      progress?.(count, ids.length);
    };
    requestInGroups<Record<string, V>>(
      ids,
      this._group,
      (group, success, fail) =>
        client.get(url(group), success, (status: number, error?: ApiError) =>
          // Without the error, `requestInGroups` does not wait for the connection: old entries are good enough.
          fail(status, this.areKnown(group) ? undefined : error),
        ),
      take,
      () => success(found),
    );
  }

  /** Returns how often an entry has changed. `responseHandler` uses it to detect outdated responses. */
  protected changeOf(key: string): number {
    return this.changes.get(key) ?? 0;
  }

  private outdate(key: string): void {
    const entry = this._storage[key];
    if (isRecord(entry)) this._storage[key] = Object.assign({}, entry, { _expire: OUTDATED });
    this.changes.set(key, this.changeOf(key) + 1);
    // Stored as well, so that the outdated entry is not used after a restart.
    batchSaves(() => this.save());
  }

  /**
   * Returns a function that stores the response to a request sent now. It ignores the response after a reset, as it may
   * belong to another player. It returns false if an entry has changed since the request: the response may be outdated,
   * so the caller must send the request again.
   */
  protected responseHandler(keys: string[]): (answer: Entries<E>) => boolean {
    const asked = this._storage;
    const before = new Map(keys.map((key) => [key, this.changeOf(key)]));
    for (const [key, change] of before) this.changes.set(key, change);
    return (answer) => {
      if (this._storage !== asked) return true;
      let current = true;
      for (const [key, change] of before) {
        if (this.changeOf(key) === change) {
          this.set(key, entryOf(answer, key) ?? null);
          this.changes.set(key, change);
        } else current = false;
      }
      // Scrolling lists send many requests, and an entry that is lost with the page can be fetched again.
      batchSaves(() => this.save());
      return current;
    };
  }

  private readSavedText(): void {
    this.savedText = localStorage.getText(this._key);
  }

  private readSafely(value: unknown): E | null | undefined {
    try {
      return this.readEntry(value);
    } catch (error) {
      console.warn(`Ignoring an unreadable entry of the cache "${this._key}"`, error);
      return undefined;
    }
  }

  private mergeStoredChanges(): void {
    const savedEntries = entriesOf(this.savedText);
    this.readSavedText();
    const theirs = entriesOf(this.savedText);
    for (const key of new Set([...Object.keys(theirs), ...Object.keys(savedEntries)])) {
      const [before, other] = [entryOf(savedEntries, key), entryOf(theirs, key)];
      if (same(other, before)) continue;
      const joined = this.mergeEntry(before, this._storage[key], other);
      if (joined === undefined) delete this._storage[key];
      else this._storage[key] = joined;
    }
  }
}

function entriesOf(text: string | null): Entries<unknown> {
  const stored = parse(text);
  return isRecord(stored) ? stored : {};
}

/** A cache that returns its entries unchanged, by key or by list of keys. */
export class Cache<E> extends BaseCache<E> {
  get(key: string, success: Ok<E>, fail: Fail): void;
  get(keys: string[], success: Ok<Entries<E>>, fail: Fail): void;
  get(keys: string | string[], success: Ok<E> & Ok<Entries<E>>, fail: Fail): void {
    if (typeof keys === 'string') this.find(keys, success, fail);
    else this.findAll(keys, success, fail);
  }
}
