import { type Path, path } from '../../../core/path.ts';
import type {
  ActionReply,
  GamesId,
  ItemId,
  Milliseconds,
  PayType,
  ShopReply,
  StoreCategory,
} from '../records.ts';
import { bought, free, get, list, withDefaults } from '../request.ts';
import type { PageOptions } from './farm.ts';
import type { PaymentReply } from './payments.ts';

/** A pack of credits that the player can buy. */
export interface PricePoint {
  purchaseKey: string;
  /** Number of credits. */
  points: number;
  platform?: 'ios' | 'android';
  carrier?: string;
  currency?: string;
  net?: number;
  exactPrice?: string;
  /** The carrier's price, and instructions for carriers that take orders by text message. */
  finalPrice?: string;
  instruction?: string;
}

/** Extras that come with a pack of credits. The id is in one of two fields. */
export interface Promotion {
  _id: string;
  id?: string;
  items?: { itemId: ItemId; count: number }[];
  name?: string;
  endTime?: Milliseconds;
  properties?: {
    default?: 0 | 1;
    exclusive?: 0 | 1;
    dailyVipSpecial?: 0 | 1;
    isStartupPackage?: 0 | 1;
    /** Included from the first refill on, instead of the second. */
    ignoreAutoLoad?: 0 | 1;
  };
}

/** The promotions of a channel, by purchase key. */
export type Promotions = Record<string, Promotion | Promotion[]>;

/** The purchase keys of today's special offer and the next one. */
export interface DailySpecial {
  cur: string;
  next: string;
}

/** A payment agreement, which allows charges without a confirmation. */
export interface PreApproval {
  _id: string;
  status: 'PENDING' | 'ACTIVE' | 'CANCELED';
  cur_payments: number;
  max_amount_per_payment: number;
}

export interface CropCoinEntry {
  amount: number;
  created?: number | string;
  updated?: number | string;
  context: string;
  memo?: { itemId?: ItemId; qty?: number; quantity?: number; targetItemId?: ItemId };
}

export interface SubscriptionRecord {
  id: string;
  /** Such as PENDING, ACTIVE, CANCELED or FAILED. */
  status?: string;
  priceId?: string;
  price?: number;
  platform?: string;
  userId?: GamesId;
  payerId?: GamesId;
  createdAt?: string;
  nextBillAt?: string;
  /** Number of failed attempts to charge the player. */
  numRetries?: number;
  billingAgreementId?: string;
}

export interface SubscriptionPrice {
  id: string;
  price: number;
  billPeriod: 'month' | 'year';
}

/** Either an item, or a picture with a text. */
export interface VipBenefit {
  itemId?: ItemId;
  count?: number;
  imageKey?: string;
  stringKey?: string;
}

export interface SubscriptionOffers {
  subscriptions?: SubscriptionRecord[];
  pricelist: SubscriptionPrice[];
  /** VIP time without a subscription. `subscriptionDuration` is in months. */
  giftItems?: { key: string; itemId: ItemId; subscriptionDuration: number }[];
  /** Subscriptions that the player pays for others. */
  gifts?: SubscriptionRecord[];
  /** Rewards for each payment. */
  rewards?: { vc?: number; items?: { itemId: ItemId; count: number }[] };
  benefits?: VipBenefit[];
}

export type SubscriptionGroup = 'vip' | 'loot';

const reference = (key: string): Path => path`/1/paypal/ec/reference/${key}`;
export const playerReference = (userId: GamesId): Path => path`/1/paypal/ec/reference/user/${userId}`;

/** Buying: items, credits and subscriptions. */
export const store = {
  getShopSummary: (categories: readonly StoreCategory[]) =>
    withDefaults(get<ShopReply>(path`/fynapi/1/shop/${categories}`), { shopItems: {} }),
  doBuyItem: (itemId: ItemId | string, quantity: number, payType: PayType) =>
    bought.post<ActionReply>(path`/fynapi/1/shop/${itemId}/buy/${quantity}`, { payType }),
  /** With `refresh`, the player pays for a new selection. */
  getPersonalSales: (refresh: boolean) =>
    (refresh ? bought.get : get)<ActionReply>(path`/fynapi/1/personalStore/items`, {
      refresh: refresh ? 1 : 0,
    }),
  doBuyPersonalSalesItem: (itemId: ItemId | string) =>
    bought.post<ActionReply>(path`/fynapi/1/personalStore/${itemId}/buy`),

  getSubscription: (type: string, group: SubscriptionGroup, userId?: GamesId) =>
    withDefaults(get<SubscriptionOffers>(path`/fynapi/1/subscription`, { type, group, userId }), {
      pricelist: [],
    }),
  checkForSubscription: (userId: GamesId) =>
    list<SubscriptionRecord>(path`/fynapi/1/user/${userId}/subscription`),
  /** Reports a subscription that was bought in the phone's own store. */
  tellSubscription: (key: string) => free.post<unknown>(path`/fynapi/1/subscription/${key}`),
  cancelSubscription: (id: string) => free.del(path`/fynapi/1/subscription/${id}`),

  getPricepoints: (platform: string) =>
    list<PricePoint>(
      platform === 'iab' || platform === 'paypal'
        ? path`/fynapi/1/pricepoints/${platform}/us`
        : path`/1/pricepoints/${platform}`,
    ),
  getPromos: (category: string) => get<Promotions>(path`/fynapi/1/promo/category/${category}`),
  getPromoByIds: (ids: readonly string[]) => list<Promotion>(path`/fynapi/1/promo/${ids}`),
  getDailySpecial: () =>
    withDefaults(
      get<{ vip: Partial<Record<'iab' | 'paypal', DailySpecial>> }>(path`/fynapi/1/dailySpecials`),
      {
        vip: {},
      },
    ),
  getUserPreApproval: (userId: GamesId) => list<PreApproval>(playerReference(userId)),
  getPreApproval: (key: string) => get<PreApproval>(reference(key)),
  /** Returns the page where the player confirms the agreement, or an error if it is too late. */
  patchPreApproval: (key: string) => free.patch<PaymentReply>(reference(key)),
  cancelPreApproval: (key: string) => free.del<PaymentReply>(reference(key)),
  getCCHistory: (userId: GamesId, page: PageOptions) =>
    list<CropCoinEntry>(path`/fynapi/1/user/${userId}/fcLog`, page),
  getRemainingApplixirAds: (userId: GamesId) =>
    get<{ remaining: number }>(path`/fynapi/1/applixir/${userId}/remaining`),
  getRemainingUnityAds: (userId: GamesId) =>
    get<{ remaining: number }>(path`/fynapi/1/unityAds/${userId}/remaining`),
};
