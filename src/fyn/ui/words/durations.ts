import { ago } from '../../../core/ago.ts';
import { now } from '../../../core/clock.ts';
import { date, MINUTE, type Moment } from '../../../core/dates.ts';
import { numeral, Utils } from '../../../core/language.ts';
import { string } from '../../../core/strings.ts';
import type { Milliseconds, Seconds } from '../../api/records.ts';

interface DurationOptions {
  /** Also with days. */
  showMinutes?: boolean;
  /** Without the seconds where a larger unit says enough. */
  trim?: boolean;
}

/** A time in its two or three largest units, such as "1h 5m 3s". */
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

/** A fixed span, such as that of a limit: whole days are nothing but days. */
export function wholeSpan(time: Seconds): string {
  const days = time / 86_400;
  return days >= 1 && Number.isInteger(days) ? numeral(days, 'labelSDays') : readableSeconds(time);
}

/** How long ago a moment lies, in months or years; days do not count. */
export function getYM(time: Seconds): string {
  const [then, today] = [new Date(time * 1000), new Date(now())];
  const months = 12 * (today.getFullYear() - then.getFullYear()) + today.getMonth() - then.getMonth();
  if (months < 12) return numeral(months, 'labelM');
  return months < 24 ? numeral(months - 12, 'labelYM') : numeral(Math.trunc(months / 12), 'labelY');
}

type Units = 'DHM' | 'DH' | 'HM' | 'HMS' | 'M' | 'MS' | 'S';
const write = (units: Units, ...amounts: number[]): string =>
  inOneLine(string(`labelTime${units}`, ...amounts));

/** No line ends within it. */
const inOneLine = (text: string): string => text.replaceAll(' ', '\u00a0');

/** A date as the language has it, with the digits of all other numbers. */
export const writeDate = (time: string | number | Date, options: Intl.DateTimeFormatOptions): string =>
  new Date(time).toLocaleString(Utils.languageId(), { numberingSystem: 'latn', ...options });

/** All dates look alike. With the month in words, nobody takes it for the day. */
const DAY = { day: 'numeric', month: 'short', year: 'numeric' } as const;
const CLOCK = { hour: 'numeric', minute: '2-digit' } as const;

/** The day of a moment, where the player is. */
export const localDay = (time: Milliseconds): string => inOneLine(writeDate(time, DAY));

/** A moment, by the clock that the player has before them. */
export const localTime = (moment: Moment): string => writeDate(date(moment), { ...DAY, ...CLOCK });

/** A day that is the same everywhere. */
export const dayInWords = (day: string | number): string => writeDate(day, { ...DAY, timeZone: 'UTC' });

/** When something will happen. */
export function momentInWords(time: Milliseconds): string {
  const then = new Date(Date.now() + time - now());
  const isToday = then.toDateString() === new Date().toDateString();
  return isToday ? writeDate(then, CLOCK) : localTime(then);
}

/** How long ago something was said. */
export const since = (moment: Moment): string =>
  now() - date(moment).getTime() < MINUTE ? string('labelJustNow') : ago(moment);
