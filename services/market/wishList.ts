/*
 * Keeps a list of wanted items for each player. Anyone's list can be read page by page, but adding
 * and removing work on the caller's own.
 */
import type { ItemId } from '../../src/fyn/api/records.ts';
import { game } from '../game/service.ts';
import { itemById } from '../items/catalogue.ts';
import { type Player, players } from '../people/player.ts';
import { bodyFields, currentPlayer, found, HttpError, page } from '../server/router.ts';
import { stateOf } from '../server/world.ts';

/** Wish lists, which friends can read. */

interface Wish {
  slotId: number;
  itemId: ItemId;
  qty: number;
}

/**
 * `next` only grows, so the number of a removed wish is not given out again and a late removal
 * cannot hit another wish.
 */
const wishes = stateOf((_: Player) => ({ slots: [] as Wish[], next: 1 }));

game.on('GET', '/1/wishlist/user/:owner', (call) => ({
  slots: page(call, wishes(found(players(call.world).get(call.params.owner))).slots),
}));
game.on('PUT', '/1/wishlist', (call) => {
  const mine = wishes(currentPlayer(call));
  const { itemId, qty } = bodyFields(call);
  const wish = { slotId: mine.next++, itemId: found(itemById(Number(itemId))).itemId, qty: Number(qty ?? 1) };
  // New wishes go to the front, so the first page shows the newest.
  mine.slots.unshift(wish);
  return wish;
});
game.on('DELETE', '/1/wishlist/:slot', (call) => {
  const mine = wishes(currentPlayer(call));
  const gone = mine.slots.find(({ slotId }) => String(slotId) === call.params.slot);
  if (!gone) throw new HttpError(404, 'This is no longer on the list.', { name: 'ItemNotInWishList' });
  mine.slots = mine.slots.filter((wish) => wish !== gone);
  return {};
});
