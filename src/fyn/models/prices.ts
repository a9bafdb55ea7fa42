import { DAY, MINUTE } from '../../core/dates.ts';
import { GC } from '../../core/gc.ts';
import type { Fail, Ok } from '../../core/http.ts';
import { BaseCache } from '../../vod/cache.ts';
import { type PricePoint, store } from '../api/endpoints/store.ts';
import { mapResponse } from '../api/request.ts';
import { ResponseCache } from './responseCache.ts';

/**
 * Packs of credits by payment channel: "iab", "paypal", or the player's id for their phone bill. The smallest pack
 * comes first.
 */
export const thePricePoint = new ResponseCache('pricePoint', 7 * DAY, (channel: string) =>
  mapResponse(store.getPricepoints(channel), (points) =>
    points.filter((point) => channel !== 'iab' || fitsDevice(point)).toSorted((a, b) => a.points - b.points),
  ),
);

/** Apple and Android devices have different stores. */
const fitsDevice = ({ platform }: PricePoint): boolean => platform === (GC.apple ? 'ios' : 'android');

/** Current promotions for packs of credits. */
export const thePromos = new ResponseCache('promos', 10 * MINUTE, store.getPromos);

/** Promotions by id, for items that belong to them. */
export const theNamedPromos = new ResponseCache('namedPromos', 10 * MINUTE, store.getPromoByIds);

/**
 * The price list of the phone's store. It is always empty, because the store shows its prices itself when the player
 * pays.
 */
class Prices extends BaseCache<PricePoint[]> {
  constructor() {
    super('prices', 'page');
  }

  get(success: Ok<PricePoint[]>, fail: Fail): void {
    this.find('_', success, fail);
  }

  protected override fetch(_key: string, success: Ok<PricePoint[]>): void {
    success([]);
  }
}
export const thePrices = new Prices();
