/*
 * Offers a fixed list of items for vc and remembers, for each world, who has received them. A
 * purchase adds its receiver to owners, which the provenance route reads back.
 */
import type { ItemId } from '../../src/fyn/api/records.ts';
import { addToBarn } from '../barn/barn.ts';
import { farmOwner } from '../farms/farm.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { addMoney, sellTo } from '../money/purse.ts';
import { currentPlayer, found } from '../server/router.ts';
import { stateOf, type World } from '../server/world.ts';
import { offerOf } from '../store/offers.ts';
import { itemById, itemNamed } from './catalogue.ts';

/** Items that were designed for players. For limited editions, everyone can see who owns one. */

const CUSTOMS = [
  { key: 'SilverApple', vcPrice: 25, customType: 'limited' },
  { key: 'PurpleCarrot', vcPrice: 5, customType: 'open' },
];

/**
 * Each purchase adds an entry, so somebody who receives an item twice is listed twice.
 */
const owners = stateOf((_: World) => new Map<ItemId, string[]>());

// JSON leaves out undefined fields, so the usual prices and bundles do not show beside vcPrice.
game.on('GET', '/1/customs', () =>
  CUSTOMS.map(({ key, vcPrice, customType }) => ({
    ...offerOf(itemNamed(key)),
    prices: undefined,
    bundles: undefined,
    vcPrice,
    customType,
  })),
);
game.on('POST', '/1/user/:owner/customs/:item', (call) => {
  const player = currentPlayer(call);
  const receiver = farmOwner(call.world, call.params.owner);
  const { itemId, itemStringKey } = found(itemById(call.params.item));
  // The price comes from CUSTOMS, and other catalogue items stop here.
  const { vcPrice } = found(CUSTOMS.find(({ key }) => key === itemStringKey));
  // The one who asks pays, and the farm's owner receives. If this throws, no owner is recorded.
  sellTo(player, 'vc', vcPrice, () => addToBarn(receiver, itemId, 1));
  const known = owners(call.world);
  known.set(itemId, [...(known.get(itemId) ?? []), receiver.userId]);
  return addMoney(new Answer().misc({ inventoryModified: 1 }), player);
});
game.on('GET', '/1/custom/provenance/:item', ({ world, params }) => ({
  owners: (owners(world).get(Number(params.item)) ?? []).map((userId) => ({ userId })),
}));
