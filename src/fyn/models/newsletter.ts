import { now } from '../../core/clock.ts';
import { retryAfterOutage } from '../../core/connection.ts';
import { DAY } from '../../core/dates.ts';
import type { Fail, Ok } from '../../core/http.ts';
import { escapeUrl, safeUrl } from '../../platform/address.ts';
import { settle } from '../../platform/promises.ts';
import { BaseCache } from '../../vod/cache.ts';
import { id, listOf, number, record, tableOf } from '../../vod/shapes.ts';
import type { GamesId, ItemId } from '../api/records.ts';
import { CONFIG } from '../config.ts';

/** An entry in a ranking of the week: a player, a team, or an item that was often traded. */
export interface WeekLeader {
  gamesId?: GamesId;
  guildId?: string;
  itemId?: ItemId;
  score?: number;
  avgPriceVC?: number;
  avgPriceBBS?: number;
}

export type NewsletterWeek = Partial<Record<string, WeekLeader[]>>;

const weekShape = tableOf(
  listOf(
    record<WeekLeader>(
      {},
      { gamesId: id, guildId: id, itemId: number, score: number, avgPriceVC: number, avgPriceBBS: number },
    ),
  ),
);

/** Milliseconds. */
const REQUEST_TIMEOUT = 30_000;

interface Entry {
  newsletter: NewsletterWeek;
  _expire: number;
}

/**
 * The newsletter files. They are stored outside the game's services, so requests for them do not identify the player.
 */
class Newsletter extends BaseCache<Entry> {
  constructor() {
    super('newsletter', 'page');
  }

  /** Reads the names of the weeks, latest first. */
  weeks(success: Ok<string[]>, fail: Fail): void {
    read(
      'master',
      (files) => {
        const names = Array.isArray(files) ? files.map((file) => String(file).split('.', 1)[0] ?? '') : [];
        success(names.filter((name) => /^\d{8}$/.test(name)).toSorted((a, b) => Number(b) - Number(a)));
      },
      fail,
    );
  }

  get(week: string, success: Ok<NewsletterWeek>, fail: Fail): void {
    this.find(week, ({ newsletter }) => success(newsletter), fail);
  }

  protected override fetch(week: string, success: Ok<Entry>, fail: Fail): void {
    const _expire = now() + 31 * DAY;
    read(week, (content) => success({ newsletter: weekShape(content) ?? {}, _expire }), fail);
  }
}
export const theNewsletter = new Newsletter();

function read(name: string, success: Ok<unknown>, fail: Fail): void {
  const address = CONFIG.newsletterUrl && safeUrl(`${CONFIG.newsletterUrl}${escapeUrl(name)}.json`);
  if (!address) return fail(404, {});
  // Otherwise, the browser may cache the list of weeks for days, and miss the latest one.
  const request = fetch(address, { cache: 'no-cache', signal: AbortSignal.timeout(REQUEST_TIMEOUT) });
  const answer = request.then((response) => (response.ok ? response.json() : Promise.reject(response)));
  settle(answer, success, (error) => {
    if (error instanceof Response) return fail(error.status, {});
    retryAfterOutage(
      () => read(name, success, fail),
      () => fail(503, { unreachable: true }),
    );
  });
}
