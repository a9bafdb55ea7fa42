import { DAY } from '../../core/dates.ts';
import { farm } from '../api/endpoints/farm.ts';
import { Answers } from './answers.ts';

/** What a harvest, a helping hand or a treat can bring, by the name of its table. */
export const theLootTable = new Answers('lootTable', DAY, farm.getLootTable);
