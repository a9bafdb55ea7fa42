/** Copies every key of a record into another, and gives that one. */
export const copy = <T extends object, S extends object>(target: T, source: S): T & S =>
  Object.assign(target, source);
export const merge = copy;

export function append<T>(target: T[], source: readonly T[]): T[] {
  for (const item of source) target.push(item);
  return target;
}

/** A list in groups of a size; the last one may be smaller. */
export const inGroups = <T>(list: readonly T[], size: number): T[][] =>
  Array.from({ length: Math.ceil(list.length / size) }, (_, i) => list.slice(i * size, (i + 1) * size));

export const empty = (record: object): boolean => Object.keys(record).length === 0;

/** Where a value stands in a list, or the first one for which a test holds; else -1. */
export function indexOf<T>(list: readonly T[], search: T | ((item: T) => boolean)): number {
  return typeof search === 'function' ? list.findIndex(search as (item: T) => boolean) : list.indexOf(search);
}

/** A deep copy of plain data. A date or an operation becomes an empty record. */
export function clone<T>(value: T): T {
  if (!value || (typeof value !== 'object' && typeof value !== 'function')) return value;
  if (Array.isArray(value)) return value.map(clone) as T;
  return Object.fromEntries(Object.entries(value).map(([key, inner]) => [key, clone(inner)])) as T;
}
