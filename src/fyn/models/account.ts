import { now } from '../../core/clock.ts';
import { retryOnFailure } from '../../core/connection.ts';
import { theCrons } from '../../core/cron.ts';
import { MINUTE } from '../../core/dates.ts';
import type { Fail } from '../../core/http.ts';
import { error as errorText } from '../../core/strings.ts';
import { raise } from '../../platform/events.ts';
import { BaseCache } from '../../vod/cache.ts';
import { entryOf, isRecord, same } from '../../vod/merge.ts';
import { UpdateOrder } from '../../vod/responseOrder.ts';
import { theUser } from '../../vod/users.ts';
import type {
  ActionReply,
  BarnStack,
  FarmAccount,
  GameError,
  GamesId,
  ItemId,
  PlotRecord,
  PlotType,
} from '../api/records.ts';
import { CONFIG } from '../config.ts';
import { fyn } from '../fyn.ts';
import { theFarmerProfile } from './farmers.ts';
import type { PlotKey } from './gameEvents.ts';
import { theInventory } from './inventory.ts';
import { isVIP } from './membership.ts';
import { type Plot, preparePlot } from './plots.ts';
import { statusFirst } from './responseCache.ts';
import { theWallet } from './wallet.ts';

/** A farm as the game shows it. */
export interface Farm extends Omit<FarmAccount, 'sectors' | 'freeholds'> {
  gamesId: GamesId;
  sectors: Record<string, Plot>;
  freeholds: Record<string, Plot>;
}

interface Entry {
  account: Farm;
  _expire: number;
}

const LIFE = 5 * MINUTE;
const PLOTS = { sectors: 'sector', freeholds: 'freehold' } as const;

/** The farms that the player has seen recently, including their own. Responses to the player's actions update them. */
class Accounts extends BaseCache<Entry> {
  private readonly updateOrder = new UpdateOrder((userId) => this.readAnew(userId));

  constructor() {
    super('account', 'page');
  }

  get(userId: GamesId, success: (farm: Farm) => void, fail: (error: GameError) => void): void {
    this.find(
      userId,
      ({ account }) => success(account),
      (_, error) => fail(error),
    );
  }

  /** Returns the player's own farm if it is cached. */
  mine(): Farm | undefined {
    return this.known(theUser.userId);
  }

  known(userId: GamesId): Farm | undefined {
    return this.getFromCache(userId, true)?.account;
  }

  plot({ gamesId, plotType, s_crd }: PlotKey): Plot | undefined {
    return this.known(gamesId)?.[`${plotType}s`][`${plotType}_${s_crd}`];
  }

  /** Applies all changes to farms from the response to an action, and notifies the screens of changed plots. */
  applyReply({ Accounts: accounts = {} }: ActionReply): void {
    for (const [userId, changes] of Object.entries(accounts)) this.update(userId, changes);
  }

  /**
   * Updates the progress to a super gift on all own plots. The response to a harvest only contains the harvested one. The
   * number only grows, so a lower one comes from an earlier harvest whose response was slow.
   */
  setSuperGiftProgress(itemId: ItemId, superGiftProg: number): void {
    const plots = Object.values(this.mine()?.sectors ?? {}).filter(
      ({ occupant }) => occupant.itemId === itemId,
    );
    const latest = Math.max(superGiftProg, ...plots.map(({ occupant }) => occupant.superGiftProg ?? 0));
    for (const { occupant } of plots) occupant.superGiftProg = latest;
  }

  /** Updates a cached farm. A farm that is not cached is read completely when it is next needed. */
  update(userId: GamesId, changes: Partial<FarmAccount> | undefined): void {
    if (!changes) return;
    const entry = this.getFromCache(userId, true);
    if (!entry) return void this.expire(userId);
    const { sectors = {}, freeholds = {}, ...others } = changes;
    const farm = { ...entry.account };
    const news = this.latest(
      userId,
      others,
      (key, value) => !same(joined(farm, key, value), Reflect.get(farm, key)),
    );
    for (const [key, value] of Object.entries(news)) change(farm, key, value);
    const changed = [
      ...merge(farm, 'sectors', this.latest(userId, sectors)),
      ...merge(farm, 'freeholds', this.latest(userId, freeholds)),
    ];
    this.set(userId, { ...entry, account: farm });
    if (userId === theUser.userId) theWallet.update({ bb: news.credits, cropCoins: news.fc });
    updateOwnPlayer(farm);
    raisePlotEvents(changed);
  }

  /**
   * Removes the trade id from a plot: a friend may offer something else there by now, and the old id must not accept
   * it.
   */
  clearTradeId({ gamesId, plotType, s_crd }: PlotKey): void {
    const plot = this.plot({ gamesId, plotType, s_crd });
    if (plot?.tradeId) {
      this.update(gamesId, {
        [`${plotType}s`]: { [`${plotType}_${s_crd}`]: { ...plot, tradeId: undefined } },
      });
    }
  }

  /** Returns the changes that no newer response has made invalid. Any field may be missing. */
  private latest<T extends object>(
    userId: GamesId,
    changes: T,
    differs: (key: string, value: unknown) => boolean = () => true,
  ): T {
    const news = Object.entries(changes).filter(([key, value]) =>
      this.updateOrder.acceptsUpdate(userId, () => differs(key, value), key),
    );
    return Object.fromEntries(news) as T;
  }

  /**
   * Marks a farm as outdated after a change that only the server knows, and notifies the screens, which read it again.
   */
  markOutdated(userId: GamesId): void {
    this.expire(userId);
    raise(window, 'fyn.farm', userId);
  }

  /** Reads a farm again, and notifies the screens of the plots that have changed. */
  private readAnew(userId: GamesId): void {
    const before = this.known(userId);
    if (!before) return;
    const isNew = (plot: Plot): boolean =>
      !same(timeless(plot), timeless(before[`${plot.plotType}s`][`${plot.plotType}_${plot.s_crd}`]));
    this.expire(userId);
    this.get(
      userId,
      (farm) =>
        raisePlotEvents([...Object.values(farm.sectors), ...Object.values(farm.freeholds)].filter(isNew)),
      () => {},
    );
  }

  protected override fetch(userId: string, success: (entry: Entry) => void, fail: Fail): void {
    const own = userId === theUser.userId;
    const before = this.changeOf(userId);
    const keep = (reply: ActionReply): void => {
      const account = entryOf(reply.Accounts, userId);
      if (!account) return fail(502, { status: 502, msg: errorText('Account', 502) });
      // This response contains all fields of the farm.
      const farm = construct(userId, account as FarmAccount);
      this.updateOrder.recordComplete(userId);
      if (!own) this.update(theUser.userId, reply.Accounts?.[theUser.userId]);
      else if (before === this.changeOf(userId)) {
        theWallet.update({ bb: farm.credits ?? 0, cropCoins: farm.fc ?? 0, wallet: reply.Wallet });
        updateOwnPlayer(farm);
      }
      success({ account: farm, _expire: now() + LIFE });
    };
    const refused = statusFirst(fail);
    if (own) fyn.api.getSelfFarm(keep, refused);
    else fyn.api.getFarm(userId, { full: 1 }, keep, refused);
  }
}
export const theAccount = new Accounts();

/** Returns the barn stacks that a farmer shows to friends. */
export function publicStacks({ relationship, inventory }: Farm): BarnStack[] {
  const { idList = [], itemHash = {} } = (relationship === 'friend' && inventory?.zedo) || {};
  return idList.flatMap((id) => itemHash[id] ?? []);
}

function change(farm: Farm, key: string, value: unknown): void {
  if (value === null || value === undefined) return;
  if (key === 'inventory') theInventory.expireAll();
  Reflect.set(farm, key, joined(farm, key, value));
}

/** Merges objects, so that only the fields in `value` change. */
function joined(farm: Farm, key: string, value: unknown): unknown {
  const before: unknown = Reflect.get(farm, key);
  return isRecord(value) && isRecord(before) ? { ...before, ...value } : (value ?? before);
}

function raisePlotEvents(plots: PlotKey[]): void {
  for (const { gamesId, plotType, s_crd } of plots) {
    raise(window, 'fyn.plot', { gamesId, plotType, s_crd });
  }
}

/** Returns a plot without its remaining times, for comparisons. */
const timeless = (plot: Plot | undefined): object => ({ ...plot, timeRemainTillAction: 0, turnsAt: 0 });

/**
 * Copies the VIP status and the emotes of the player's own farm to `fyn.user`, where prices, the barn and texts need
 * them. When the VIP time is over, the farm is read again.
 */
function updateOwnPlayer({ gamesId, ...farm }: Farm): void {
  if (gamesId !== theUser.userId) return;
  const before = fyn.user.isVIP;
  fyn.user.isVIP = isVIP(farm);
  if (before !== undefined && before !== fyn.user.isVIP) {
    // The VIP status decides on access to the auction house, and on what the player can list there.
    theFarmerProfile.expire(gamesId);
    theInventory.expireAll();
  }
  fyn.user.emotes = farm.emoticons;
  const left = (farm.vipExpireTime ?? 0) * 1000 - now();
  theCrons.stop('vip');
  if (left > 0) theCrons.once('vip', readOwnFarm, left + 1000);
}

/** Reads the player's own farm again, after something that has changed more than the response contains. */
export function readOwnFarm(): void {
  const { userId } = theUser;
  theAccount.expire(userId);
  if (fyn.currentFarm?.userId === userId) fyn.currentFarm.refresh();
  else theAccount.get(userId, () => {}, retryOnFailure(readOwnFarm));
}

/** Reads one plot again. */
export function refreshPlot(plot: PlotKey, done: () => void = () => {}): void {
  const { gamesId, s_crd, plotType } = plot;
  theAccount.clearTradeId(plot);
  fyn.api.getPlot(
    gamesId,
    s_crd,
    plotType,
    (reply) => {
      theAccount.applyReply(reply);
      done();
    },
    (error) => {
      done();
      // Until the current offer of a friend is known, the player cannot accept it. So try again when the connection is
      // back.
      if (theAccount.plot(plot)?.details.trade) retryOnFailure(() => refreshPlot(plot))(error);
    },
  );
}

function construct(userId: GamesId, account: FarmAccount): Farm {
  const farm: Farm = { ...account, gamesId: userId, sectors: {}, freeholds: {} };
  // The mascot counts as everybody's friend.
  if (userId === CONFIG.catId) farm.relationship = 'friend';
  merge(farm, 'freeholds', account.freeholds);
  merge(farm, 'sectors', account.sectors);
  return farm;
}

/** Sorts plots row by row, as the farm shows them. */
const order = new Intl.Collator('en', { numeric: true });
const byPlace = ([a]: [string, unknown], [b]: [string, unknown]): number => order.compare(a, b);

/** Replaces the given plots of a farm, and returns them. */
function merge(farm: Farm, where: keyof typeof PLOTS, records: Record<string, PlotRecord> = {}): Plot[] {
  const plotType: PlotType = PLOTS[where];
  const plots = Object.entries(records)
    .toSorted(byPlace)
    .map(([key, record]): [string, Plot] => {
      const s_crd = key.slice(plotType.length + 1);
      return [key, preparePlot(farm, farm.gamesId, record, { s_crd, plotType })];
    });
  farm[where] = { ...farm[where], ...Object.fromEntries(plots) };
  return plots.map(([, plot]) => plot);
}
