/*
 * Answers which of the given items are wanted by quests, through a cache whose entries expire
 * after a minute. Lookups go through the inherited search, and the batch request supplies its
 * entries.
 */
import { now } from '../../core/clock.ts';
import { MINUTE } from '../../core/dates.ts';
import { BaseCache } from '../../vod/cache.ts';
import type { GameError, ItemId } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { statusFirst } from './responseCache.ts';

interface Entry {
  wanted: boolean;
  _expire: number;
}

type Failed = (error: GameError) => void;

/** The length of a URL is limited. */
const MAX_KEYS_PER_REQUEST = 500;

/** Finds out which items the player's quests require. Only VIP players get this information. */
class QuestItems extends BaseCache<Entry> {
  constructor() {
    super('questItems', 'page');
  }

  among(itemIds: readonly ItemId[], success: (wanted: ReadonlySet<ItemId>) => void, fail: Failed): void {
    // Without VIP the list is empty, so no item is asked about. Repeated ids are asked about once.
    const ids = fyn.user.isVIP ? [...new Set(itemIds)] : [];
    this.findAll(
      ids.map(String),
      (found) => success(new Set(ids.filter((id) => found[id]?.wanted))),
      (_, error) => fail(error),
    );
  }

  /**
   * Splits long lists and sends the parts one after another: 1,200 keys go as 500, 500 and 200.
   * Success comes once, with the parts merged. If a later part fails, the whole call fails and
   * earlier answers are dropped.
   */
  protected override fetchBatch(
    keys: string[],
    success: (found: Record<string, Entry>) => void,
    fail: (status: number, error: GameError) => void,
  ): void {
    const [asked, others] = [keys.slice(0, MAX_KEYS_PER_REQUEST), keys.slice(MAX_KEYS_PER_REQUEST)];
    fyn.api.getQuestsRequiredByItemIds(
      asked.map(Number),
      (wanted) => {
        // Items absent from the answer get an entry too, as not wanted, with the same expiry.
        const _expire = now() + MINUTE;
        const found = Object.fromEntries(
          asked.map((key) => [key, { wanted: Object.hasOwn(wanted, key), _expire }]),
        );
        if (!others.length) return success(found);
        this.fetchBatch(others, (more) => success({ ...found, ...more }), fail);
      },
      statusFirst(fail),
    );
  }
}
export const theQuestItems = new QuestItems();
