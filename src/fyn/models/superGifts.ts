import { HOUR } from '../../core/dates.ts';
import { gifts } from '../api/endpoints/gifts.ts';
import { Answers } from './answers.ts';

/** How far each kind of harvest is towards a player's next super gift. */
export const theSuperGift = new Answers('sgift', HOUR, gifts.getSuperGifts);

const CYCLE = 20;

/** Where a kind of harvest stands on its way to a super gift, and how long that way is. */
export const sGiftProgress = (total: number, cycle = CYCLE): { count: number; cycle: number } => ({
  count: total % (cycle || CYCLE),
  cycle: cycle || CYCLE,
});
