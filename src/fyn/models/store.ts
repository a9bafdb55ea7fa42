import { now } from '../../core/clock.ts';
import { MINUTE } from '../../core/dates.ts';
import type { Fail } from '../../core/http.ts';
import { Store } from '../../vod/cache.ts';
import type { GameError, ItemId, PayType, Prices, StoreCategory, StoreOffer } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { CREDITS_ONLY, getImageUrl } from '../pictures.ts';
import { statusFirst } from './answers.ts';

/** An offer of the store, ready to be shown. */
export interface StoreItem extends StoreOffer {
  itemImgUrl: string;
  soldOut: boolean;
  sale: boolean;
}

/** One way to pay. */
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
/** With what was made to the wish of players. */
const ALL: StoreCategory[] = [...COMMON, 13];

/** What the store sells, by category. */
class StoreSummary extends Store<Shelf> {
  constructor() {
    super('storeSummary', 'page');
  }

  get(category: StoreCategory, success: (shelf: Shelf) => void, fail: (error: GameError) => void): void {
    this.find(String(category), success, (_, error) => fail(error));
  }

  /** All offers that a test accepts, but for sales that are sold out. Without `fail`, what cannot be read offers nothing. */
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

  /** Offers of some items, by their ids or their string keys, those at the usual price first. */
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

  /** Reads shelves ahead, so that the store opens at once. */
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
  // Crop coins pay in place of credits: their own records say nothing new.
  const shown = offers.filter(({ payType }) => payType !== 'fc').map((offer) => readyToShow(offer, isSale));
  return { offers: shown, _expire: now() + (isSale ? 5 : 10) * MINUTE };
}

/** Completes an offer as the service sends it. One that names no stock is not limited. */
export function readyToShow(offer: StoreOffer, sale: boolean): StoreItem {
  const { unlimitedQty, qtyAvailable, buyPrice, bbsPrice } = offer;
  const soldOut = !unlimitedQty && qtyAvailable !== undefined && qtyAvailable <= 0;
  return { ...offer, buyPrice: buyPrice || bbsPrice, sale, soldOut, itemImgUrl: getImageUrl(offer) };
}

type Priced = Partial<
  Pick<StoreOffer, 'itemId' | 'prices' | 'bundles' | 'payType' | 'buyPrice' | 'vcPrice' | 'noCropCoin'>
>;

/** What one costs in each money. Older offers have one price, in barn bucks or in credits; crop coins pay the latter, too. */
export function pricesOf({ itemId, prices, payType, buyPrice, vcPrice, noCropCoin }: Priced): Prices {
  if (prices) return prices;
  if (buyPrice && payType !== 'vc') return { bb: buyPrice };
  const creditsOnly = payType || noCropCoin || itemId === CREDITS_ONLY;
  return { vc: vcPrice, fc: creditsOnly ? undefined : vcPrice };
}

/** What a price comes to for so many, less a discount in percent. Real money is neither multiplied nor discounted. */
export function amountFor(payType: PayType, price: number, quantity = 1, discount = 0): number {
  const whole = price * quantity;
  return payType === 'pp' ? price : Math.round(whole - whole * (discount / 100));
}

/** Crop coins in place of credits, where they pay. */
export const coinsFirst = (costs: readonly Cost[]): Cost[] =>
  costs.filter(({ payType }) => payType !== 'vc' || !costs.some((other) => other.payType === 'fc'));

/**
 * All ways to pay so many of an offer, with their discount: crop coins only where the player has enough of them. Older
 * offers have one price for both, and crop coins go first.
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
  // Older offers call barn bucks so.
  if (bb) costs.push(cost(offer.prices ? 'bb' : 'bbs', bb));
  if (inCoins && (fyn.user.cropCoins ?? 0) >= inCoins.amount) costs.push(inCoins);
  if (vc) costs.push(cost('vc', vc));
  if (pp) costs.push(cost('pp', pp));
  if (free !== undefined) costs.push({ payType: 'free', amount: 0 });
  return offer.prices ? costs : coinsFirst(costs);
}
