import { now } from '../../core/clock.ts';
import { numeral } from '../../core/language.ts';
import { string } from '../../core/strings.ts';
import type { ItemCount, TradeOffer } from '../api/endpoints/events.ts';
import type { ItemId, Milliseconds } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import type { Money } from '../models/gameEvents.ts';
import type { Item } from '../models/items.ts';
import { readableSeconds } from '../ui/words/durations.ts';

/** One kind of item in a trade. */
export interface TradeItem extends ItemCount {
  item: Item | undefined;
  /** How many the player has. */
  held: number;
  /** Set if the item is a currency, which is not stored in the barn. */
  money?: keyof Money | undefined;
}

export interface Trade extends TradeOffer {
  wanted: TradeItem[];
  offer: TradeItem[];
  /** True if the player lacks something that they have to give. */
  cannotTrade: boolean;
}

/** Items that represent currencies. */
const MONEY: Partial<Record<ItemId, keyof Money>> = {
  888: 'bb',
  760: 'credits',
  10799: 'cropCoins',
};

/** Adds the details of the items and how many of them the player has. */
export function completeTrade(
  trade: TradeOffer,
  items: readonly Item[],
  stacks: readonly ItemCount[],
): Trade {
  const complete = ({ itemId, count }: ItemCount): TradeItem => {
    const money = MONEY[itemId];
    const stored = stacks.find((stack) => stack.itemId === itemId)?.count ?? 0;
    const held = stored + ((money && fyn.user[money]) || 0);
    return { itemId, count, held, money, item: items.find((item) => item.itemId === itemId) };
  };
  const wanted = trade.wanted.map(complete);
  const cannotTrade = wanted.some(({ held, count }) => held < count);
  return { ...trade, wanted, offer: trade.offer.map(complete), cannotTrade };
}

/** Why a trade is closed, and when it opens again, if at all. */
export interface Closed {
  reason: string;
  until?: Milliseconds;
}

export function closedBy({
  numTradesLeft,
  limit,
  userNumTrades,
  limitEndsAt,
}: TradeOffer): Closed | undefined {
  const over = { reason: string('bodyNoTradesLeft') };
  if (numTradesLeft === 0) return over;
  if (!limit?.count || !userNumTrades || userNumTrades < limit.count) return undefined;
  if (limit.days < 0) return over;
  if (!limit.days || !limitEndsAt || limitEndsAt <= now()) return undefined;
  const left = readableSeconds((limitEndsAt - now()) / 1000);
  return { reason: string('bodyTradeLimit', left), until: limitEndsAt };
}

/** Returns who can make a trade. VIP players need no minimum level. */
export function forWhom({ vipOnly, lvlReqd }: TradeOffer): string {
  const level = !fyn.user.isVIP && lvlReqd;
  return [vipOnly && string('labelVipOnly'), level && string('bodyLvlReqd', level)]
    .filter(Boolean)
    .join(' / ');
}

/** Returns how often the player has made a trade, and how often they can. */
export function ownTrades({ limit, userNumTrades = 0 }: TradeOffer): string {
  if (!limit?.count) return '';
  const times = string('bodyPerUserTradeLimit', `${userNumTrades}/${limit.count}`);
  return limit.days > 0 ? `${times} (${numeral(limit.days, 'labelSDays')})` : times;
}
