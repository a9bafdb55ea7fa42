import type { ItemRecord } from '../../src/fyn/api/records.ts';
import { game } from '../game/service.ts';
import { ids } from '../ground/router.ts';
import { findByKey, ITEMS, itemById, itemNamed } from './catalogue.ts';
import { useables } from './uses.ts';

/** The catalogue, as far as a client asks for it. Unknown items are left out. */

game.on('GET', '/2/item/id/:ids', ({ params }) => ids(params.ids).flatMap((id) => itemById(id) ?? []));
game.on('GET', '/2/item/key/:keys', ({ params }) => ids(params.keys).flatMap((key) => findByKey(key) ?? []));
game.on('GET', '/2/item/type/:type', ({ params }) =>
  ITEMS.filter(({ itemTypeName }) => itemTypeName === params.type),
);
game.on('GET', '/2/item/search/:word', ({ params, query }) => {
  const word = params.word.toLowerCase();
  const plain = (item: ItemRecord): boolean => query.get('excludeHeirloom') !== '1' || !item.rarity;
  return ITEMS.filter((item) => item.itemName.toLowerCase().includes(word) && plain(item));
});
game.on('GET', '/2/item/useables', () => useables((key) => itemNamed(key).itemId));
