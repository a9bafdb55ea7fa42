import { now } from '../../core/clock.ts';
import { DAY, HOUR } from '../../core/dates.ts';
import { inGroups } from '../../core/records.ts';
import { Store } from '../../vod/cache.ts';
import { barn } from '../api/endpoints/barn.ts';
import type { GameError, ItemId, ItemRecord } from '../api/records.ts';
import { shaped } from '../api/request.ts';
import { fyn } from '../fyn.ts';
import { getImageUrl } from '../pictures.ts';
import { Answers, statusFirst } from './answers.ts';
import type { Plot } from './plots.ts';
import { trouble } from './trouble.ts';

export interface Item extends ItemRecord {
  itemImgUrl: string;
}

/** One that the catalogue does not know has an entry, too, so that it is not asked for again and again. */
interface Entry {
  item?: Item;
  _expire: number;
}

const toItem = (record: ItemRecord): Item => ({ ...record, itemImgUrl: getImageUrl(record) });

type Key = ItemId | string;
type Failed = (error: GameError) => void;

const MOST = 500;

/** The catalogue of all things in the game, as far as the player has seen it: by their ids, or by their string keys. */
class Items extends Store<Entry> {
  constructor() {
    super('item', 'page');
  }

  /** One item. Without `fail`, the player is offered to try again. */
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

  /** Those of the items that the catalogue knows, in the order in which they are asked for. */
  all(keys: readonly Key[], success: (items: Item[]) => void, fail?: Failed): void {
    this.findAll(
      keys.map(String),
      (found) => success(keys.flatMap((key) => found[key]?.item ?? [])),
      (status, error) => {
        const reason = { ...error, status };
        if (fail) fail(reason);
        else trouble.offerRetry(reason, () => this.all(keys, success));
      },
    );
  }

  /** Adds to each of some records the item that it names. Those whose item the catalogue does not know are left out. */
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

  /** An item that is at hand already, for what must be drawn at once. */
  known(key: Key): Item | undefined {
    return this.getFromCache(String(key))?.item;
  }

  /** What can be put into the occupant of a plot. */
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

  /** In slices, one after the other: a service that is asked for everything at once answers nobody. */
  protected override fetchBatch(
    keys: string[],
    success: (found: Record<string, Entry>) => void,
    fail: (status: number, error: GameError) => void,
  ): void {
    const found: Record<string, Entry> = Object.create(null);
    const slices = inGroups(keys, MOST);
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

/** All items of a kind, such as "trophy". */
export const theItemByType = new Answers('itemType', DAY, (type: string) =>
  shaped(barn.getItemsByType(type), (records) => records.map(toItem)),
);
