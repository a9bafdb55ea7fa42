import { now } from '../../core/clock.ts';
import { DAY, HOUR } from '../../core/dates.ts';
import { inGroups } from '../../core/records.ts';
import { BaseCache } from '../../vod/cache.ts';
import { barn } from '../api/endpoints/barn.ts';
import type { GameError, ItemId, ItemRecord } from '../api/records.ts';
import { mapResponse } from '../api/request.ts';
import { fyn } from '../fyn.ts';
import { getImageUrl } from '../pictures.ts';
import { loadErrors } from './loadErrors.ts';
import type { Plot } from './plots.ts';
import { ResponseCache, statusFirst } from './responseCache.ts';

export interface Item extends ItemRecord {
  itemImgUrl: string;
}

/** Unknown items have an entry without `item`, so that they are not requested again and again. */
interface Entry {
  item?: Item;
  _expire: number;
}

const toItem = (record: ItemRecord): Item => ({ ...record, itemImgUrl: getImageUrl(record) });

type Key = ItemId | string;
type Failed = (error: GameError) => void;

const MAX_KEYS_PER_REQUEST = 500;

/** The catalogue of all items in the game, as far as they are loaded, by id or by string key. */
class Items extends BaseCache<Entry> {
  constructor() {
    super('item', 'page');
  }

  /**
   * Reads one item. Without `fail`, a failed request leads to an error message with a retry, and an unknown item is
   * ignored.
   */
  one(key: Key, success: (item: Item) => void, fail?: Failed): void {
    this.all(
      [key],
      ([item]) => {
        if (item) success(item);
        else fail?.({ status: 404, stringKey: 'bodyMissingItems' });
      },
      fail,
    );
  }

  /** Reads several items, in the order of the keys. Unknown items are left out. */
  all(keys: readonly Key[], success: (items: Item[]) => void, fail?: Failed): void {
    this.findAll(
      keys.map(String),
      (found) => success(keys.flatMap((key) => found[key]?.item ?? [])),
      (status, error) => {
        const reason = { ...error, status };
        if (fail) fail(reason);
        else loadErrors.offerRetry(reason, () => this.all(keys, success));
      },
    );
  }

  /** Adds the matching item to each record. Records with an unknown item are left out. */
  complete<T extends { itemId: ItemId }>(
    records: readonly T[],
    success: (found: (T & { item: Item })[]) => void,
    fail?: Failed,
  ): void {
    const ids = new Set(records.map(({ itemId }) => itemId));
    const add = (items: Item[]): void => {
      const known = new Map(items.map((item) => [item.itemId, item]));
      const found = records.flatMap((record) => {
        const item = known.get(record.itemId);
        return item ? [{ ...record, item }] : [];
      });
      success(found);
    };
    this.all([...ids], add, fail);
  }

  /** Returns an item if it is cached, for content that must be drawn at once. */
  known(key: Key): Item | undefined {
    return this.getFromCache(String(key))?.item;
  }

  /** Reads which items the player can put into the occupant of a plot. */
  getInputs(plot: Plot, success: (itemIds: ItemId[]) => void, fail?: Failed): void {
    const { occupant, details, itemId } = plot;
    this.one(
      itemId,
      ({ itemTypeName, fedByItemIds = {} }) => {
        if (itemTypeName === 'brewery' && occupant.inputItemId) return success([occupant.inputItemId]);
        if (itemTypeName === 'breeder')
          return success((details.inputItems?.required ?? []).map((input) => input.itemId));
        success(Object.keys(fedByItemIds).map(Number));
      },
      fail,
    );
  }

  /** Requests one group of items after the other, because the service fails if it has to send all of them at once. */
  protected override fetchBatch(
    keys: string[],
    success: (found: Record<string, Entry>) => void,
    fail: (status: number, error: GameError) => void,
  ): void {
    const found: Record<string, Entry> = Object.create(null);
    const slices = inGroups(keys, MAX_KEYS_PER_REQUEST);
    const next = (): void => {
      const slice = slices.shift();
      if (!slice) return success(found);
      fyn.api.getItems(
        slice,
        (records) => {
          const _expire = now() + HOUR;
          for (const key of slice) found[key] = { _expire };
          for (const item of records.map(toItem)) {
            for (const key of [String(item.itemId), item.itemStringKey]) {
              if (found[key]) found[key] = { item, _expire };
            }
          }
          next();
        },
        statusFirst(fail),
      );
    };
    next();
  }
}
export const theItem = new Items();

/** All items of a type, such as "trophy". */
export const theItemByType = new ResponseCache('itemType', DAY, (type: string) =>
  mapResponse(barn.getItemsByType(type), (records) => records.map(toItem)),
);
