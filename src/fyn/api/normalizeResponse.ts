import { html2text } from '../../platform/sanitize.ts';

const NUMBER = /^-?\d{1,15}(\.\d+)?$/;
/** Item fields that stay strings even if they look like numbers. */
const TEXTS = [
  ...['id', 'specialId', 'userId', 'icon', 'value'],
  ...['itemName', 'itemDisplayName', 'itemStringKey', 'stringKey'],
];

/**
 * Normalizes a response in place. The services send null for missing values, also in lists. They send some numbers of
 * items as strings, HTML entities such as "&#39;" in item names, and item ids under several field names.
 */
export function normalizeResponse(response: object, inItem = false): void {
  const isList = Array.isArray(response);
  const isRecord = !isList && 'itemDisplayName' in response;
  const isItem = inItem || isRecord;
  // In the lists of an item, the position counts: the third price is for the third purchase.
  if (isList && !inItem) closeGaps(response);
  if (isRecord && !('itemId' in response)) nameId(response);
  // The barn of a busy player has 100,000 values, so only those that may need a change are checked.
  for (const key of Object.keys(response)) {
    const value: unknown = Reflect.get(response, key);
    if (typeof value === 'object') {
      if (value !== null) normalizeResponse(value, isItem);
      else if (!isList) Reflect.deleteProperty(response, key);
    } else if (isItem && typeof value === 'string') {
      if (key === 'itemDisplayName') Reflect.set(response, key, html2text(value));
      else if (NUMBER.test(value) && !TEXTS.includes(key)) Reflect.set(response, key, Number(value));
    }
  }
}

function closeGaps(list: unknown[]): void {
  let kept = 0;
  for (const one of list) if (one !== null) list[kept++] = one;
  list.length = kept;
}

function nameId(item: object): void {
  const id: unknown = Reflect.get(item, 'id') ?? Reflect.get(item, '_id');
  if (id) Reflect.set(item, 'itemId', id);
}
