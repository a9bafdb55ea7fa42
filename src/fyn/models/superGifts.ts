import { HOUR } from '../../core/dates.ts';
import { gifts } from '../api/endpoints/gifts.ts';
import { ResponseCache } from './responseCache.ts';

/** A player's progress towards the next super gift, for each kind of harvest. */
export const theSuperGift = new ResponseCache('sgift', HOUR, gifts.getSuperGifts);

const CYCLE = 20;

/** Returns the progress towards the next super gift, and how many harvests it takes. */
export const sGiftProgress = (total: number, cycle = CYCLE): { count: number; cycle: number } => ({
  count: total % (cycle || CYCLE),
  cycle: cycle || CYCLE,
});
