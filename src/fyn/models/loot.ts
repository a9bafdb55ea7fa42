import { DAY } from '../../core/dates.ts';
import { farm } from '../api/endpoints/farm.ts';
import { ResponseCache } from './responseCache.ts';

/** Possible rewards for a harvest, a helping hand or a treat, by the name of the loot table. */
export const theLootTable = new ResponseCache('lootTable', DAY, farm.getLootTable);
