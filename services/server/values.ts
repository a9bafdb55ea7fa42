import { createHash, randomBytes, randomInt } from 'node:crypto';

export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;
const MAX_ENTRIES = 1000;

/** Returns a new random ID. */
export const newId = (): string => randomBytes(16).toString('hex');

/** Returns the ID of initial data. It is the same in every world. */
export const seededId = (name: string): string => createHash('md5').update(name).digest('hex');

/** Returns a random PIN of six digits. */
export const newPin = (): string => String(randomInt(100_000, 1_000_000));

/** Returns a random integer between both bounds, including them. */
export const between = (least: number, most: number): number =>
  least + Math.floor(Math.random() * (most - least + 1));

/** Returns a random element, or undefined if the list is empty. */
export const anyOf = <T>(list: readonly T[]): T | undefined => list[between(0, list.length - 1)];

/** Formats a timestamp the way the services do, in UTC. */
export const writeTime = (time: number): string =>
  new Date(time).toISOString().replace('T', ' ').replace('Z', '');

/** Converts a timestamp to the seconds that the game service uses. */
export const seconds = (time: number): number => Math.floor(time / 1000);

/** Stores a value under a new code. Removes the oldest entry if there are too many. */
export function remember<T>(map: Map<string, T>, value: T, code = newId()): string {
  map.set(code, value);
  const [oldest] = map.keys();
  if (map.size > MAX_ENTRIES && oldest !== undefined) map.delete(oldest);
  return code;
}
