import { BaseCache } from '../../vod/cache.ts';

/** The player's recent choices, by kind. They are offered first the next time. */
class Recent extends BaseCache<number[]> {
  private readonly most: number;

  constructor(name: string, most: number) {
    super(name, 'device');
    this.most = most;
  }

  list(kind: string): number[] {
    return this.getFromCache(kind) ?? [];
  }

  add(kind: string, id: number): void {
    const before = this.list(kind);
    if (before.includes(id)) return;
    this.set(kind, [...before, id].slice(-this.most)).save();
  }
}

export const theRecentEmote = new Recent('recentEmotes', 10).init();
/** Items bought recently, by the land for which they were bought. */
export const theRecentPurchase = new Recent('recentPurchase', 4).init();
