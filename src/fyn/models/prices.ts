import { DAY, MINUTE } from '../../core/dates.ts';
import { GC } from '../../core/gc.ts';
import { type PricePoint, store } from '../api/endpoints/store.ts';
import { shaped } from '../api/request.ts';
import { Answers } from './answers.ts';

/**
 * What credits cost, by the way in which they are paid: "iab", "paypal", or the player's id for their phone bill. The
 * smallest pack comes first.
 */
export const thePricePoint = new Answers('pricePoint', 7 * DAY, (channel: string) =>
  shaped(store.getPricepoints(channel), (points) =>
    points.filter((point) => channel !== 'iab' || fitsDevice(point)).toSorted((a, b) => a.points - b.points),
  ),
);

/** Each maker of phones has a store of its own. */
const fitsDevice = ({ platform }: PricePoint): boolean => platform === (GC.apple ? 'ios' : 'android');

/** What comes with credits now. */
export const thePromos = new Answers('promos', 10 * MINUTE, store.getPromos);
