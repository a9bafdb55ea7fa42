import { now } from '../../core/clock.ts';
import { DAY, MINUTE } from '../../core/dates.ts';
import type { Ok } from '../../core/http.ts';
import { path } from '../../core/path.ts';
import { listen } from '../../platform/events.ts';
import { Cache } from '../../vod/cache.ts';
import { http } from '../../vod/http.ts';
import type { ScoreRow } from '../api/endpoints/boards.ts';
import type { GamesId } from '../api/records.ts';

/** The leaderboard that contains the levels of all players. */
const BOARD = 5;

interface Level extends Omit<ScoreRow, 'u'> {
  /** Set only if the level of that player is unknown. */
  u?: GamesId;
  _expire: number;
}

/** Levels of players. A level that cannot be read is 0 for some minutes, and never an error. */
class Levels extends Cache<Level> {
  constructor() {
    super('lvls', 'page');
    // A new trophy may have raised the player's level.
    listen(window, 'fyn.trophies', (userId) => this.del(userId));
  }

  protected override fetch(userId: GamesId, success: Ok<Level>): void {
    const url = path`/gc/kp/1/gscores/${userId}/${BOARD}`;
    http.get<ScoreRow | null>(
      url,
      (row) => success(row ? levelOf(row) : unknown(userId)),
      () => success(unknown(userId)),
    );
  }

  protected override fetchBatch(userIds: GamesId[], success: Ok<Record<GamesId, Level>>): void {
    this._chunk<ScoreRow>(
      http,
      userIds,
      // The comma at the end tells the service that this is a list.
      (ids) => path`/gc/kp/1/gscores/${[...ids, '']}/${BOARD}`,
      (row) => row && levelOf(row),
      (found) => success(Object.fromEntries(userIds.map((id) => [id, found[id] ?? unknown(id)]))),
    );
  }
}
export const theLevels = new Levels();

const levelOf = ({ u: _, ...score }: ScoreRow): Level => ({ ...score, _expire: now() + DAY });
const unknown = (u: GamesId): Level => ({ u, s: 0, r: 0, _expire: now() + 5 * MINUTE });
