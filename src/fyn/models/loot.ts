import { DAY } from '../../core/dates.ts';
import { farm } from '../api/endpoints/farm.ts';
import { Answers } from './answers.ts';

/** Possible rewards for a harvest, a helping hand or a treat, by the name of the loot table. */
export const theLootTable = new Answers('lootTable', DAY, farm.getLootTable);
