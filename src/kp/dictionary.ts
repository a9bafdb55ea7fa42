import type { StringTable } from '../core/strings.ts';
import type { Dictionary } from './user.ts';

/** Lays a service's texts over a table. A key that ends in a number is one entry of the list under the rest. */
export function mergeTexts(table: StringTable, texts: Dictionary): StringTable {
  for (const [key, text] of Object.entries(texts)) {
    const [, name = '', index] = /^(.+)\.(\d+)$/.exec(key) ?? [];
    const list = index === undefined ? undefined : (table[name] ?? []);
    if (Array.isArray(list)) {
      list[Number(index)] = text;
      table[name] = list;
    } else {
      if (list) console.warn(`WARNING: stringKey ${key} assigning to non-array default value ${list}`);
      table[key] = text;
    }
  }
  return table;
}
