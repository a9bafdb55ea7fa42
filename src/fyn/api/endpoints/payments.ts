import { path } from '../../../core/path.ts';
import { withQuery } from '../../../core/url.ts';
import type { Transaction } from '../../../vod/user/payments.ts';
import type { Way } from '../paymentNotes.ts';
import type { GamesId, ItemId } from '../records.ts';
import { type Request, taking } from '../request.ts';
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

/** Where a payment goes on, or why it does not. */
export interface PaymentReply {
  redirect?: string;
  status?: string;
  msg?: string;
}

/**
 * All that charges players real money, or leads to where they pay. None of it leaves while another payment of the player
 * is under way.
 */
export const payments = {
  /** Charged at once where the order brings the token of an agreement. */
  payNow: (userId: GamesId, order: PaymentOrder) =>
    taking(order.token ? 'refill' : 'pack').post<PaymentReply>(path`/fynapi/1/paypal/${userId}`, order),
  /** With all gifts for newcomers. */
  payForStart: (userId: GamesId, order: { itemRef: string; redirect?: string }) =>
    taking('pack').post<unknown>(path`/2/paypal/${userId}`, order),
  payByPhone: (
    userId: GamesId,
    order: { oneClick: 1; purchaseKey: string; redirect: string; languageId: string },
  ) => taking('bill').post<Transaction>(path`/1/transactions/${userId}`, order),
  startPreApproval: (userId: GamesId, order: PreApprovalOrder) =>
    taking('agreement').post<PaymentReply>(playerReference(userId), order),
  startSubscription: (key: string, payload?: object, userId?: GamesId) =>
    taking('agreement').post<PaymentReply>(
      withQuery(path`/fynapi/1/subscription/${key}`, { userId }),
      payload,
    ),
  changeSubscription: (id: string, payload: { priceId: string }) =>
    taking('agreement').post<{ data: SubscriptionRecord }>(
      path`/fynapi/1/subscription/${id}/change`,
      payload,
    ),
  /** A single month. Without a target, for oneself. */
  giftSubscription: (targetId: GamesId | undefined, itemId: ItemId | string) =>
    taking('month').post<{ stringKey: string }>(
      path`/fynapi/1/subscription/purchase/${itemId}`,
      targetId ? { targetId } : {},
    ),
} satisfies Record<string, (...args: never[]) => Request<unknown> & { takes: Way }>;
