import { Store } from '../../vod/cache.ts';

/** What a player has chosen of late, by its kind: the first to be offered the next time. */
class Recent extends Store<number[]> {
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
/** By the land for which items were bought. */
export const theRecentPurchase = new Recent('recentPurchase', 4).init();
