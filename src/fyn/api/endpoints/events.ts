import { now } from '../../../core/clock.ts';
import { path } from '../../../core/path.ts';
import { id, listOf, mark, number, or, record, text } from '../../../vod/shapes.ts';
import type { ArchivedDerby, DerbyLogEntry, RunningDerby } from '../derbyRecords.ts';
import type {
  ActionReply,
  BarnStack,
  Flag,
  GamesId,
  ItemId,
  Milliseconds,
  PayType,
  Seconds,
  StoreOffer,
} from '../records.ts';
import { bought, emptyIfNotFound, free, get, list, mapResponse, rising, withDefaults } from '../request.ts';
import type { PageOptions } from './farm.ts';

export interface ItemCount {
  itemId: ItemId;
  count: number;
}

export interface WorkshopInfo {
  isOpen: boolean;
  /** Number of the player's helpers, which are the price of some cards. */
  numGremlins: number;
  spinTypes: { type: string; payType: PayType | 'helper'; cost: number; legend: 'items' | 'premiumItems' }[];
  legend: Record<'items' | 'premiumItems', { itemId: ItemId; quantity: number }[]>;
  openingIn?: Seconds;
  closingIn?: Seconds;
}

/** An unopened box for the player, who may have to choose the content. */
export interface GiftBox {
  id: string;
  /** When the box expires, and who sent it. */
  et?: Milliseconds;
  userId?: GamesId;
  items?: ItemCount[];
  choose?: { itemSelect: ItemId[]; count: number };
}

export interface OpenedBox extends ActionReply {
  data?: { items: ItemCount[] };
}

export type DerbyTicket =
  | { state?: undefined; store: StoreOffer[]; inventory: BarnStack[] }
  | { state: 'PENDING'; numPlayers: number; playersReqd: number; derbyId: string }
  | { state: 'ACTIVE'; host: string; port: number; er: number; derbyId: string };

export interface MarathonStanding {
  /** Starts at 0; -1 means no rank. */
  curRank: number;
  curEventEndTime: Milliseconds;
  FYNLvl: number;
  numCats: number;
  prevEvents: { eId: string; date: string | Milliseconds; rank: number; total: number; claimed: 0 | 1 }[];
}

/** An exchange of goods at a fixed rate. */
export interface TradeOffer {
  id: number | string;
  wanted: ItemCount[];
  offer: ItemCount[];
  /** How often all players together can still trade; negative if unlimited. */
  numTradesLeft?: number;
  endsAt?: Milliseconds;
  /** How often one player can trade within this number of days; with a negative number of days, in total. */
  limit?: { count: number; days: number };
  userNumTrades?: number;
  /** When the player's current period ends. */
  limitEndsAt?: Milliseconds;
  vipOnly?: Flag;
  lvlReqd?: number;
}

export interface CustomItem {
  itemId: ItemId;
  vcPrice: number;
  customType: string;
}

/** Number of spins that the player has left. */
export interface Spins {
  daily: number;
  super: number;
  /** When the next daily spin becomes available; 0 if there is one now. */
  next: Milliseconds;
  new?: Flag;
}

/** Result of one reel, and whether the player wins it. */
export interface SpinLoot {
  type: string;
  name?: string;
  id?: ItemId;
  count?: number;
  win?: Flag | boolean;
  url?: string;
}

export interface SpinReply extends ActionReply {
  loot: SpinLoot[];
}

/** Possible content of a bag: items or, in older lists, named things. */
export interface PayTableEntry {
  id?: ItemId;
  url?: string;
  /** The string key, for content without an item. */
  itemId?: string;
  name?: string;
}

interface CalendarDay {
  day: number;
  items: Partial<Record<StampKind, ItemCount[]>>;
}

/** The rewards of a month. The player's progress is listed by day. */
export interface CalendarReply {
  calendar?: CalendarDay[];
  userProgress?: {
    stamped?: Record<string, Partial<Record<StampKind, Flag>>>;
    unlocked?: Record<string, Flag>;
  };
}
export type StampKind = 'vip' | 'nonVip';

/** A card whose days are stamped one after the other. */
export interface StampCard {
  calendar?: { itemId: ItemId; count: number; special?: Flag }[];
  /** The misspelled field name is the service's. */
  userProgress?: { numStamps?: number; alreadStampedToday?: Flag };
}

export interface WishSlot {
  slotId: number | string;
  itemId: ItemId;
  qty?: number;
  /** Who has fulfilled the wish, and when. */
  gifter?: GamesId;
  deliverTime?: Milliseconds | string;
}

/** Instead of an empty list, the service may send an empty object or nothing. */
const goods = listOf(record<ItemCount>({ itemId: number, count: or(number, 1) }, {}));
const rewards = or(record<CalendarDay['items']>({}, { vip: goods, nonVip: goods }), {});
const days = listOf(record<CalendarDay>({ day: number, items: rewards }, {}));

const derbies = listOf(
  record<RunningDerby>(
    { id, level: number, host: or(text, ''), port: number, views: or(number, 0), users: or(listOf(id), []) },
    {},
  ),
);

/** Record from the service, which sends the remaining seconds until the player can trade again. */
type SentTrade = Omit<TradeOffer, 'limitEndsAt'> & { limitTTL?: Seconds };
const trades = listOf(
  record<SentTrade>(
    { id: (value) => text(value) ?? number(value), wanted: or(goods, []), offer: or(goods, []) },
    {
      numTradesLeft: number,
      endsAt: number,
      limit: record<NonNullable<TradeOffer['limit']>>({ count: or(number, 0), days: or(number, 0) }, {}),
      userNumTrades: number,
      limitTTL: number,
      vipOnly: mark,
      lvlReqd: number,
    },
  ),
);

/** Events and exchanges: the workshop, gift boxes, derbies, calendars, the trading post and wish lists. */
export const events = {
  getWorkshopInfo: () =>
    withDefaults(get<WorkshopInfo>(path`/fynapi/1/workshop/info`), {
      isOpen: false,
      numGremlins: 0,
      spinTypes: [],
      legend: { items: [], premiumItems: [] },
    }),
  doWorkshopSpin: (card: { type: string; payType: PayType | 'helper'; bet: number }) =>
    bought.get<ActionReply>(path`/fynapi/1/workshop/spin`, card),
  getCharity: (type?: string) => list<GiftBox>(path`/fynapi/1/charity`, { type }),
  openGift: (boxId: string, chosen?: { items: ItemCount[] }) =>
    free.post<OpenedBox>(path`/fynapi/1/charity/${boxId}`, chosen),

  getDerbyTicket: () => get<DerbyTicket>(path`/fynapi/1/derby`),
  joinDerby: (ticket: { itemId: ItemId | string; source: 'store' | 'inventory'; payType?: PayType }) =>
    bought.post<ActionReply>(path`/fynapi/1/derby`, ticket),
  leaveDerby: () => free.del<ActionReply>(path`/fynapi/1/derby`),
  derbyInviteFriends: () => free.post<ActionReply>(path`/fynapi/1/feed/fishingDerbyInvite`),
  getDerbyGames: (state: string) =>
    mapResponse(get<unknown>(path`/fynapi/1/derby/${state}`), (answer) => derbies(answer) ?? []),
  getDerbyTierRewards: (tier: number) =>
    get<{ rank: Record<string, { items?: ItemCount[]; numSelect?: number }> }>(
      path`/fynapi/1/derby/rewards/${tier}`,
    ),
  getArchivedDerby: (derbyId: string) =>
    withDefaults(get<ArchivedDerby>(path`/fynapi/1/derby/${derbyId}/archive`), { users: {} }),
  getLogs: (derbyId: string, targets: readonly GamesId[], { offset, size }: PageOptions) =>
    list<DerbyLogEntry>(path`/fynapi/1/derby/${derbyId}/logs`, {
      targets: targets.join(','),
      offset: offset || undefined,
      size: size || undefined,
    }),

  getMhMarathonInfo: () =>
    get<{ rewards: Record<string, ItemCount[]>; req: { minFYNLevel: number; minNumCats: number } }>(
      path`/fynapi/1/mhmarathon/info`,
    ),
  getMhMarathonUser: (mhid: string) =>
    withDefaults(get<MarathonStanding>(path`/fynapi/1/user/mhmarathon`, { mhid }), { prevEvents: [] }),
  postMhClaimEvent: (mhid: string, eid: string) =>
    free.post<ActionReply>(path`/fynapi/1/user/mhmarathon`, { mhid, eid }),

  getCustomItems: () => list<CustomItem>(path`/fynapi/1/customs`),
  buyCustomItem: (userId: GamesId, itemId: ItemId) =>
    bought.post<ActionReply>(path`/fynapi/1/user/${userId}/customs/${itemId}`),
  getItemProvenance: (itemId: ItemId) =>
    withDefaults(get<{ owners: { userId: GamesId }[] }>(path`/fynapi/1/custom/provenance/${itemId}`), {
      owners: [],
    }),
  getBetaAccess: () => get<unknown>(path`/fynapi/1/beta`),
  getCalendar: () =>
    mapResponse(
      get<CalendarReply>(path`/fynapi/2/calendar`),
      ({ calendar, ...reply }): CalendarReply => ({ ...reply, calendar: days(calendar) }),
    ),
  stampCalendar: (type: StampKind, day: number) =>
    free.post<ActionReply>(path`/fynapi/2/calendar?type=${type}&day=${day}`),
  unlockCalendarDay: (day: number, source: 'inventory' | 'pay') =>
    rising.post<ActionReply>(path`/fynapi/2/calendar/unlock?day=${day}&source=${source}`),
  getStamps: () => get<StampCard>(path`/fynapi/1/calendar`),
  stamp: () => free.post<ActionReply>(path`/fynapi/1/calendar`),

  /** The service sends the remaining seconds until the next spin. */
  getSpins: () =>
    mapResponse(
      get<Omit<Spins, 'next'> & { next?: Seconds }>(path`/fynapi/1/companion/spins`),
      ({ next, ...spins }): Spins => ({
        ...spins,
        next: next && !spins.daily ? now() + next * 1000 : 0,
      }),
    ),
  spin: (kind: 'daily' | 'super') =>
    mapResponse(
      bought.post<SpinLoot[]>(path`/fynapi/1/companion/spins/${kind}`),
      (loot): SpinReply => ({ loot }),
    ),
  getLoots: (type: string) => list<PayTableEntry>(path`/fynapi/1/companion/loots`, { type }),

  getTrades: () =>
    mapResponse(emptyIfNotFound(get<unknown>(path`/fynapi/1/tradingpost`)), (answer) =>
      (trades(answer) ?? []).map(
        ({ limitTTL, ...trade }): TradeOffer => ({
          ...trade,
          limitEndsAt: limitTTL && now() + limitTTL * 1000,
        }),
      ),
    ),
  tradingPostRequest: (tradeId: TradeOffer['id']) =>
    bought.post<ActionReply>(path`/fynapi/1/tradingpost/${tradeId}/trade`),
  getWishList: (userId: GamesId, page: PageOptions) =>
    withDefaults(get<{ slots: WishSlot[] }>(path`/fynapi/1/wishlist/user/${userId}`, page), { slots: [] }),
  addToWishList: (itemId: ItemId, qty: number) =>
    free.put<ActionReply & WishSlot>(path`/fynapi/1/wishlist`, { itemId, qty }),
  removeFromWishList: (slotId: WishSlot['slotId']) =>
    free.del<ActionReply>(path`/fynapi/1/wishlist/${slotId}`),
};
