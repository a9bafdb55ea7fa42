/*
 * Lists fixed exchange offers and carries them out. A trade has to pass the limits for the world
 * and for the player's day, then the VIP and level conditions, before `exchange` swaps the goods;
 * the two counters change only after that. The world's stock and the player's daily counts are
 * kept as state, while `TRADES` itself stays unchanged.
 */
import type { ItemId } from '../../src/fyn/api/records.ts';
import { addBarn, countOf, forceIntoBarn, stacksWith, takeFromBarn } from '../barn/barn.ts';
import { isVip, requireVip } from '../farms/farm.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { levelOf } from '../goals/trophies.ts';
import { itemNamed } from '../items/catalogue.ts';
import { addMoney, type Bill, changeBalance, chargeFor } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { currentPlayer, found, HttpError } from '../server/router.ts';
import { stateOf, type World } from '../server/world.ts';

/** The trading post exchanges goods at fixed rates. Money can be exchanged like any other goods. */

type Goods = [key: string, count: number][];

interface Trade {
  id: number;
  wanted: Goods;
  offer: Goods;
  /**
   * `left`: number of trades for all players together, -1 for unlimited. `daily`: number of trades per player and day.
   */
  left: number;
  daily: number;
  vipOnly?: 1;
  level?: number;
}

const TRADES: Trade[] = [
  { id: 1, wanted: [['Wheat', 10]], offer: [['Bread', 2]], left: -1, daily: 5 },
  {
    id: 2,
    wanted: [
      ['Egg', 4],
      ['Milk', 2],
    ],
    offer: [['Pie', 3]],
    left: 20,
    daily: 3,
  },
  { id: 3, wanted: [['BarnBucks', 100]], offer: [['Credits', 1]], left: 50, daily: 1 },
  { id: 4, wanted: [['Pumpkin', 5]], offer: [['GoldenCorn', 1]], left: 3, daily: 1, level: 2 },
  {
    id: 5,
    wanted: [['Honey', 3]],
    offer: [
      ['MagicWand', 1],
      ['Fertilizer', 3],
    ],
    left: 10,
    daily: 2,
    vipOnly: 1,
  },
];
/**
 * A key listed here is booked in the purse; any other key is looked up in the catalogue and moved
 * through the barn.
 */
const MONEY: Record<string, 'bb' | 'vc' | 'fc'> = { BarnBucks: 'bb', Credits: 'vc', CropCoins: 'fc' };

const left = stateOf((_: World) => new Map(TRADES.map((trade) => [trade.id, trade.left])));
const taken = stateOf((_: Player) => ({ day: 0, times: new Map<number, number>() }));

/**
 * Counts the player's trades of the current day. The first call on a new day swaps in an empty
 * map, so no timer has to reset the counts.
 */
function today(player: Player): Map<number, number> {
  const mine = taken(player);
  const day = player.world.day();
  return (mine.day === day ? mine : Object.assign(mine, { day, times: new Map() })).times;
}

const shown = (goods: Goods): { itemId: ItemId; count: number }[] =>
  goods.map(([key, count]) => ({ itemId: itemNamed(key).itemId, count }));

game.on('GET', '/1/tradingpost', (call) => {
  const times = today(currentPlayer(call));
  return TRADES.map(({ id, wanted, offer, daily, vipOnly, level }) => ({
    id,
    wanted: shown(wanted),
    offer: shown(offer),
    numTradesLeft: left(call.world).get(id),
    limit: { count: daily, days: 1 },
    userNumTrades: times.get(id) ?? 0,
    limitTTL: call.world.restOfDay(),
    vipOnly,
    lvlReqd: level,
  }));
});

/** After status 405, the client loads the offers again. */
game.on('POST', '/1/tradingpost/:id/trade', (call) => {
  const player = currentPlayer(call);
  const trade = found(TRADES.find(({ id }) => String(id) === call.params.id));
  const times = today(player).get(trade.id) ?? 0;
  const open = left(call.world).get(trade.id) ?? 0;
  // Unlimited trades hold -1, which passes `!open`; only 0 closes a trade. With a daily limit of
  // 1, the second try finds `times` at 1 and ends here.
  if (!open || times >= trade.daily) throw new HttpError(405, 'This trade is no longer open.');
  if (trade.vipOnly) requireVip(player);
  const { level = 0 } = trade;
  // VIPs skip the level condition. This returns before the exchange, so the refused try uses up
  // nothing.
  if (!isVip(player) && levelOf(player) < level) return new Answer().problem('bodyLvlReqd', { level });
  // Throws if goods or money are lacking, so the counters below must come after it.
  exchange(player, trade);
  today(player).set(trade.id, times + 1);
  // The guard keeps -1 as it is; otherwise the listing would show -2 after one unlimited trade.
  if (open > 0) left(call.world).set(trade.id, open - 1);
  return addBarn(addMoney(new Answer(), player), player);
});

function exchange(player: Player, { wanted, offer }: Trade): void {
  const bill: Bill = {};
  // Splits what is wanted: money goes into the bill, everything else becomes barn stacks with the
  // count to take. Trade 3 gives the bill 100 `bb` and no goods.
  const goods = wanted.flatMap(([key, count]) => {
    const currency = MONEY[key];
    if (currency) bill[currency] = count;
    return currency ? [] : [{ stacks: stacksWith(player, itemNamed(key).itemId), count }];
  });
  // All goods are counted before anything is taken, so a trade that lacks one of two items leaves
  // the other untouched.
  const lacking = goods.some(({ stacks, count }) => countOf(stacks) < count);
  if (lacking)
    throw new HttpError(406, 'There are not enough of these items in the barn.', {
      stringKey: 'bodyNotInZedo',
    });
  // `chargeFor` checks the money first, then runs this callback, and books the payment last. A
  // player short of money therefore keeps the goods.
  chargeFor(player, bill, () => {
    for (const { stacks, count } of goods) takeFromBarn(player, stacks, count, () => {});
    for (const [key, count] of offer) {
      const currency = MONEY[key];
      if (currency) changeBalance(player, currency, count);
      else forceIntoBarn(player, itemNamed(key).itemId, count);
    }
  });
}
