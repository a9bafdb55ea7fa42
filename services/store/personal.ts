import type { StoreOffer } from '../../src/fyn/api/records.ts';
import { addBarn, addToBarn } from '../barn/barn.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { ITEMS } from '../items/catalogue.ts';
import { isForPortal } from '../items/lands.ts';
import { addMoney, coinsOrCredits, sellTo } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { currentPlayer, found } from '../server/router.ts';
import { stateOf } from '../server/world.ts';
import { buy, offerOf } from './offers.ts';

/** Personal offers for each player. They change every day, or immediately for a fee. */

const AT_ONCE = 4;
const FEE = 1;

const deals = stateOf((_: Player) => ({ day: 0, turn: 0, offers: new Map<string, StoreOffer>() }));

function today(player: Player): Map<string, StoreOffer> {
  const mine = deals(player);
  const day = player.world.day();
  if (mine.day !== day) Object.assign(mine, { day, offers: draw(day + mine.turn) });
  return mine.offers;
}

function draw(turn: number): Map<string, StoreOffer> {
  const candidates = ITEMS.filter(
    ({ itemTypeName, buyPrice, landRequiredIds }) =>
      buyPrice && ['crop', 'tree'].includes(itemTypeName) && !isForPortal(landRequiredIds),
  );
  const drawn = Array.from(
    { length: AT_ONCE },
    (_, i) => candidates[(turn * AT_ONCE + i * 7) % candidates.length],
  );
  return new Map(
    drawn.flatMap((item) => {
      if (!item) return [];
      const prices = { bb: Math.ceil((item.buyPrice ?? 1) * 0.6) };
      return [[String(item.itemId), { ...offerOf(item), prices, bundles: undefined }]];
    }),
  );
}

game.on('GET', '/1/personalStore/items', (call) => {
  const player = currentPlayer(call);
  const mine = deals(player);
  const answer = new Answer();
  today(player);
  if (call.query.get('refresh') === '1') {
    const currency = coinsOrCredits(player, FEE);
    sellTo(player, currency, FEE, () => {
      mine.turn++;
      mine.offers = draw(mine.day + mine.turn);
    });
    answer.misc({ monetaryChange: { [currency]: FEE } });
  }
  const items = Object.fromEntries(mine.offers);
  return addMoney(answer.misc({ personalizedStoreItems: { items, refreshPrice: { vcPrice: FEE } } }), player);
});

/** Each personal offer can be bought only once. */
game.on('POST', '/1/personalStore/:id/buy', (call) => {
  const player = currentPlayer(call);
  const { id } = call.params;
  const offer = found(today(player).get(id));
  buy(player, { offer, currency: 'bb', count: 1 }, () => addToBarn(player, offer.itemId, 1));
  today(player).delete(id);
  return addBarn(addMoney(new Answer(), player), player);
});
