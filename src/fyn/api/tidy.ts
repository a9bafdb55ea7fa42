import { html2text } from '../../platform/foreign.ts';

const NUMBER = /^-?\d{1,15}(\.\d+)?$/;
/** Names and ids of items, which stay texts also where they look like numbers. */
const TEXTS = [
  ...['id', 'specialId', 'userId', 'icon', 'value'],
  ...['itemName', 'itemDisplayName', 'itemStringKey', 'stringKey'],
];

/**
 * Makes an answer one that callers can read as it is. The services write null for what is not there, also in a list, some
 * numbers of items as texts, references such as "&#39;" into their names, and their ids under several names.
 */
export function tidy(answer: object, inItem = false): void {
  const isList = Array.isArray(answer);
  const isRecord = !isList && 'itemDisplayName' in answer;
  const isItem = inItem || isRecord;
  // What an item lists has its place: the third price is for the third purchase.
  if (isList && !inItem) closeGaps(answer);
  if (isRecord && !('itemId' in answer)) nameId(answer);
  // The barn of a busy farmer has 100,000 values: only what may be untidy is looked into.
  for (const key of Object.keys(answer)) {
    const value: unknown = Reflect.get(answer, key);
    if (typeof value === 'object') {
      if (value !== null) tidy(value, isItem);
      else if (!isList) Reflect.deleteProperty(answer, key);
    } else if (isItem && typeof value === 'string') {
      if (key === 'itemDisplayName') Reflect.set(answer, key, html2text(value));
      else if (NUMBER.test(value) && !TEXTS.includes(key)) Reflect.set(answer, key, Number(value));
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
