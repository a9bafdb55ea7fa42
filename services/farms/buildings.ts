/*
 * Serves the actions on the farm hand and the sanctuary. The state of both lives in their own
 * modules, and the routes here check a request, arrange payment and change that state. Changes
 * that cost something are passed to the payment as callbacks. Most answers carry the freeholds as
 * they are afterwards, often with the player's money or barn, so the client can redraw them.
 */
import { addBarn } from '../barn/barn.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { ITEMS } from '../items/catalogue.ts';
import { addMoney, currencyOf, sellTo } from '../money/purse.ts';
import { bodyFields, currentPlayer, found, HttpError } from '../server/router.ts';
import { choice, unusableItemError } from '../store/choice.ts';
import { offerOf } from '../store/offers.ts';
import { farmOwner } from './farm.ts';
import { farmHand, hand, setToWork } from './farmHand.ts';
import { freeholds } from './freeholds.ts';
import { countHelpers, notifyOwner } from './help.ts';
import { building, sanctuary, sizes, startBonus } from './sanctuary.ts';

/** The endpoints for the farm hand and the sanctuary. */

game.on('GET', '/farmHand/activate', (call) => {
  const player = currentPlayer(call);
  const answer = new Answer();
  // A busy farm hand is not an HTTP error: the answer carries the problem along with the unchanged
  // freeholds.
  if (farmHand(player).idle) setToWork(player);
  else answer.problem('errorFarmHandBusy');
  return answer.account(player.userId, { freeholds: freeholds(player) });
});

/** Returns the styles that the player owns, and those that are for sale. */
game.on('GET', '/1/farmhand/styles', (call) => {
  const { styles } = hand(currentPlayer(call));
  const all = ITEMS.filter(({ itemTypeName }) => itemTypeName === 'farmHand');
  const owned = all.filter(({ itemStringKey }) => styles.includes(itemStringKey));
  return { owned, store: all.filter((style) => !owned.includes(style)).map(offerOf) };
});
game.on('GET', '/farmHand/changeStyle/:id', (call) => {
  const player = currentPlayer(call);
  const mine = hand(player);
  const style = found(ITEMS.find(({ itemId }) => String(itemId) === call.params.id));
  const { itemStringKey: key, itemTypeName, vcPrice = 0 } = style;
  if (itemTypeName !== 'farmHand') throw new HttpError(404, 'Not found');
  // A style the player owns is free to wear. A new one is bought first, and if `sellTo` throws,
  // the old style stays on.
  if (!mine.styles.includes(key)) {
    sellTo(player, currencyOf(call.query.get('payType')), vcPrice, () => mine.styles.push(key));
  }
  mine.style = key;
  return addMoney(new Answer().account(player.userId, { freeholds: freeholds(player) }), player);
});

game.on('POST', '/1/sanctuary/:owner/cupid/:id', (call) => {
  const player = currentPlayer(call);
  const owner = farmOwner(call.world, call.params.owner);
  const place = sanctuary(owner);
  // `elves` counts the helpers already inside. If 10 fit and 8 are there, 2 places are left.
  const room = (building(owner).inventorySize ?? 0) - place.elves;
  if (room <= 0) throw new HttpError(406, 'The sanctuary is full.', { stringKey: 'labelFull' });
  const body = bodyFields(call);
  const { item, use } = choice(player, call.params.id, body);
  if (item.itemTypeName !== 'cupid') throw unusableItemError();
  // A larger quantity is reduced to the free places and not refused, so 12 helpers for 2 places
  // use up only 2 items.
  const count = Math.min(Number(body.quantity ?? 1), room);
  use(count, () => {
    place.elves += count;
  });
  // One entry is added for each delivery, regardless of its quantity, with the latest first.
  place.deployers.unshift(player.userId);
  // The bonus starts with the delivery that takes the last place. Later ones are refused above
  // while the sanctuary is full, so they cannot restart it.
  if (count === room) startBonus(owner);
  if (owner !== player) notifyOwner(owner, player, '0_2', 'cupid');
  const answer = new Answer().account(owner.userId, { freeholds: freeholds(owner, player) });
  return addBarn(addMoney(answer, player), player);
});

game.on('GET', '/sanctuary/:owner/deployers', ({ world, params }) =>
  countHelpers(sanctuary(farmOwner(world, params.owner)).deployers, 10),
);

game.on('GET', '/1/sanctuary/:owner/upgrade', (call) => {
  // `size` is an index into the list of sizes. At size 0 of three, the second is for sale and the
  // third is shown as locked. At the largest size, the store is empty.
  const [next, ...later] = sizes().slice(sanctuary(currentPlayer(call)).size + 1);
  return { store: next ? [offerOf(next)] : [], required: [], locked: later };
});
game.on('POST', '/1/sanctuary/:owner/upgrade/:id', (call) => {
  const player = currentPlayer(call);
  const place = sanctuary(player);
  const next = sizes()[place.size + 1];
  // Upgrades go one step at a time, so the id of a size further ahead is refused.
  if (String(next?.itemId) !== call.params.id)
    throw new HttpError(406, 'This is not available yet.', { stringKey: 'labelLocked' });
  sellTo(player, currencyOf(bodyFields(call).payType), next?.vcPrice ?? 0, () => place.size++);
  return addMoney(new Answer().account(player.userId, { freeholds: freeholds(player) }), player);
});
