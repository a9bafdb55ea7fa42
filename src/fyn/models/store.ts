import { now } from '../../core/clock.ts';
import { MINUTE } from '../../core/dates.ts';
import type { Fail } from '../../core/http.ts';
import { BaseCache } from '../../vod/cache.ts';
import type { GameError, ItemId, PayType, Prices, StoreCategory, StoreOffer } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { CREDITS_ONLY, getImageUrl } from '../pictures.ts';
import { statusFirst } from './responseCache.ts';

/** An offer of the store, ready to be shown. */
export interface StoreItem extends StoreOffer {
  itemImgUrl: string;
  soldOut: boolean;
  sale: boolean;
}

/** A price in one currency. */
export interface Cost {
  payType: PayType;
  amount: number;
}

export interface Shelf {
  offers: StoreItem[];
  /** When the next sale starts. */
  nextSaleTime?: number;
  _expire: number;
}

export const SALES: StoreCategory = 5;
const COMMON: StoreCategory[] = [SALES, 1, 2, 3, 4, 8];
/** Includes items that were made at the request of players. */
const ALL: StoreCategory[] = [...COMMON, 13];

/** The offers of the store, by category. */
class StoreSummary extends BaseCache<Shelf> {
  constructor() {
    super('storeSummary', 'page');
  }

  get(category: StoreCategory, success: (shelf: Shelf) => void, fail: (error: GameError) => void): void {
    this.find(String(category), success, (_, error) => fail(error));
  }

  /**
   * Returns all offers that `accepts` allows, except sales that are sold out. Without `fail`, an error leads to an
   * empty list.
   */
  search(
    accepts: (offer: StoreItem) => boolean,
    callback: (offers: StoreItem[]) => void,
    fail: (error: GameError) => void = () => callback([]),
    categories = COMMON,
  ): void {
    this.findAll(
      categories.map(String),
      (found) => {
        const all = categories.flatMap((category) => found[category]?.offers ?? []);
        callback(all.filter((offer) => !(offer.sale && offer.soldOut) && accepts(offer)));
      },
      (_, error) => fail(error),
    );
  }

  /** Returns the offers for some items, by id or string key. Those at the regular price come first. */
  byItems(wanted: readonly (ItemId | string)[], callback: (offers: StoreItem[]) => void): void {
    const items = new Set(wanted.map(String));
    this.search(
      ({ itemId, itemStringKey }) => items.has(String(itemId)) || items.has(itemStringKey),
      (offers) =>
        callback(offers.toSorted((a, b) => Number(Boolean(a.specialId)) - Number(Boolean(b.specialId)))),
      undefined,
      ALL,
    );
  }

  /** Loads categories in advance, so that the store opens at once. */
  preload(categories = COMMON): void {
    const nothing = (): void => {};
    this.findAll(categories.map(String), nothing, nothing);
  }

  protected override fetch(category: string, success: (shelf: Shelf) => void, fail: Fail): void {
    this.fetchBatch([category], (found) => success(found[category] ?? construct([], false)), fail);
  }

  protected override fetchBatch(
    categories: string[],
    success: (found: Record<string, Shelf>) => void,
    fail: Fail,
  ): void {
    fyn.api.getShopSummary(
      categories.map((id) => Number(id) as StoreCategory),
      ({ shopItems, nextSalesTime }) => {
        const entries = Object.entries(shopItems).map(([id, offers = []]) => {
          const isSale = Number(id) === SALES;
          return [id, { ...construct(offers, isSale), nextSaleTime: isSale ? nextSalesTime : undefined }];
        });
        success(Object.fromEntries(entries));
      },
      statusFirst(fail),
    );
  }
}
export const theStoreSummary = new StoreSummary();

function construct(offers: StoreOffer[], isSale: boolean): Shelf {
  // Crop coins can replace credits, so their separate offers are duplicates.
  const shown = offers.filter(({ payType }) => payType !== 'fc').map((offer) => readyToShow(offer, isSale));
  return { offers: shown, _expire: now() + (isSale ? 5 : 10) * MINUTE };
}

/** Prepares an offer from the service for display. An offer without stock information is unlimited. */
export function readyToShow(offer: StoreOffer, sale: boolean): StoreItem {
  const { unlimitedQty, qtyAvailable, buyPrice, bbsPrice } = offer;
  const soldOut = !unlimitedQty && qtyAvailable !== undefined && qtyAvailable <= 0;
  return { ...offer, buyPrice: buyPrice || bbsPrice, sale, soldOut, itemImgUrl: getImageUrl(offer) };
}

type Priced = Partial<
  Pick<StoreOffer, 'itemId' | 'prices' | 'bundles' | 'payType' | 'buyPrice' | 'vcPrice' | 'noCropCoin'>
>;

/**
 * Returns the price of one item in each currency. Older offers have a single price, in barn bucks or in credits, and
 * crop coins can replace credits.
 */
export function pricesOf({ itemId, prices, payType, buyPrice, vcPrice, noCropCoin }: Priced): Prices {
  if (prices) return prices;
  if (buyPrice && payType !== 'vc') return { bb: buyPrice };
  const creditsOnly = payType || noCropCoin || itemId === CREDITS_ONLY;
  return { vc: vcPrice, fc: creditsOnly ? undefined : vcPrice };
}

/**
 * Returns the price of a quantity, less a discount in percent. Prices in real money are neither multiplied nor
 * discounted.
 */
export function amountFor(payType: PayType, price: number, quantity = 1, discount = 0): number {
  const whole = price * quantity;
  return payType === 'pp' ? price : Math.round(whole - whole * (discount / 100));
}

/** Removes the price in credits if there is one in crop coins. */
export const coinsFirst = (costs: readonly Cost[]): Cost[] =>
  costs.filter(({ payType }) => payType !== 'vc' || !costs.some((other) => other.payType === 'fc'));

/**
 * Returns all ways to pay for a quantity of an offer, including discounts. Crop coins are included only if the player
 * has enough of them. In older offers, they replace credits.
 */
export function costsOf(offer: Priced, quantity = 1): Cost[] {
  const { bb, fc, vc, pp, free } = pricesOf(offer);
  const discount = offer.bundles?.[fyn.user.isVIP ? 'vip' : 'reg']?.[quantity]?.discount;
  const cost = (payType: PayType, price: number): Cost => ({
    payType,
    amount: amountFor(payType, price, quantity, discount),
  });
  const inCoins = fc && cost('fc', fc);
  const costs: Cost[] = [];
  // Older offers use another code for barn bucks.
  if (bb) costs.push(cost(offer.prices ? 'bb' : 'bbs', bb));
  if (inCoins && (fyn.user.cropCoins ?? 0) >= inCoins.amount) costs.push(inCoins);
  if (vc) costs.push(cost('vc', vc));
  if (pp) costs.push(cost('pp', pp));
  if (free !== undefined) costs.push({ payType: 'free', amount: 0 });
  return offer.prices ? costs : coinsFirst(costs);
}
