import { thousands } from '../../../core/format.ts';
import { Utils } from '../../../core/language.ts';
import { string } from '../../../core/strings.ts';

const UNITS = ['Thousand', 'Million', 'Billion', 'Trillion', 'Quadrillion'] as const;

/**
 * Formats a number with commas. With `simple`, a large one is abbreviated, such as "1.5 thousand". Other texts stay
 * unchanged.
 */
export function numberWithCommas(value: number | string | null | undefined, simple = false): string {
  const number = Number(value);
  if (typeof value === 'string' && Number.parseInt(value, 10) !== number) return value;
  if (!number) return '0';
  if (simple && number >= 1000)
    return Utils.languageId() === 'ja' ? byFours(number) : short(String(Math.trunc(number)));
  return String(number).replace(/\d+/, (whole) => thousands(whole));
}

/** Formats a weight with at most two decimal places. Sums may have many more. */
export const weightWithCommas = (weight = 0): string => numberWithCommas(Math.round(weight * 100) / 100);

export const kilograms = (weight?: number): string => string('labelKg', weightWithCommas(weight));

/** Abbreviates a number: the digits before the unit, one decimal place, and a "+" for omitted digits. */
function short(digits: string): string {
  const unit = Math.min(Math.floor((digits.length - 1) / 3), UNITS.length);
  const whole = digits.slice(0, -3 * unit);
  const [tenth, ...rest] = digits.slice(-3 * unit);
  const point = tenth === '0' ? '' : `.${tenth}`;
  const more = rest.some((digit) => digit !== '0') ? '+' : '';
  return `${whole}${point} ${string(`label${UNITS[unit - 1] ?? 'Thousand'}`)}${more}`;
}

/** Japanese has names for every four digits, not for every three. */
const byFours = (number: number): string =>
  new Intl.NumberFormat('ja', { notation: 'compact', roundingMode: 'trunc' }).format(number);

/** Formats a number for counters, such as "1.9K". Rounds down. */
export function kilo(value: number): string {
  if (Utils.languageId() === 'ja') return byFours(value);
  const steps = [
    [1e9, 'labelB'],
    [1e6, 'labelM'],
    [1000, 'labelK'],
  ] as const;
  const [unit, key] = steps.find(([least]) => value >= least) ?? [];
  return key ? string(key, (Math.trunc((value * 10) / unit) / 10).toFixed(1)) : String(value);
}

/** Returns a colour from yellow to red: the higher the level, the redder. */
export const getLevelColor = (level: number | string): string => `rgb(${levelShade(level)})`;

export const getLevelColorTransparent = (level: number | string): string => `rgba(${levelShade(level)},0.9)`;

function levelShade(value: number | string): string {
  const level = Math.trunc(Number(value));
  return level <= 255 ? `255,${255 - level},100` : `255, 100,${255 - level}`;
}
