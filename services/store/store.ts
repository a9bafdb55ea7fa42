/*
 * Serves the shelves of the store and sells offers from them. A purchase joins the offer found by
 * its ID with the currency named in the body and the count from the path. buy receives it together
 * with a callback that puts the items into the barn, and the answer then reports money and barn.
 */
import type { StoreCategory } from '../../src/fyn/api/records.ts';
import { addBarn, addToBarn } from '../barn/barn.ts';
import { isVip } from '../farms/farm.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { addMoney, currencyOf } from '../money/purse.ts';
import { bodyFields, currentPlayer, ids } from '../server/router.ts';
import { buy, findOffer, nextSales, sentShelf } from './offers.ts';

/** The store. Purchased items go into the barn. */

game.on('GET', '/1/shop/:categories', ({ world, params }) => {
  // Categories become the keys of the result, so one that is asked for twice appears once.
  const asked = ids(params.categories).map((id) => Number(id) as StoreCategory);
  const shopItems = Object.fromEntries(asked.map((id) => [id, sentShelf(world, id)]));
  return { shopItems, nextSalesTime: nextSales(world) };
});

game.on('POST', '/1/shop/:id/buy/:count', (call) => {
  const player = currentPlayer(call);
  const offer = findOffer(call.world, call.params.id);
  const purchase = {
    offer,
    currency: currencyOf(bodyFields(call).payType),
    count: Number(call.params.count),
  };
  // Items bought with crop coins can be auctioned only by VIPs.
  const isPromo = purchase.currency === 'fc' && !isVip(player) ? 2 : undefined;
  buy(player, purchase, () => addToBarn(player, offer.itemId, purchase.count, isPromo));
  return addBarn(addMoney(new Answer(), player), player);
});
