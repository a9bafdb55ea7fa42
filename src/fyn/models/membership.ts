import { now } from '../../core/clock.ts';
import type { Seconds } from '../api/records.ts';

/** What tells of a player's standing. The account and the profile of a farmer both do. */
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

/** Members of the farm club, whose plots and farm hand others lack. */
export const isFWB = (account: Membership = {}): boolean =>
  Boolean(account.isFWB) || later(account.fwbExpireTime);

/** Whether a player has come to the game on this day of an earlier year. */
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
