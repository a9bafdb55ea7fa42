import { now } from '../../core/clock.ts';
import { HOUR, MINUTE } from '../../core/dates.ts';
import type { Fail, Ok } from '../../core/http.ts';
import type { Path } from '../../core/path.ts';
import { BaseCache } from '../cache.ts';
import { api, http } from '../http.ts';
import { entryOf } from '../merge.ts';
import type { GameConfig, GameRecord } from '../records.ts';
import { number, record, tableOf, text } from '../shapes.ts';

const GAME_LIFE = 5 * MINUTE;

const configs = tableOf(record<GameConfig>({}, { url: text, title: text, _expire: number }));

/** Configuration of each game. One request loads all of them. */
export class GameConfigs extends BaseCache<GameConfig> {
  constructor() {
    super('gameconfigs', 'page');
  }

  all(success: Ok<Record<string, GameConfig>>, fail: Fail): void {
    http.get<unknown>(
      api`/gameconfigs`,
      (answer) => {
        const all = configs(answer) ?? {};
        for (const [name, config] of Object.entries(all)) {
          config._expire = now() + HOUR;
          this.set(name, config);
        }
        success(all);
      },
      fail,
    );
  }

  get(gameName: string, success: Ok<GameConfig>, fail: Fail): void {
    const present = this.getFromCache(gameName);
    if (present) return success(present);
    this.all((all) => {
      const config = entryOf(all, gameName);
      if (config) success(config);
      else fail(404, {});
    }, fail);
  }
}
export const theGameConfigs = new GameConfigs();

/** The lobby games in which the player takes part. */
export class Games extends BaseCache<GameRecord> {
  constructor() {
    super('games', 'session');
  }

  get(gameId: string, success: Ok<GameRecord>, fail: Fail): void;
  get(gameIds: string[], success: Ok<Record<string, GameRecord | null>>, fail: Fail): void;
  get(
    ids: string | string[],
    success: Ok<GameRecord> & Ok<Record<string, GameRecord | null>>,
    fail: Fail,
  ): void {
    this.findAll(
      [ids].flat(),
      (found) => {
        if (typeof ids !== 'string') return success(found);
        const game = found[ids];
        if (game) success(game);
        else fail(404, { msg: 'Game does not exist' });
      },
      fail,
    );
  }

  /** Returns the cached games of one kind. */
  all(gameName: string): GameRecord[] {
    return Object.values(this._storage).filter((game): game is GameRecord => game?.game === gameName);
  }

  protected override fetchBatch(ids: string[], success: Ok<Record<string, GameRecord | null>>): void {
    const url = (group: string[]): Path => api`/games/${group},`;
    const construct = (game: GameRecord | null): GameRecord | null =>
      game && Object.assign(game, { _expire: now() + GAME_LIFE });
    this._chunk(http, ids, url, construct, success);
  }
}
export const theGames = new Games().init();
