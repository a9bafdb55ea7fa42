import { GC } from '../../core/gc.ts';
import type { Fail, Ok } from '../../core/http.ts';
import { withQuery } from '../../core/url.ts';
import { theDisplays } from '../caches/profiles.ts';
import { api, billing } from '../http.ts';
import type { CarrierConfig } from '../records.ts';
import { listed } from '../shapes.ts';
import { theUser } from '../users.ts';
import { setZelvId } from './signIn.ts';
import type { User } from './user.ts';

/** Payments, and settings of phone carriers. */

declare global {
  interface Window {
    /** The carrier that hosts the page, if any. */
    g_carrier?: string;
  }
}

export interface HistoryPage {
  active?: boolean | 0 | 1;
  offset?: number;
  size?: number;
}

/** A payment in real money. */
export interface Transaction {
  guid: string;
  /** 200: paid. 202 and 406: pending. */
  response: number;
  /** The step that a pending payment waits for. */
  action?: number;
  /** The carrier's page. */
  render?: string;
  /** Kind, price and currency, joined by "_". */
  itemRef?: string;
  created?: number | string;
  updated?: number | string;
}

export function transactions(
  me: User,
  { active = 0, offset = 0, size = 20 }: HistoryPage,
  success: Ok<Transaction[]>,
  fail: Fail,
): void {
  me.get(
    api`/transactions/${me.userId}?active=${active ? 1 : 0}&offset=${offset}&size=${size}`,
    listed(success),
    fail,
  );
}

/**
 * Starts a payment in the phone's app store. It needs an account on the publisher's portal, which is created if
 * missing.
 */
export function createIab(me: User, itemId: string, success: Ok<unknown>, fail: Fail): void {
  const { userId } = me;
  const buy = ({ zelvId }: { zelvId?: string }): void =>
    theDisplays.get(userId, ({ languageId }) => {
      me.post(api`/iab/${zelvId}`, { purchaseKey: itemId, languageId }, success, fail);
    });
  const user = theUser.get();
  if (Number(user.zelvId)) buy(user);
  else setZelvId(me, '', '', 1, buy, fail);
}

export const paypalPrices = (me: User, success: Ok<unknown[]>, fail: Fail): void =>
  void me.get(api`/pricepoints/paypal/US`, success, fail);

export function paypalPurchase(me: User, itemRef: string, success: Ok<unknown>, fail: Fail): void {
  const server = GC.native.ready ? `https://${GC.native.host}` : location.origin;
  me.post(billing`/paypal/${me.userId}`, { itemRef, redirect: `${server}/ejs/close` }, success, fail);
}

export function carrierConfigs(me: User, callback: (config: CarrierConfig) => void): void {
  const url = window.g_carrier ? api`/carrierconfigs/${window.g_carrier}` : api`/carrierconfigs`;
  me.get<CarrierConfig | null>(
    url,
    (config) => callback(config ?? {}),
    () => callback({}),
  );
}

export function carrierList(
  me: User,
  { countryId }: { countryId?: string },
  success: Ok<unknown[]>,
  fail: Fail,
): void {
  me.get(withQuery(api`/carrierList`, { countryId }), success, fail);
}
