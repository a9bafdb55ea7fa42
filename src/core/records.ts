/** Copies all properties of `source` to `target`, and returns `target`. */
export const copy = <T extends object, S extends object>(target: T, source: S): T & S =>
  Object.assign(target, source);
export const merge = copy;

export function append<T>(target: T[], source: readonly T[]): T[] {
  for (const item of source) target.push(item);
  return target;
}

/** Splits a list into groups of the given size. The last one may be smaller. */
export const inGroups = <T>(list: readonly T[], size: number): T[][] =>
  Array.from({ length: Math.ceil(list.length / size) }, (_, i) => list.slice(i * size, (i + 1) * size));

export const empty = (record: object): boolean => Object.keys(record).length === 0;

/** Returns the index of a value, or of the first item that passes a test; -1 if there is none. */
export function indexOf<T>(list: readonly T[], search: T | ((item: T) => boolean)): number {
  return typeof search === 'function' ? list.findIndex(search as (item: T) => boolean) : list.indexOf(search);
}

/** Returns a deep copy of plain data. Dates and functions become empty records. */
export function clone<T>(value: T): T {
  if (!value || (typeof value !== 'object' && typeof value !== 'function')) return value;
  if (Array.isArray(value)) return value.map(clone) as T;
  return Object.fromEntries(Object.entries(value).map(([key, inner]) => [key, clone(inner)])) as T;
}
