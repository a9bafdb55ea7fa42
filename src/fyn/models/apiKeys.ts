import { BaseCache } from '../../vod/cache.ts';
import type { GamesId } from '../api/records.ts';

/**
 * API keys of all players who have signed in on this device, by user id. The player can switch between them without a
 * password.
 */
class ApiKeys extends BaseCache<string> {
  constructor() {
    super('apiKeys');
  }

  /** Skips an entry under the cache's own name, which is not a player. */
  listUsers(): GamesId[] {
    return Object.keys(this._storage).filter((userId) => userId !== this._key);
  }

  override set(userId: GamesId, apiKey: string): this {
    return super.set(userId, apiKey).save();
  }

  override del(userId: GamesId): this {
    return super.del(userId).save();
  }

  protected override readEntry(value: unknown): string | undefined {
    return typeof value === 'string' && value ? value : undefined;
  }
}
export const theApiKeys = new ApiKeys().init();
