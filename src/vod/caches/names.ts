/*
 * Turns the server's country and language lists into sorted lists with lookups in both directions,
 * each kept as a single cache entry. The callback lookups go through names, which prepares the
 * cache at first use and lets find deliver the entry. When the list has to be requested, fetch
 * gets it and construct builds the entry. The subclasses supply the shape of an item, the row made
 * from it and the request.
 */
import type { Fail, Ok } from '../../core/http.ts';
import { BaseCache } from '../cache.ts';
import { api, http } from '../http.ts';
import { entryOf } from '../merge.ts';
import type { Country, Language } from '../records.ts';
import { id, listOf, mark, or, record, type Shape, text } from '../shapes.ts';

export interface NamedId {
  id: string;
  name: string;
  /** Dialling code of a country. */
  code?: string;
}

interface Names {
  list: NamedId[];
  id2name: Record<string, string>;
  name2id: Record<string, string>;
}

/**
 * The whole list is one entry, so one fixed key serves, and fetch can ignore the key it is given.
 */
const ALL = '_';

/** A list from the server that maps ids to names and back. */
abstract class Id2Name<T extends { hide?: 1 }> extends BaseCache<Names> {
  private m_initialized = false;

  protected abstract readonly item: Shape<T>;
  protected abstract row(item: T): NamedId;

  /** The server may send a list or a record. */
  construct(items: unknown): Names {
    // Object.values gives the same items for a list and for a record. A null reply becomes an
    // empty list, not a failure.
    const known = listOf(this.item)(Object.values(items ?? {})) ?? [];
    const shown = known.filter(({ hide }) => !hide);
    const list = shown.map((item) => this.row(item)).sort((a, b) => (a.name < b.name ? -1 : 1));
    // Ids are keyed in upper case and names in lower case, so id and name can ignore case: the row
    // 'DE', 'Germany' gives id2name.DE = 'Germany' and name2id.germany = 'DE'. If two rows share a
    // key, the later one in sorted order wins.
    return {
      list,
      id2name: Object.fromEntries(list.map(({ id, name }) => [id.toUpperCase(), name])),
      name2id: Object.fromEntries(list.map(({ id, name }) => [name.toLowerCase(), id])),
    };
  }

  get(success: Ok<NamedId[]>, fail: Fail): void {
    this.names(({ list }) => success(list), fail);
  }

  id(name: string, success: Ok<string>, fail: Fail): void {
    this.names(({ name2id }) => answer(entryOf(name2id, name.toLowerCase()), success, fail), fail);
  }

  name(id: string, success: Ok<string>, fail: Fail): void {
    this.names(({ id2name }) => answer(entryOf(id2name, id.toUpperCase()), success, fail), fail);
  }

  /**
   * Answers at once from the cache and sends no request. The id is used as it stands, so it must
   * be in upper case like the keys.
   */
  nameFromCache(id: string): string | null {
    return entryOf(this.getFromCache(ALL)?.id2name, id) ?? null;
  }

  private names(success: Ok<Names>, fail: Fail): void {
    // The instances are created when the module loads, but init waits for the first lookup and
    // runs once.
    if (!this.m_initialized) this.init();
    this.m_initialized = true;
    this.find(ALL, success, fail);
  }
}

function answer(value: string | undefined, success: Ok<string>, fail: Fail): void {
  // Only undefined counts as missing. An empty string is passed on as a value that was found.
  if (value === undefined) fail(404, {});
  else success(value);
}

export class Countries extends Id2Name<Country> {
  protected readonly item = record<Country>(
    { countryAbbr: text, countryName: text, countryCode: or(id, '') },
    { hide: mark },
  );

  constructor() {
    super('countries');
  }

  /** Drops lists that were stored before they contained dialling codes. */
  override init(): this {
    super.init();
    // The first row stands for the whole list. An empty list, or a first row with an empty code,
    // is deleted as well.
    return this.getFromCache(ALL)?.list[0]?.code ? this : this.del(ALL);
  }

  protected row({ countryAbbr, countryName, countryCode }: Country): NamedId {
    return { id: countryAbbr, name: countryName, code: countryCode };
  }

  protected override fetch(_: string, success: Ok<Names>, fail: Fail): void {
    http.get<unknown>(api`/countries`, (items) => success(this.construct(items)), fail);
  }
}
export const theCountries = new Countries();

export class Languages extends Id2Name<Language> {
  protected readonly item = record<Language>({ symbol: text, name: text }, { hide: mark });

  constructor() {
    super('languages', 'page');
  }

  protected row({ symbol, name }: Language): NamedId {
    return { id: symbol, name };
  }

  protected override fetch(_: string, success: Ok<Names>, fail: Fail): void {
    http.get<unknown>(api`/languages`, (items) => success(this.construct(items)), fail);
  }
}
export const theLanguages = new Languages();
