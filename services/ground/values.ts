import { createHash, randomBytes, randomInt } from 'node:crypto';

export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;
const MOST = 1000;

/** An id as the services write them. */
export const newId = (): string => randomBytes(16).toString('hex');

/** The id of what every world begins with, the same in all of them. */
export const seededId = (name: string): string => createHash('md5').update(name).digest('hex');

/** What players type from a letter to their phone. */
export const newPin = (): string => String(randomInt(100_000, 1_000_000));

/** A whole number by chance, both ends included. */
export const between = (least: number, most: number): number =>
  least + Math.floor(Math.random() * (most - least + 1));

/** One of a list by chance. Only an empty list has none. */
export const anyOf = <T>(list: readonly T[]): T | undefined => list[between(0, list.length - 1)];

/** A time as the services write it, always universal. */
export const writeTime = (time: number): string =>
  new Date(time).toISOString().replace('T', ' ').replace('Z', '');

/** A time as the game's service tells it. */
export const seconds = (time: number): number => Math.floor(time / 1000);

/** Puts something under a fresh code. The oldest goes when there are too many. */
export function remember<T>(map: Map<string, T>, value: T, code = newId()): string {
  map.set(code, value);
  const [oldest] = map.keys();
  if (map.size > MOST && oldest !== undefined) map.delete(oldest);
  return code;
}
