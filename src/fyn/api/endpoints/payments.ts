import { path } from '../../../core/path.ts';
import { withQuery } from '../../../core/url.ts';
import type { Transaction } from '../../../vod/user/payments.ts';
import type { PaymentMethod } from '../pendingPayments.ts';
import type { GamesId, ItemId } from '../records.ts';
import { type Request, requestsWithCost } from '../request.ts';
import { playerReference, type SubscriptionRecord } from './store.ts';

export interface PreApprovalOrder {
  secondary_id: string;
  starting_date: string;
  ending_date: string;
  return_url: string;
  cancel_url: string;
  memo: string;
  max: number;
}

export interface PaymentOrder {
  pk: string;
  pId?: string;
  token?: string;
  redirect?: string;
}

/** The page where the payment continues, or the reason why it was refused. */
export interface PaymentReply {
  redirect?: string;
  status?: string;
  msg?: string;
}

/**
 * Everything that charges real money, or leads to a payment page. These requests are not sent while another payment of
 * the player is pending.
 */
export const payments = {
  /** With the token of a payment agreement, the player is charged at once. */
  payNow: (userId: GamesId, order: PaymentOrder) =>
    requestsWithCost(order.token ? 'refill' : 'pack').post<PaymentReply>(
      path`/fynapi/1/paypal/${userId}`,
      order,
    ),
  /** The startup offer, with all gifts for new players. */
  payForStart: (userId: GamesId, order: { itemRef: string; redirect?: string }) =>
    requestsWithCost('pack').post<unknown>(path`/2/paypal/${userId}`, order),
  payByPhone: (
    userId: GamesId,
    order: { oneClick: 1; purchaseKey: string; redirect: string; languageId: string },
  ) => requestsWithCost('bill').post<Transaction>(path`/1/transactions/${userId}`, order),
  startPreApproval: (userId: GamesId, order: PreApprovalOrder) =>
    requestsWithCost('agreement').post<PaymentReply>(playerReference(userId), order),
  startSubscription: (key: string, payload?: object, userId?: GamesId) =>
    requestsWithCost('agreement').post<PaymentReply>(
      withQuery(path`/fynapi/1/subscription/${key}`, { userId }),
      payload,
    ),
  changeSubscription: (id: string, payload: { priceId: string }) =>
    requestsWithCost('agreement').post<{ data: SubscriptionRecord }>(
      path`/fynapi/1/subscription/${id}/change`,
      payload,
    ),
  /** Pays for a single month. Without a target, the player gets it themselves. */
  giftSubscription: (targetId: GamesId | undefined, itemId: ItemId | string) =>
    requestsWithCost('month').post<{ stringKey: string }>(
      path`/fynapi/1/subscription/purchase/${itemId}`,
      targetId ? { targetId } : {},
    ),
} satisfies Record<string, (...args: never[]) => Request<unknown> & { cost: PaymentMethod }>;
