/*
 * Lets players view, sell, use, move and share the items in their barn, enlarge or restyle it, and
 * buy back what they have sold. The handlers find a stack by its slot ID and leave changes of its
 * count to barn.ts, which checks before it changes anything. Payments are passed on as callbacks,
 * so that money and goods change together. Sales are also kept in a list per player, which the
 * undoSell endpoints read. Most changes answer with the whole barn and the balance.
 */
import type { ActionReply, ItemId, ItemRecord, StoreOffer } from '../../src/fyn/api/records.ts';
import { farmOf } from '../farms/farm.ts';
import { freeholds } from '../farms/freeholds.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { countAction } from '../goals/countAction.ts';
import { questsOf } from '../goals/quests.ts';
import { ITEMS, itemById } from '../items/catalogue.ts';
import { addMoney, changeBalance, currencyOf, sellTo } from '../money/purse.ts';
import { type Player, players } from '../people/player.ts';
import { send } from '../people/sessions.ts';
import {
  bodyFields,
  type Call,
  currentPlayer,
  currentSession,
  found,
  HttpError,
  requireOwner,
  text,
} from '../server/router.ts';
import { newId, seconds } from '../server/values.ts';
import { stateOf } from '../server/world.ts';
import { offerRecord } from '../store/offers.ts';
import { takeEffect } from '../store/use.ts';
import { addBarn, addToBarn, barn, inventory, type Reserve, stackOf, takeFromBarn } from './barn.ts';

/** The endpoints for the barn. */

const SOLD_KEPT = 20;
/**
 * In milliseconds, like the world's clock that it is compared with.
 */
const RECALL_PAUSE = 10 * 60_000;

/** What a player has sold recently. They can buy it back for the same price, with a pause between two sales. */
const sold = stateOf((_: Player) => ({
  list: [] as { _id: string; itemId: ItemId; count: number; isPromo: Reserve; price: number }[],
  last: 0,
}));

/**
 * Call this after all changes: the client replaces its barn with the one in this answer.
 */
const shelves = (answer: Answer, player: Player): ActionReply => addBarn(addMoney(answer, player), player);

game.on('GET', '/1/user/:owner/inventory', (call) => inventory(requireOwner(call)));

game.on('POST', '/1/inventory/:type/slot/:slot/sell/:count', (call) => {
  const player = currentPlayer(call);
  const stack = stackOf(player, call.params.slot);
  const { itemId, isPromo } = stack;
  const count = Number(call.params.count);
  const { sellPrice = 0, canNotSell } = found(itemById(itemId));
  if (canNotSell) throw new HttpError(406, 'Nobody buys this.', { stringKey: 'bodyCannotSell' });
  // A count that is not a number makes this NaN, but takeFromBarn then throws before the callback
  // can touch the balance.
  const price = sellPrice * count;
  // The callback runs after the count has been checked and before the items are removed. If the
  // payment throws, the player keeps the items.
  takeFromBarn(player, stack, count, () => changeBalance(player, 'bb', price));
  const { list } = sold(player);
  // The latest sale goes to the front, so the line below drops the oldest: with 21 entries, the
  // one at index 20. The isPromo value is kept so that items bought back are still reserved.
  list.unshift({ _id: newId(), itemId, count, isPromo, price });
  list.splice(SOLD_KEPT);
  const answer = new Answer().misc({ monetaryChange: { bbs: price } });
  countAction(answer, player, { action: 'sell', itemId, count });
  return shelves(answer.misc({ userQuestsData: questsOf(player) }), player);
});

game.on('POST', '/1/inventory/:type/slot/:slot/use/:count', (call) => {
  const player = currentPlayer(call);
  const stack = stackOf(player, call.params.slot);
  const item = found(itemById(stack.itemId));
  const count = Number(call.params.count);
  if (item.itemTypeName === 'vip') {
    // A membership can be a gift. Without a known target, it goes to the player who uses it, while
    // the items are taken from that player's barn in both cases.
    const receiver = players(call.world).get(text(bodyFields(call).targetUserId)) ?? player;
    takeFromBarn(player, stack, count, () => takeEffect(receiver, item, count));
    return { ...shelves(new Answer(), player), stringKey: 'bodyVIPGiftSuccess' };
  }
  takeFromBarn(player, stack, count, () => takeEffect(player, item, count));
  // Read after the effect, so that the answer shows the new state of the farm.
  const { emotes, plantings } = farmOf(player);
  const answer = new Answer().account(player.userId, { plantingsRemaining: plantings });
  if (item.itemTypeName === 'emotes') {
    answer
      .account(player.userId, { emoticons: emotes })
      .misc({ itemUsed: { stringKey: item.itemStringKey } });
  }
  return shelves(answer, player);
});

game.on('POST', '/1/inventory/slot/:slot/position/:place', (call) => {
  const player = currentPlayer(call);
  const { stacks } = barn(player);
  const stack = stackOf(player, call.params.slot);
  // The stack is removed first, so the place counts in the list without it: moving A to place 2 in
  // A, B, C, D gives B, C, A, D.
  stacks.splice(stacks.indexOf(stack), 1);
  stacks.splice(Number(call.params.place), 0, stack);
  return shelves(new Answer(), player);
});

/** Friends can request the items that are public. */
game.on('POST', '/1/inventory/slot/:slot/public', (call) => {
  stackOf(currentPlayer(call), call.params.slot).isPublic = Boolean(bodyFields(call).isPublic);
  return {};
});
game.on('POST', '/1/user/:owner/inventory/slot/:slot/request', (call) => {
  const player = currentPlayer(call);
  const owner = found(players(call.world).get(call.params.owner));
  const stack = stackOf(owner, call.params.slot);
  if (!stack.isPublic) throw new HttpError(404, 'This item is no longer public.');
  // A friend is listed once, however often they ask. The owner is notified each time.
  if (!stack.requests.includes(player.userId)) stack.requests.push(player.userId);
  send(owner, { userId: player.userId, targetId: owner.userId, system: { flushInventoryCache: 1 } });
  return {};
});

/**
 * Copies only the fields that the store shows. The other fields of the record stay in `item`, from
 * which just the prices and isFriend are read.
 */
const offered = ({
  itemId,
  itemDisplayName,
  itemStringKey,
  itemTypeName,
  icon,
  inventorySize,
  ...item
}: ItemRecord): StoreOffer => ({
  ...{ itemId, itemDisplayName, itemStringKey, itemTypeName, icon, inventorySize },
  ...{ isFriend: item.isFriend, buyPrice: item.buyPrice, vcPrice: item.vcPrice, unlimitedQty: 1 },
});
/**
 * Keeps the order of the catalogue, which is also the order in which upgrades are sold.
 */
const kind = (name: string): ItemRecord[] => ITEMS.filter(({ itemTypeName }) => itemTypeName === name);

/** Charges the player for an upgrade or a style of the barn. */
function pay(call: Call, player: Player, item: ItemRecord, handOver: () => void): void {
  const currency = currencyOf(call.query.get('payType'));
  const price = currency === 'bb' ? item.buyPrice : item.vcPrice;
  // A missing price and a price of 0 are both refused, so nothing can be had for free this way.
  // Styles that are already owned must not get here.
  if (!price)
    throw new HttpError(406, 'This cannot be bought in this currency.', {
      stringKey: 'bodyInvalidSelection',
    });
  sellTo(player, currency, price, handOver);
}

game.on('GET', '/inventory/:type/upgradeList', (call) => ({
  upgrades: kind('barnUpgrade')
    .slice(barn(currentPlayer(call)).upgrades)
    .map((upgrade) => offerRecord(offered(upgrade), '_id')),
}));
game.on('GET', '/inventory/:type/upgrade', (call) => {
  const player = currentPlayer(call);
  const mine = barn(player);
  // The number of upgrades bought is the index of the next one. After the last, this is undefined
  // and the request is refused.
  const next = kind('barnUpgrade')[mine.upgrades];
  // The client names the size that it was offered, and only the next step is accepted. The query
  // holds text, hence the conversion.
  if (!next || String(next.inventorySize) !== call.query.get('size')) {
    throw new HttpError(406, 'This is not available yet.', { stringKey: 'bodyInvalidSelection' });
  }
  pay(call, player, next, () => {
    mine.upgrades++;
    // The size of an upgrade is the number of slots it adds, not the new total: 20 + 10 = 30.
    mine.size += next.inventorySize ?? 0;
  });
  return shelves(new Answer(), player);
});

/** Styles that the player owns already cost nothing. */
game.on('GET', '/zedo/styleList', (call) => {
  const { styles } = barn(currentPlayer(call));
  return kind('barnStyle').map((style) => {
    const offer = offered(style);
    // Spreading `false` adds nothing, so styles that are not owned keep their prices.
    const free = styles.includes(style.itemStringKey) && { buyPrice: 0, vcPrice: 0 };
    return offerRecord({ ...offer, ...free }, 'id');
  });
});
game.on('GET', '/zedo/changeStyle', (call) => {
  const player = currentPlayer(call);
  const mine = barn(player);
  const style = found(kind('barnStyle').find(({ itemId }) => String(itemId) === call.query.get('itemId')));
  const { itemStringKey } = style;
  // A style is paid for once. Switching back to it later skips the payment.
  if (!mine.styles.includes(itemStringKey)) {
    pay(call, player, style, () => void mine.styles.push(itemStringKey));
  }
  mine.style = itemStringKey;
  return shelves(new Answer().account(player.userId, { freeholds: freeholds(player) }), player);
});

game.on('GET', '/1/undoSell', (call) => {
  const { list, last } = sold(currentPlayer(call));
  const entries = list.map(({ _id, itemId, count }) => ({ _id, data: { itemId, count } }));
  // If nothing has been bought back yet, `last` is 0 and so is nextUndo, not the end of a pause
  // that never began.
  return { list: entries, nextUndo: last && seconds(last + RECALL_PAUSE), lastUndo: seconds(last) };
});
game.on('POST', '/1/undoSell/slot/:id', (call) => {
  const player = currentPlayer(call);
  const mine = sold(player);
  const now = call.world.now();
  const entry = found(mine.list.find(({ _id }) => _id === call.params.id));
  // The pause starts with a purchase, not with a sale, and ends after exactly ten minutes. The
  // first purchase never has to wait.
  if (mine.last && now < mine.last + RECALL_PAUSE) {
    throw new HttpError(406, 'You cannot buy back another item yet.', {
      stringKey: 'bodyBuyBackLimitReached',
    });
  }
  // If this throws, for example because the barn is full, the lines below are skipped: the sale
  // stays in the list and no new pause starts.
  sellTo(player, 'bb', entry.price, () => addToBarn(player, entry.itemId, entry.count, entry.isPromo));
  mine.list.splice(mine.list.indexOf(entry), 1);
  mine.last = now;
  const notice = { userId: player.userId, targetId: player.userId, system: { flushInventoryCache: 1 } };
  // The current session gets the barn in the response, so the notice is for the player's other
  // devices.
  send(player, notice, undefined, currentSession(call));
  return shelves(new Answer(), player);
});
