import { now } from '../core/clock.ts';
import type { ApiError, Fail, Http, Ok } from '../core/http.ts';
import type { Path } from '../core/path.ts';
import { askInGroups, GROUP } from './groups.ts';
import { entryOf, isRecord, merge, same } from './merge.ts';
import { ownsDevice } from './owner.ts';
import { number } from './shapes.ts';
import { localStorage, parse } from './storage.ts';

/** When an entry has gone stale that is to be read anew. */
export const OUTDATED = 1;

type Entries<E> = Record<string, E | null>;

/**
 * How long a cache lasts: "page" as long as the page; "device" whoever plays; "session" until the player signs out, or
 * another one comes; "owner" until the player signs out, and hidden while another one is here.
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

/** All caches of the page. */
export const caches = new Set<Managed>();

/** Those whose content belongs to one player. */
export const privateCaches = (): Managed[] =>
  [...caches].filter(({ life }) => life === 'session' || life === 'owner');

/** What the page alone has kept, one player has asked for: the next one may see it in another way. */
export function forgetPage(): void {
  for (const cache of caches) if (cache.life === 'page') cache.forget();
}

/** Caches that have changed, and are yet to be written. */
const waiting = new Set<Managed>();
let gathers = false;

/** In milliseconds. */
const SOON = 2000;
let timer: ReturnType<typeof setTimeout> | undefined;

/**
 * Does what changes many entries, or a large cache: writing one takes its time. Each is written once, and the player sees
 * before what has changed.
 */
export function saveOnce(work: () => void): void {
  const within = gathers;
  gathers = true;
  try {
    work();
  } finally {
    gathers = within;
  }
  // The same listener is added once.
  addEventListener('pagehide', saveNow);
  document.addEventListener('visibilitychange', saveNow);
  if (document.hidden) saveNow();
  else timer ??= setTimeout(saveNow, SOON);
}

/** Writes what is yet to be written: before the page goes, or another player comes. */
export function saveNow(): void {
  if (gathers) return;
  clearTimeout(timer);
  timer = undefined;
  for (const cache of [...waiting]) cache.save();
}

/** From now on, this page knows at once what others of this browser keep for the player: what they have read, and with whom. */
export function followStorage(): void {
  addEventListener('storage', ({ key }) => {
    for (const cache of privateCaches()) if (cache._key === key) cache.catchUp();
  });
  // Since they were read, the page has been busy with its start.
  for (const cache of privateCaches()) cache.catchUp();
}

/**
 * What all caches of server data share: a map of entries, held in memory and written whole to the local storage
 * under the cache's name. An entry that is a record goes stale at its `_expire`. A cache says how long it lasts, how an
 * entry is fetched, and what its callers ask for:
 *
 *     class Albums extends Store<PhotoList> {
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
export class Store<E> {
  readonly _key: string;
  _storage: Entries<E> = Object.create(null);
  protected _onChunk: ((count: number, total: number) => void) | null = null;
  readonly life: Life;
  /** The map as this page has last written or read it. */
  private savedText: string | null = null;
  /** Whether all that the cache holds will outlast the page. */
  lasting = true;
  /** How often each entry was set or deleted, other than by an answer. */
  private readonly changes = new Map<string, number>();

  constructor(name: string, life: Life = 'device') {
    this._key = name;
    this.life = life;
    caches.add(this);
  }

  /** Hears how a fetch of many keys goes on. */
  onChunk(callback: (count: number, total: number) => void): this {
    this._onChunk = callback;
    return this;
  }

  /** Forgets all entries, here and on the device. */
  reset(): this {
    this.forget().agree();
    return this.save();
  }

  /** Forgets all entries on this page alone. */
  forget(): this {
    this._storage = Object.create(null);
    this.savedText = null;
    return this;
  }

  /** Takes up what an earlier visit has stored, without what has gone stale since or cannot be read. */
  init(): this {
    this.agree();
    const stored = entriesOf(this.savedText);
    this._storage = Object.create(null);
    for (const [key, value] of Object.entries(stored)) {
      const entry = this.readSafely(value);
      if (entry !== undefined && !this.isOver(entry)) this._storage[key] = entry;
    }
    return same(this._storage, entriesOf(this.savedText)) ? this : this.save();
  }

  /** Makes room for another player. What waits for its owner is laid aside, and the other one's is taken up. */
  changeOwner(before: string | undefined, owner: string): void {
    if (this.life === 'owner') {
      const left = localStorage.getItem(this._key);
      // There may be no room for both.
      localStorage.removeItem(this._key);
      if (before && left) localStorage.setItem(this.aside(before), left);
      localStorage.setItem(this._key, localStorage.getItem(this.aside(owner)) ?? {});
      localStorage.removeItem(this.aside(owner));
    } else localStorage.setItem(this._key, {});
    this.init();
  }

  /** Where the things of another player wait. */
  protected aside(userId: string): string {
    return `${this._key}/${userId}`;
  }

  /** One whose time cannot be read is as good as stale. */
  expired(entry: E | null | undefined): boolean {
    if (!isRecord(entry) || !entry._expire) return false;
    return (number(entry._expire) ?? 0) < now();
  }

  /** Whether the next visit has no use for it. */
  protected isOver(entry: E | null): boolean {
    return this.expired(entry);
  }

  /** Whether these can be shown as they were, while the line is down. */
  protected areKnown(_ids: string[]): boolean {
    return false;
  }

  getFromCache(key: string, ignoreExpired = false): E | null {
    const entry = this._storage[key];
    return entry && (ignoreExpired || !this.expired(entry)) ? entry : null;
  }

  /** Changes the copy in memory; `save` makes it last. */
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

  /** The next to ask has the entry read anew. Until that has come, the old one stays known. */
  expire(key: string): unknown {
    return this.outdate(key);
  }

  /** As `expire`, for all that the cache holds or is waiting for. */
  expireAll(): void {
    for (const key of new Set([...Object.keys(this._storage), ...this.changes.keys()])) this.outdate(key);
  }

  /** Writes the map, with what other pages of this browser have added and taken away meanwhile. */
  save(): this {
    waiting.delete(this);
    if (this.life === 'page') return this;
    if (!this.mayWrite()) {
      this.lasting = false;
      return this;
    }
    if (gathers) {
      waiting.add(this);
      this.lasting = false;
      return this;
    }
    this.write();
    return this;
  }

  protected write(): void {
    if (localStorage.getText(this._key) !== this.savedText) this.join();
    this.lasting = localStorage.setItem(this._key, this._storage);
    this.agree();
  }

  /** Takes up at once what another page has written. */
  catchUp(): void {
    if (this.mayWrite() && localStorage.getText(this._key) !== this.savedText) this.join();
  }

  /** What is private belongs to whom the device belongs to. */
  private mayWrite(): boolean {
    return this.life === 'device' || ownsDevice();
  }

  /** An entry as this page knows it to lie on the device. */
  protected stored(key: string): E | null | undefined {
    return this.readSafely(entryOf(entriesOf(this.savedText), key));
  }

  /** Makes an entry of what was stored: a record or a list, in most caches. One that cannot be used gives nothing, or throws. */
  protected readEntry(value: unknown): E | null | undefined {
    // Only this cache has written under its name.
    return typeof value === 'object' ? (value as E | null) : undefined;
  }

  /** Joins what this page and another one have made of an entry. */
  protected mergeEntry(before: unknown, mine: E | null | undefined, theirs: unknown): E | null | undefined {
    return this.readSafely(merge(before, mine, theirs));
  }

  protected fetch(_key: string, _success: Ok<E>, _fail: Fail): void {
    throw new Error(`${this._key}::fetch not implemented`);
  }

  protected fetchBatch(_keys: string[], _success: Ok<Entries<E>>, _fail: Fail): void {
    throw new Error(`${this._key}::fetchBatch not implemented`);
  }

  /** A fresh entry at once, else the fetched one. */
  protected find(key: string, success: Ok<E>, fail: Fail): void {
    const present = this.getFromCache(key);
    if (present) return success(present);
    const keep = this.keeper([key]);
    this.fetch(
      key,
      (entry) => {
        if (keep({ [key]: entry })) success(entry);
        else this.find(key, success, fail);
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
    const keep = this.keeper(missing);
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

  /** How many ids go with one request. */
  protected readonly _group: number = GROUP;

  /**
   * Asks the service for many ids, with all requests at once. A group that fails counts as a reply that holds none of its
   * ids. `construct` makes an entry of a reply's value, or none, and hears whether there was a reply.
   */
  protected _chunk<V>(
    client: Http,
    ids: string[],
    url: (ids: string[]) => Path,
    construct: (value: V | null, isTold: boolean) => E | null | undefined,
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
    askInGroups<Record<string, V>>(
      ids,
      this._group,
      (group, success, fail) =>
        client.get(url(group), success, (status: number, error?: ApiError) =>
          // Who is known already waits for no line.
          fail(status, this.areKnown(group) ? undefined : error),
        ),
      take,
      () => success(found),
    );
  }

  /** Tells an answer that is older than the latest change from one that is not. */
  protected changeOf(key: string): number {
    return this.changes.get(key) ?? 0;
  }

  private outdate(key: string): void {
    const entry = this._storage[key];
    if (isRecord(entry)) this._storage[key] = Object.assign({}, entry, { _expire: OUTDATED });
    this.changes.set(key, this.changeOf(key) + 1);
    // What is no longer so must not come back with the next start.
    saveOnce(() => this.save());
  }

  /**
   * Keeps an answer, but for what was asked for before a reset, which may be another player's. Tells when something has
   * changed after the question: the answer may not know of it, and has to be asked for again.
   */
  protected keeper(keys: string[]): (answer: Entries<E>) => boolean {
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
      // Lists that scroll ask often, and what is lost with the page can be asked for again.
      saveOnce(() => this.save());
      return current;
    };
  }

  private agree(): void {
    this.savedText = localStorage.getText(this._key);
  }

  private readSafely(value: unknown): E | null | undefined {
    try {
      return this.readEntry(value);
    } catch (error) {
      console.warn(`What ${this._key} has stored cannot be read`, error);
      return undefined;
    }
  }

  private join(): void {
    const agreed = entriesOf(this.savedText);
    this.agree();
    const theirs = entriesOf(this.savedText);
    for (const key of new Set([...Object.keys(theirs), ...Object.keys(agreed)])) {
      const [before, other] = [entryOf(agreed, key), entryOf(theirs, key)];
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

/** A cache that is asked by key, or by a list of keys, for entries as they are. */
export class Cache<E> extends Store<E> {
  get(key: string, success: Ok<E>, fail: Fail): void;
  get(keys: string[], success: Ok<Entries<E>>, fail: Fail): void;
  get(keys: string | string[], success: Ok<E> & Ok<Entries<E>>, fail: Fail): void {
    if (typeof keys === 'string') this.find(keys, success, fail);
    else this.findAll(keys, success, fail);
  }
}
