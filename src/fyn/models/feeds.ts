import { now } from '../../core/clock.ts';
import { theCrons } from '../../core/cron.ts';
import { MINUTE } from '../../core/dates.ts';
import { BaseCache } from '../../vod/cache.ts';
import { isRecord } from '../../vod/merge.ts';
import { forThisPlayer, theUser } from '../../vod/users.ts';
import { feedsShape } from '../api/endpoints/social.ts';
import type { Feed, Milliseconds } from '../api/records.ts';
import { fyn } from '../fyn.ts';

interface Entry {
  feeds: Feed[];
  /** When the latest entry from the service was created. */
  last_access: Milliseconds;
  /** When the latest entry that the player has seen was created. */
  seen: Milliseconds;
}

const KEPT = 50;

/** Recent news about the player's friends. */
class Feeds extends BaseCache<Entry> {
  constructor() {
    super('feeds', 'owner');
  }

  /** Returns the news, latest first. */
  all(): Feed[] {
    return this.mine().feeds.toReversed();
  }

  /** Returns whether there is news that the player has not seen yet. */
  hasNews(): boolean {
    const { feeds, seen } = this.mine();
    return feeds.some(({ created }) => created > seen);
  }

  /** Marks all news as seen. */
  markSeen(): void {
    const { feeds, ...entry } = this.mine();
    const seen = Math.max(entry.seen, ...feeds.map(({ created }) => created));
    this.set(theUser.userId, { ...entry, feeds, seen }).save();
  }

  /** Adds an entry that does not come from the service's feed. */
  add(feed: Omit<Feed, 'created'>): void {
    this.keep([{ ...feed, created: now() }], this.mine().last_access);
  }

  /** Reads the news now, and then regularly until the player signs out. */
  start(onNews: () => void): void {
    theCrons.repeat('feed', () => this.read(onNews), MINUTE / 2);
    this.read(onNews);
  }

  /** Reads the news, and calls `onNews` if there is any. After a failure, the next call catches up. */
  read(onNews: () => void = () => {}): void {
    fyn.api.getFeeds(
      theUser.userId,
      this.mine().last_access,
      forThisPlayer((feeds) => {
        // A parallel response may have added some of them already.
        const fresh = feeds.filter(({ created }) => created > this.mine().last_access);
        const latest = fresh.at(-1);
        if (!latest) return;
        this.keep(fresh, latest.created);
        onNews();
      }),
      () => {},
    );
  }

  protected override readEntry(value: unknown): Entry | undefined {
    if (!isRecord(value)) return undefined;
    const { last_access, seen } = value;
    const feeds = feedsShape(value.feeds);
    return feeds && { feeds, last_access: Number(last_access) || 0, seen: Number(seen) || 0 };
  }

  private mine(): Entry {
    return this.getFromCache(theUser.userId) ?? { feeds: [], last_access: 0, seen: 0 };
  }

  private keep(fresh: Feed[], last_access: Milliseconds): void {
    const { feeds, seen } = this.mine();
    const latest = [...feeds, ...fresh].slice(-KEPT);
    this.set(theUser.userId, { feeds: latest, last_access, seen }).save();
  }
}
export const theFeeds = new Feeds().init();
