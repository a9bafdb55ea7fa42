export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/**
 * Returns an own property of a table. The name may come from outside, so inherited properties such as `constructor`
 * must not be found.
 */
export const entryOf = <T>(table: Record<string, T> | null | undefined, name: string): T | undefined =>
  table && Object.hasOwn(table, name) ? table[name] : undefined;

/** Creates a table without inherited properties, so that it is safe to look up any name. */
export const tableFrom = <T>(entries: Iterable<readonly [name: string, value: T]>): Record<string, T> =>
  Object.assign(Object.create(null), Object.fromEntries(entries));

export const same = (a: unknown, b: unknown): boolean => JSON.stringify(a) === JSON.stringify(b);

/**
 * Three-way merge of the changes that two tabs have made to the same value. Records are merged field by field, so that
 * no tab loses what it has added, and nothing comes back that one of them has removed.
 */
export function merge(before: unknown, mine: unknown, theirs: unknown): unknown {
  if (same(theirs, before) || same(mine, theirs)) return mine;
  if (same(mine, before)) return theirs;
  if (!isRecord(mine) || !isRecord(theirs)) return mine;
  const old = isRecord(before) ? before : {};
  const joined: Record<string, unknown> = Object.create(null);
  for (const key of new Set([...Object.keys(theirs), ...Object.keys(mine)])) {
    const value = merge(entryOf(old, key), entryOf(mine, key), entryOf(theirs, key));
    if (value !== undefined) joined[key] = value;
  }
  return joined;
}
