import { now } from '../../core/clock.ts';
import { DAY, MINUTE } from '../../core/dates.ts';
import type { Ok } from '../../core/http.ts';
import { path } from '../../core/path.ts';
import { listen } from '../../platform/events.ts';
import { Cache } from '../../vod/cache.ts';
import { http } from '../../vod/http.ts';
import type { ScoreRow } from '../api/endpoints/boards.ts';
import type { GamesId } from '../api/records.ts';

/** The board that has the levels of all players. */
const BOARD = 5;

interface Level extends Omit<ScoreRow, 'u'> {
  /** Only where nothing is known of that player. */
  u?: GamesId;
  _expire: number;
}

/** The levels of players. One that cannot be had is 0 for a while, and never a failure. */
class Levels extends Cache<Level> {
  constructor() {
    super('lvls', 'page');
    // Who has won a trophy may have risen.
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
      // The service knows by the last comma that a list is meant.
      (ids) => path`/gc/kp/1/gscores/${[...ids, '']}/${BOARD}`,
      (row) => row && levelOf(row),
      (found) => success(Object.fromEntries(userIds.map((id) => [id, found[id] ?? unknown(id)]))),
    );
  }
}
export const theLevels = new Levels();

const levelOf = ({ u: _, ...score }: ScoreRow): Level => ({ ...score, _expire: now() + DAY });
const unknown = (u: GamesId): Level => ({ u, s: 0, r: 0, _expire: now() + 5 * MINUTE });
