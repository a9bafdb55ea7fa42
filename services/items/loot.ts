import type { ItemRecord } from '../../src/fyn/api/records.ts';
import { game } from '../game/service.ts';
import { found } from '../server/router.ts';
import { ITEMS, itemById } from './catalogue.ts';

/** Returns what a harvest can contain, with the probabilities in percent. */
game.on('GET', '/lootTable/:name', ({ params }) => {
  const item = found(ITEMS.find(({ lootTables }) => lootTables?.harvest === params.name));
  const { spawn = 0, percentage = 0 } = item.heirloom ?? {};
  const usual = itemById(item.produces ?? item.itemId) ?? item;
  const rare = itemById(spawn);
  const row = (one: ItemRecord, chance: number): object => ({ ...one, percentage: chance });
  return [row(usual, 100), ...(rare ? [row(rare, percentage)] : [])];
});
