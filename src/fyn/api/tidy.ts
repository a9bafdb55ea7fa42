import { html2text } from '../../platform/foreign.ts';

const NUMBER = /^-?\d{1,15}(\.\d+)?$/;
/** Names and ids of items, which stay texts also where they look like numbers. */
const TEXTS = [
  ...['id', 'specialId', 'userId', 'icon', 'value'],
  ...['itemName', 'itemDisplayName', 'itemStringKey', 'stringKey'],
];

/**
 * Makes an answer one that callers can read as it is. The services write null for what is not there, some numbers of items
 * as texts, and references such as "&#39;" into their names.
 */
export function tidy(answer: object, inItem = false): void {
  const isList = Array.isArray(answer);
  const isItem = inItem || (!isList && 'itemDisplayName' in answer);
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
