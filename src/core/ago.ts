import { now } from './clock.ts';
import { date, MINUTE, type Moment } from './dates.ts';
import { numeral, type PluralKey, pluralOf } from './language.ts';
import { string } from './strings.ts';

type FamilyOf<Key> = Key extends `${infer Family}MIn` ? Family : never;
/** The common prefix of a group of keys for relative times, such as "labelAgo" for "labelAgoM_s". */
export type AgoKey = FamilyOf<PluralKey>;

/** Returns how long ago a time was, or how far ahead it is, as text. */
export function ago(time: Moment, family?: AgoKey): string {
  const distance = Math.trunc((now() - date(time).getTime()) / MINUTE);
  if (Number.isNaN(distance)) return '';
  const minutes = Math.abs(distance);
  const future = distance < 0 ? 'In' : '';
  if (family) {
    const [count, unit] = inUnits(minutes, ['M', 'H', 'D']);
    return numeral(count, `${family}${unit}${future}`);
  }
  const [count, unit] = inUnits(minutes, ['Minute', 'Hour', 'Day']);
  return string(pluralOf(count, `label${unit}${future}`, `label${unit}s${future}`), { time: count });
}

function inUnits<const U>(minutes: number, [minute, hour, day]: [U, U, U]): [number, U] {
  if (minutes < 60) return [minutes, minute];
  if (minutes < 1440) return [Math.floor(minutes / 60), hour];
  return [Math.floor(minutes / 1440), day];
}
