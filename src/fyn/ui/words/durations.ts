import { ago } from '../../../core/ago.ts';
import { now } from '../../../core/clock.ts';
import { date, MINUTE, type Moment } from '../../../core/dates.ts';
import { numeral, Utils } from '../../../core/language.ts';
import { string } from '../../../core/strings.ts';
import type { Milliseconds, Seconds } from '../../api/records.ts';

interface DurationOptions {
  /** Shows minutes even if there are days. */
  showMinutes?: boolean;
  /** Leaves out the seconds if there is a larger unit. */
  trim?: boolean;
}

/** Formats a duration in its two or three largest units, such as "1h 5m 3s". */
export function readableSeconds(time: Seconds, { showMinutes, trim }: DurationOptions = {}): string {
  const all = Math.max(Math.trunc(time), 0);
  const [seconds, minutes, hours] = [all % 60, Math.trunc(all / 60) % 60, Math.trunc(all / 3600) % 24];
  const days = Math.trunc(all / 86_400);
  if (days >= 365) return numeral(Math.trunc(days / 365), 'labelY');
  if (days) return showMinutes ? write('DHM', days, hours, minutes) : write('DH', days, hours);
  if (hours) return trim ? write('HM', hours, minutes) : write('HMS', hours, minutes, seconds);
  if (minutes) return trim && !seconds ? write('M', minutes) : write('MS', minutes, seconds);
  return write('S', seconds);
}

/** Formats a fixed duration, such as that of a limit. Whole days are shown as days only. */
export function wholeSpan(time: Seconds): string {
  const days = time / 86_400;
  return days >= 1 && Number.isInteger(days) ? numeral(days, 'labelSDays') : readableSeconds(time);
}

/** Returns how long ago a time was, in months or years. Days are ignored. */
export function getYM(time: Seconds): string {
  const [then, today] = [new Date(time * 1000), new Date(now())];
  const months = 12 * (today.getFullYear() - then.getFullYear()) + today.getMonth() - then.getMonth();
  if (months < 12) return numeral(months, 'labelM');
  return months < 24 ? numeral(months - 12, 'labelYM') : numeral(Math.trunc(months / 12), 'labelY');
}

type Units = 'DHM' | 'DH' | 'HM' | 'HMS' | 'M' | 'MS' | 'S';
const write = (units: Units, ...amounts: number[]): string =>
  inOneLine(string(`labelTime${units}`, ...amounts));

/** Prevents line breaks within a text. */
const inOneLine = (text: string): string => text.replaceAll(' ', '\u00a0');

/** Formats a date in the player's language, with the same digits as all other numbers. */
export const writeDate = (time: string | number | Date, options: Intl.DateTimeFormatOptions): string =>
  new Date(time).toLocaleString(Utils.languageId(), { numberingSystem: 'latn', ...options });

/** The common format of dates. The month is a word, so it cannot be mistaken for the day. */
const DAY = { day: 'numeric', month: 'short', year: 'numeric' } as const;
const CLOCK = { hour: 'numeric', minute: '2-digit' } as const;

/** Formats the date of a time in the player's time zone. */
export const localDay = (time: Milliseconds): string => inOneLine(writeDate(time, DAY));

/** Formats a time with its date, in the player's time zone. */
export const localTime = (moment: Moment): string => writeDate(date(moment), { ...DAY, ...CLOCK });

/** Formats a date that does not depend on the time zone. */
export const dayInWords = (day: string | number): string => writeDate(day, { ...DAY, timeZone: 'UTC' });

/** Formats a future time. Today's times are shown without the date. */
export function momentInWords(time: Milliseconds): string {
  const then = new Date(Date.now() + time - now());
  const isToday = then.toDateString() === new Date().toDateString();
  return isToday ? writeDate(then, CLOCK) : localTime(then);
}

/** Returns how long ago something was written. */
export const timeAgo = (moment: Moment): string =>
  now() - date(moment).getTime() < MINUTE ? string('labelJustNow') : ago(moment);
