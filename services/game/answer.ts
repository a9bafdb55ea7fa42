import type {
  ActionReply,
  ActionResults,
  FarmAccount,
  GamesId,
  ItemId,
  NotificationDetail,
} from '../../src/fyn/api/records.ts';

/** The response to an action. Each domain adds what it has changed. */
export class Answer implements ActionReply {
  readonly Accounts: Record<GamesId, Partial<FarmAccount>> = {};
  readonly Notification: NotificationDetail[] = [];
  readonly Misc: ActionResults = {};
  Wallet?: { points: number };

  /** Adds changes to a farm. Plots are merged with those that were added before. */
  account(owner: GamesId, changes: Partial<FarmAccount>): this {
    const known = this.Accounts[owner] ?? {};
    this.Accounts[owner] = {
      ...known,
      ...changes,
      ...(changes.sectors && { sectors: { ...known.sectors, ...changes.sectors } }),
      ...(changes.freeholds && { freeholds: { ...known.freeholds, ...changes.freeholds } }),
    };
    return this;
  }

  misc(results: ActionResults): this {
    Object.assign(this.Misc, results);
    return this;
  }

  /** Adds a message that explains why nothing has happened. */
  problem(value: string, input?: Record<string, unknown>): this {
    this.Notification.push({ type: 'error', stringKey: { value, input } });
    return this;
  }

  received(type: 'harvestInfo' | 'rewardInfo', itemId: ItemId, count: number, bonus = 0): this {
    this.Notification.push({ type, itemId, count, bonus });
    return this;
  }
}
