import { GC } from '../../core/gc.ts';
import type { Fail, Ok } from '../../core/http.ts';
import { API_VERSION, BILLING_VERSION } from '../http.ts';
import { theDisplays, theProfiles, theUser } from '../instances.ts';
import type { CarrierConfig, Profile } from '../records.ts';
import { setZelvId } from './signIn.ts';
import type { User } from './user.ts';

/** Payments, offers, and what a phone's carrier has set. */

declare global {
  interface Window {
    /** The page's carrier, where a carrier hosts it. */
    g_carrier?: string;
  }
}

export interface HistoryPage {
  active?: boolean | 0 | 1;
  offset?: number;
  size?: number;
}

export function transactions(
  me: User,
  success: Ok<unknown[]>,
  fail: Fail,
  { active = 0, offset = 0, size = 20 }: HistoryPage = {},
): void {
  const query = `active=${active ? 1 : 0}&offset=${offset}&size=${size}`;
  me.get(`${API_VERSION}/transactions/${me.userId}?${query}`, success, fail);
}

/** Begins a purchase in the phone's store, which needs an account on the maker's portal. */
export function createIab(me: User, itemId: string, success: Ok<unknown>, fail: Fail): void {
  const buy = ({ zelvId }: { zelvId?: string }): void =>
    theDisplays.get(me.userId, ({ languageId }) => {
      me.post(`${API_VERSION}/iab/${zelvId}`, { purchaseKey: itemId, languageId }, success, fail);
    });
  const user = theUser.get();
  if (Number(user.zelvId)) buy(user);
  else setZelvId(me, '', '', 1, buy, fail);
}

export const paypalPrices = (me: User, success: Ok<unknown[]>, fail: Fail): void =>
  void me.get(`${API_VERSION}/pricepoints/paypal/US`, success, fail);

export function paypalPurchase(me: User, itemRef: string, success: Ok<unknown>, fail: Fail): void {
  const server = GC.native.ready ? `https://${GC.native.host}` : location.origin;
  me.post(
    `${BILLING_VERSION}/paypal/${me.userId}`,
    { itemRef, redirect: `${server}/ejs/close` },
    success,
    fail,
  );
}

export function carrierConfigs(me: User, callback: (config: CarrierConfig) => void): void {
  const carrier = window.g_carrier ? `/${encodeURIComponent(window.g_carrier)}` : '';
  me.get<CarrierConfig>(`${API_VERSION}/carrierconfigs${carrier}`, callback, () => callback({}));
}

export function carrierList(me: User, success: Ok<unknown[]>, fail: Fail, countryId?: string): void {
  const query = countryId ? `?countryId=${encodeURIComponent(countryId)}` : '';
  me.get(`${API_VERSION}/carrierList${query}`, success, fail);
}

/** The address of the wall of offers, with what it wants to know of the player. */
export function getWall(me: User, success: (address: string) => void, fail: Fail): void {
  me.get<string>(
    `${API_VERSION}/walls/${me.userId}`,
    (wall) => theProfiles.get(me.userId, (mine) => withPlace(forDevice(wall) + describe(mine), success)),
    fail,
  );
}

const forDevice = (wall: string): string =>
  GC.apple || GC.android || GC.berry ? wall.replace('panel.php', 'mobilePanel.php') : wall;

function describe({ sex, birthday, countryId }: Profile): string {
  const system = GC.android ? 'android' : GC.apple ? 'ios' : GC.berry ? 'blackberry' : 'other';
  const known = {
    deviceOs: system,
    applicationUserGender: typeof sex === 'number' ? (sex ? 'female' : 'male') : undefined,
    applicationUserBirthday: birthday,
    country: countryId,
  };
  return Object.entries(known)
    .map(([name, value]) => (value ? `&${name}=${encodeURIComponent(value)}` : ''))
    .join('');
}

function withPlace(address: string, success: (address: string) => void): void {
  if (!navigator.geolocation) return success(address);
  navigator.geolocation.getCurrentPosition(
    ({ coords }) => success(`${address}&location=${coords.latitude},${coords.longitude}`),
    () => success(address),
    { maximumAge: 3000, timeout: 5000, enableHighAccuracy: false },
  );
}
