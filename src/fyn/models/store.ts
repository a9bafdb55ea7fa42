import { now } from '../../core/clock.ts';
import { HOUR, MINUTE } from '../../core/dates.ts';
import type { Fail } from '../../core/http.ts';
import { Store } from '../../vod/cache.ts';
import type { GameError, ItemId, PayType, StoreCategory, StoreOffer } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { getImageUrl } from '../ui/pictures.ts';

/** An offer of the store, ready to be shown. */
export interface StoreItem extends StoreOffer {
  itemImgUrl: string;
  soldOut: boolean;
  endSoon: boolean;
  sale: boolean;
}

/** One way to pay. */
export interface Cost {
  payType: PayType;
  amount: number;
}

interface Entry {
  offers: StoreItem[];
  /** When the next sale starts. */
  nextSaleTime?: number;
  _expire: number;
}

const SALES: StoreCategory = 5;
const SEARCHED: StoreCategory[] = [SALES, 1, 2, 3, 4, 8];

/** What the store sells, by category. */
class StoreSummary extends Store<Entry> {
  constructor() {
    super('storeSummary', 'page');
  }

  get(category: StoreCategory, success: (entry: Entry) => void, fail: (error: GameError) => void): void {
    this.find(String(category), success, (_, error) => fail(error));
  }

  /** All offers that a test accepts, but for sales that are sold out. What cannot be read offers nothing. */
  search(accepts: (offer: StoreItem) => boolean, callback: (offers: StoreItem[]) => void): void {
    this.findAll(
      SEARCHED.map(String),
      (found) => {
        const all = SEARCHED.flatMap((category) => found[category]?.offers ?? []);
        callback(all.filter((offer) => !(offer.sale && offer.soldOut) && accepts(offer)));
      },
      () => callback([]),
    );
  }

  /** Offers of some items, those at the usual price first. */
  byItems(itemIds: readonly ItemId[], callback: (offers: StoreItem[]) => void): void {
    this.search(
      ({ itemId }) => itemIds.includes(itemId),
      (offers) =>
        callback(offers.toSorted((a, b) => Number(Boolean(a.specialId)) - Number(Boolean(b.specialId)))),
    );
  }

  /** Reads the catalogue ahead, so that the store opens at once. */
  preload(): void {
    this.search(
      () => false,
      () => {},
    );
  }

  protected override fetch(category: string, success: (entry: Entry) => void, fail: Fail): void {
    this.fetchBatch([category], (found) => success(found[category] ?? construct([], false)), fail);
  }

  protected override fetchBatch(
    categories: string[],
    success: (found: Record<string, Entry>) => void,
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
      (error) => fail(error.status ?? 0, error),
    );
  }
}
export const theStoreSummary = new StoreSummary();

function construct(offers: StoreOffer[], isSale: boolean): Entry {
  // Crop coins pay in place of credits: their own records say nothing new.
  const shown = offers.filter(({ payType }) => payType !== 'fc').map((offer) => readyToShow(offer, isSale));
  return { offers: shown, _expire: now() + (isSale ? 5 : 10) * MINUTE };
}

/** Completes an offer as the service sends it. */
export function readyToShow(offer: StoreOffer, sale: boolean): StoreItem {
  const soldOut = !offer.unlimitedQty && (offer.qtyAvailable ?? 0) <= 0;
  const endSoon = !soldOut && Boolean(offer.activeEnd && offer.activeEnd * 1000 - now() < HOUR);
  return { ...offer, sale, soldOut, endSoon, itemImgUrl: getImageUrl(offer) };
}

type Priced = Partial<Pick<StoreOffer, 'prices' | 'payType' | 'buyPrice' | 'vcPrice' | 'noCropCoin'>>;

/** What pays an offer. Crop coins come in place of credits where the player has enough of them. */
export function costsOf({ prices, payType, buyPrice, vcPrice, noCropCoin }: Priced): Cost[] {
  const coins = fyn.user.cropCoins ?? 0;
  if (!prices) {
    if (buyPrice && payType !== 'vc') return [{ payType: 'bbs', amount: buyPrice }];
    if (!vcPrice) return [];
    const coinsPay = !payType && !noCropCoin && coins >= vcPrice;
    return [{ payType: coinsPay ? 'fc' : 'vc', amount: vcPrice }];
  }
  const { bb, fc, vc, pp } = prices;
  const withCoins = fc && coins >= fc;
  const costs: Cost[] = [];
  if (bb) costs.push({ payType: 'bb', amount: bb });
  if (withCoins) costs.push({ payType: 'fc', amount: fc });
  else if (vc) costs.push({ payType: 'vc', amount: vc });
  if (pp) costs.push({ payType: 'pp', amount: pp });
  return costs;
}
