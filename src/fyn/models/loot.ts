import { DAY } from '../../core/dates.ts';
import { farm } from '../api/endpoints/farm.ts';
import { shaped } from '../api/request.ts';
import { Answers } from './answers.ts';
import { toItem } from './items.ts';

/** What a harvest, a helping hand or a treat can bring, by the name of its table. */
export const theLootTable = new Answers('lootTable', DAY, (name: string) =>
  shaped(farm.getLootTable(name), (rows) => rows.map(toItem)),
);
