import type { ItemRecord } from '../../src/fyn/api/records.ts';
import { game } from '../game/service.ts';
import { ids } from '../server/router.ts';
import { findByKey, ITEMS, itemById, itemNamed } from './catalogue.ts';
import { nameOf } from './names.ts';
import { useables } from './uses.ts';

/** These entries have IDs like items, but players cannot own them. */
const TASKS = ['trophyQuest', 'trophyCategory'];

/** Returns items of the catalogue. Leaves out unknown ones. */

game.on('GET', '/2/item/id/:ids', ({ params }) => ids(params.ids).flatMap((id) => itemById(id) ?? []));
game.on('GET', '/2/item/key/:keys', ({ params }) => ids(params.keys).flatMap((key) => findByKey(key) ?? []));
game.on('GET', '/2/item/type/:type', ({ params }) =>
  ITEMS.filter(({ itemTypeName }) => itemTypeName === params.type),
);
game.on('GET', '/2/item/search/:word', ({ params, query }) => {
  const word = params.word.toLowerCase();
  const plain = (item: ItemRecord): boolean => query.get('excludeHeirloom') !== '1' || !item.rarity;
  const isCalled = ({ itemName, itemStringKey }: ItemRecord): boolean =>
    [itemName, nameOf(itemStringKey, query.get('lang') ?? undefined)].some((name) =>
      name.toLowerCase().includes(word),
    );
  return ITEMS.filter((item) => !TASKS.includes(item.itemTypeName) && plain(item) && isCalled(item));
});
game.on('GET', '/2/item/useables', () => useables((key) => itemNamed(key).itemId));
