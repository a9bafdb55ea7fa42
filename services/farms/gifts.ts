import type { ItemId } from '../../src/fyn/api/records.ts';
import { addToBarn } from '../barn/barn.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { currencyOf } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { bodyFields, type Call, HttpError, page } from '../server/router.ts';
import { newId } from '../server/values.ts';
import { stateOf } from '../server/world.ts';
import { addFeed } from '../social/feeds.ts';
import { buy, findOffer, sentShelf } from '../store/offers.ts';
import { type Gift, gifts } from './basket.ts';
import { farmOwner, isMember } from './farm.ts';
import type { Plant } from './growth.ts';
import { countHelpers, notifyOwner } from './help.ts';
import { type PlotCall, plotCall, plotResponse } from './plotCall.ts';

/** Gift baskets: friends fill them, and the owner unwraps the gifts once the basket opens. */

const MAX_QUANTITY = 50;
/** The fee for giving, in addition to the price of the gift. Members pay half. */
const FEE = { vc: 2, fc: 2, bb: 10 };

/** The players who have given gifts to a player, the latest first. */
const givers = stateOf((_: Player) => [] as string[]);

function basketAt(call: Call<{ owner: string; crd: string }>): { at: PlotCall; basket: Plant } {
  const at = plotCall(call);
  const basket = at.plot.plant;
  if (basket?.item.itemTypeName !== 'collector') throw new HttpError(404, 'This plot has no gift basket.');
  return { at, basket };
}

const secondsLeft = ({ restsUntil: rests }: Plant, now: number): number =>
  Math.max(Math.ceil((rests - now) / 1000), 0);

game.on('GET', '/user/:owner/plot/:crd/gifts', (call) => {
  const { at, basket } = basketAt(call);
  const { list } = gifts(basket);
  const own = at.owner === at.player;
  const open = !secondsLeft(basket, at.now);
  const view = ({ giftId, gifter, itemId, count, peeked, unwrapped }: Gift): object => ({
    giftId,
    gifter,
    ...((peeked || unwrapped) && { itemId, count }),
    canPeek: own && !open && !peeked,
    canUnwrap: own && open && !unwrapped,
    peeked: peeked && !unwrapped,
    unwrapped,
    canMove: own && unwrapped,
  });
  const timeRemainingTillOpening = secondsLeft(basket, at.now);
  return { gifts: page(call, list).map(view), totalGifts: list.length, timeRemainingTillOpening };
});

game.on('GET', '/user/:owner/plot/:crd/gift/:gift/:action', (call) => {
  const { at, basket } = basketAt(call);
  if (at.owner !== at.player) throw new HttpError(403, 'These gifts belong to another player.');
  const all = gifts(basket);
  const gift = all.list.find(({ giftId }) => giftId === call.params.gift);
  const { action } = call.params;
  if (!gift) return new Answer().problem('errorInvalidGIft');
  if (action === 'unwrap' && secondsLeft(basket, at.now)) return new Answer().problem('errorTooEarly');
  if (action === 'move' && !gift.unwrapped) return new Answer().problem('errorInvalidGIft');
  if (action === 'move') {
    addToBarn(at.player, gift.itemId, gift.count);
    all.list.splice(all.list.indexOf(gift), 1);
    return plotResponse(at);
  }
  if (action === 'peek') gift.peeked = true;
  else if (action === 'unwrap') gift.unwrapped = true;
  else throw new HttpError(404, 'Not found');
  const { giftId, itemId, count } = gift;
  return new Answer().misc({ giftItem: { _id: giftId, itemId, count, canMove: gift.unwrapped ? 1 : 0 } });
});

const feeFor = (player: Player): typeof FEE => {
  const part = isMember(player) ? 0.5 : 1;
  return { vc: FEE.vc * part, fc: FEE.fc * part, bb: FEE.bb * part };
};

game.on('GET', '/1/user/:owner/plot/:crd/giftItems', (call) => {
  const { at } = basketAt(call);
  const prices = { ...feeFor(at.player), origVC: FEE.vc, origBB: FEE.bb };
  return {
    items: { store: [...sentShelf(call.world, 1), ...sentShelf(call.world, 4)], inventory: [] },
    giftsGiven: givers(at.owner).filter((id) => id === at.player.userId).length,
    giftsReceived: givers(at.player).filter((id) => id === at.owner.userId).length,
    giftingFee: { prices, ...(isMember(at.player) && { discountedPricesFWB: 1 }) },
  };
});

/** The fee in barn bucks doubles with each item. In other currencies, it is charged per item. */
game.on('POST', '/1/user/:owner/plot/:crd/gift/:id', (call) => {
  const { at, basket } = basketAt(call);
  const { payType, giftPayType, quantity } = bodyFields(call);
  const count = Number(quantity);
  if (!(count >= 1 && count <= MAX_QUANTITY)) throw new HttpError(400, 'The quantity is missing or invalid.');
  const offer = findOffer(call.world, call.params.id);
  const feeCurrency = currencyOf(payType);
  const single = feeFor(at.player)[feeCurrency];
  const fee = { [feeCurrency]: feeCurrency === 'bb' ? single * 2 ** (count - 1) : single * count };
  buy(at.player, { offer, currency: currencyOf(giftPayType), count, fee }, () =>
    put(basket, at, offer.itemId, count),
  );
  return plotResponse(at);
});

function put(basket: Plant, { owner, player, crd }: PlotCall, itemId: ItemId, count: number): void {
  const gift = { giftId: newId(), gifter: player.userId, itemId, count, peeked: false, unwrapped: false };
  gifts(basket).list.push(gift);
  givers(owner).unshift(player.userId);
  if (owner === player) return;
  notifyOwner(owner, player, crd, 'gift');
  addFeed(owner, player, { feedType: 'giftedItem' }, owner.userId);
}

game.on('GET', '/user/:owner/gifters/:size', ({ world, params }) =>
  countHelpers(givers(farmOwner(world, params.owner)), Number(params.size)),
);
