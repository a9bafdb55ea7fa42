import { now } from '../../core/clock.ts';
import { theCrons } from '../../core/cron.ts';
import { MINUTE } from '../../core/dates.ts';
import { Store } from '../../vod/cache.ts';
import { isRecord } from '../../vod/merge.ts';
import { forThisPlayer, theUser } from '../../vod/users.ts';
import { feedsShape } from '../api/endpoints/social.ts';
import type { Feed, Milliseconds } from '../api/records.ts';
import { fyn } from '../fyn.ts';

interface Entry {
  feeds: Feed[];
  /** When the latest that the service has told came to be. */
  last_access: Milliseconds;
  /** When the latest that the player has looked at came to be. */
  seen: Milliseconds;
}

const KEPT = 50;

/** What has happened among the player's friends of late. */
class Feeds extends Store<Entry> {
  constructor() {
    super('feeds', 'owner');
  }

  /** The latest first. */
  all(): Feed[] {
    return this.mine().feeds.toReversed();
  }

  /** Whether the player has not looked at all of them yet. */
  hasNews(): boolean {
    const { feeds, seen } = this.mine();
    return feeds.some(({ created }) => created > seen);
  }

  /** The player looks at them. */
  look(): void {
    const { feeds, ...entry } = this.mine();
    const seen = Math.max(entry.seen, ...feeds.map(({ created }) => created));
    this.set(theUser.userId, { ...entry, feeds, seen }).save();
  }

  /** Adds what this page has learned in another way. */
  add(feed: Omit<Feed, 'created'>): void {
    this.keep([{ ...feed, created: now() }], this.mine().last_access);
  }

  /** Asks for news at once, and then now and then until the player signs out. */
  start(heard: () => void): void {
    theCrons.repeat('feed', () => this.read(heard), MINUTE / 2);
    this.read(heard);
  }

  /** Tells when there is something new. What fails will be there the next time. */
  read(heard: () => void = () => {}): void {
    fyn.api.getFeeds(
      theUser.userId,
      this.mine().last_access,
      forThisPlayer((feeds) => {
        // Another answer may have brought some of them.
        const fresh = feeds.filter(({ created }) => created > this.mine().last_access);
        const latest = fresh.at(-1);
        if (!latest) return;
        this.keep(fresh, latest.created);
        heard();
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
