import { thousands } from '../../core/format.ts';
import { string } from '../../core/strings.ts';

type Fill = string | number;
/** A text by its key, or by its key with what fills it. */
export type StringRef = string | { key: string; fills?: Fill | Fill[] } | null | undefined;

export function getString(ref: StringRef): string {
  if (!ref) return '';
  return typeof ref === 'string' ? string(ref) : string(ref.key, null, ...[ref.fills ?? []].flat());
}

const UNITS = ['Thousand', 'Million', 'Billion', 'Trillion', 'Quadrillion'];

/** A number with commas; the simple form of a large one is short, such as "1.5 thousand". */
export function numberWithCommas(value: number | string | null | undefined, simple = false): string {
  if (value === null || value === undefined || value === '') return '0';
  if (typeof value === 'string' && !/^-?\d+$/.test(value)) return value;
  if (simple && Number(value) >= 1000) return short(String(Math.trunc(Number(value))));
  return String(value).replace(/^-?\d+/, (whole) => thousands(whole));
}

function short(digits: string): string {
  const unit = Math.min(Math.floor((digits.length - 1) / 3), UNITS.length);
  const whole = digits.slice(0, -3 * unit);
  const [first, ...rest] = digits.slice(-3 * unit);
  const point = first === '0' ? '' : `.${first}`;
  const more = rest.some((digit) => digit !== '0') ? '+' : '';
  return `${whole}${point} ${string(`label${UNITS[unit - 1]}`)}${more}`;
}

/** From yellow to red, the higher the level. */
export const getLevelColor = (level: number | string): string => `rgb(${levelShade(level)})`;

export const getLevelColorTransparent = (level: number | string): string => `rgba(${levelShade(level)},0.9)`;

function levelShade(value: number | string): string {
  const level = Math.trunc(Number(value));
  return level <= 255 ? `255,${255 - level},100` : `255, 100,${255 - level}`;
}
