import { now } from './clock.ts';

export const week = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'];

export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

/** Returns when the server's day ends: at midnight UTC. */
export const endOfDay = (): number => (Math.floor(now() / DAY) + 1) * DAY;

export type Moment = number | string | Date | null | undefined;

export const zero = (value: number): string => (value < 10 ? `0${value}` : String(value));

/**
 * Creates a date from milliseconds or from a server's text, which is read as UTC. Without a value, or with 0, returns
 * the current time. Invalid text gives an invalid date; check it with `isDate`.
 */
export function date(value?: Moment): Date {
  if (!value) return new Date(now());
  if (value instanceof Date) return value;
  if (typeof value === 'number') return new Date(value);
  const [year, month, day = 1, hours = 0, minutes = 0, seconds = 0, ms = 0] = (value.match(/\d+/g) ?? []).map(
    Number,
  );
  if (year === undefined || month === undefined) return new Date(Number.NaN);
  return new Date(Date.UTC(year, month - 1, day, hours, minutes, seconds, ms));
}

export const isDate = (value: unknown): value is Date =>
  value instanceof Date && !Number.isNaN(value.getTime());

/**
 * Formats a date with a pattern such as "yyyy-MM-dd HH:mm". "la" stands for the last activity: a time, a weekday or a
 * date, depending on its age. Returns anything but a valid date unchanged.
 */
export function formatDate<T>(form: string, value: T): T | string {
  if (!isDate(value)) return value;
  return form
    .replace('yyyy', String(value.getFullYear()))
    .replace('MM', zero(value.getMonth() + 1))
    .replace('dd', zero(value.getDate()))
    .replace('HH', zero(value.getHours()))
    .replace('mm', zero(value.getMinutes()))
    .replace('ss', zero(value.getSeconds()))
    .replace('www', weekday(value))
    .replace('la', () => lastActive(value));
}

/** Formats a time with the patterns of `formatDate`. */
export const dateText = (form: string, moment: Moment): string => String(formatDate(form, date(moment)));

/** Returns the whole years since a birthday, which is the same calendar day in every time zone. */
export function toAge(birthday?: Moment): number | undefined {
  const born = date(birthday);
  if (!birthday || !isDate(born)) return undefined;
  const today = new Date(now());
  const months = today.getMonth() - born.getUTCMonth();
  const before = months < 0 || (months === 0 && today.getDate() < born.getUTCDate());
  return Math.max(today.getFullYear() - born.getUTCFullYear() - (before ? 1 : 0), 0);
}

/** Returns a date whose local fields show the time in UTC. */
export function toGMT(value = new Date(now())): Date {
  return new Date(value.getTime() + value.getTimezoneOffset() * MINUTE);
}

const weekday = (value: Date): string => week[value.getDay()] ?? '';

function lastActive(value: Date): string {
  const passed = now() - value.getTime();
  if (passed > 7 * DAY) return `${zero(value.getMonth() + 1)}-${zero(value.getDate())}`;
  if (passed > DAY) return weekday(value);
  return `${zero(value.getHours())}:${zero(value.getMinutes())}`;
}
