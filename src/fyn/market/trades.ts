import { now } from '../../core/clock.ts';
import { numeral } from '../../core/language.ts';
import { string } from '../../core/strings.ts';
import type { ItemCount, TradeOffer } from '../api/endpoints/events.ts';
import type { ItemId, Milliseconds } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import type { Item } from '../models/items.ts';
import type { Money } from '../models/news.ts';
import { readableSeconds } from '../ui/words/durations.ts';

/** One kind of goods in a trade. */
export interface TradeItem extends ItemCount {
  item: Item | undefined;
  /** How many the player has. */
  held: number;
  /** It is money, and lies in the purse. */
  money?: keyof Money | undefined;
}

export interface Trade extends TradeOffer {
  wanted: TradeItem[];
  offer: TradeItem[];
  /** The player lacks something that is wanted. */
  cannotTrade: boolean;
}

/** Money is traded like goods. */
const MONEY: Partial<Record<ItemId, keyof Money>> = {
  888: 'bb',
  760: 'credits',
  10799: 'cropCoins',
};

/** A trade with what the game and the player's barn know of its goods. */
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

/** Why a trade is closed, and until when where it opens again. */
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

/** For whom a trade is. Members need no level. */
export function forWhom({ vipOnly, lvlReqd }: TradeOffer): string {
  const level = !fyn.user.isVIP && lvlReqd;
  return [vipOnly && string('labelVipOnly'), level && string('bodyLvlReqd', level)]
    .filter(Boolean)
    .join(' / ');
}

/** How often the player has taken a trade, and may take it. */
export function ownTrades({ limit, userNumTrades = 0 }: TradeOffer): string {
  if (!limit?.count) return '';
  const times = string('bodyPerUserTradeLimit', `${userNumTrades}/${limit.count}`);
  return limit.days > 0 ? `${times} (${numeral(limit.days, 'labelSDays')})` : times;
}
