import { DAY, MINUTE } from '../../core/dates.ts';
import { store } from '../api/endpoints/store.ts';
import { Answers } from './answers.ts';

/** What credits cost, by the way in which they are paid: "iab", "paypal", or the player's id for their phone bill. */
export const thePricePoint = new Answers('pricePoint', 7 * DAY, store.getPricepoints);

/** What comes with credits now. */
export const thePromos = new Answers('promos', 10 * MINUTE, store.getPromos);
