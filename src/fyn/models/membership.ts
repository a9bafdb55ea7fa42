import { now } from '../../core/clock.ts';
import type { Seconds } from '../api/records.ts';

/** Membership data, which both the account and the profile of a farmer contain. */
export interface Membership {
  isVIP?: boolean | 0 | 1;
  vipExpireTime?: Seconds;
  isFWB?: boolean | 0 | 1;
  fwbExpireTime?: Seconds;
  createTimeStamp?: Seconds;
}

const later = (time: Seconds = 0): boolean => time > Math.trunc(now() / 1000);

export const isVIP = (account: Membership = {}): boolean =>
  Boolean(account.isVIP) || later(account.vipExpireTime);

/** Returns whether a player is a member of the farm club, which has additional plots and a farm hand. */
export const isFWB = (account: Membership = {}): boolean =>
  Boolean(account.isFWB) || later(account.fwbExpireTime);

/** Returns whether today is the anniversary of the player's first day in the game. */
export function isFYNDay({ createTimeStamp }: Membership = {}): boolean {
  if (!createTimeStamp) return false;
  const created = new Date(createTimeStamp * 1000);
  const today = new Date(now());
  return (
    created.getMonth() === today.getMonth() &&
    created.getDate() === today.getDate() &&
    created.getFullYear() !== today.getFullYear()
  );
}
