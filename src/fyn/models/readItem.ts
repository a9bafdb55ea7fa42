import { html2text } from '../../platform/foreign.ts';

/** What the records of the catalogue, the barn and the store have in common. */
interface Named {
  itemDisplayName: string;
  itemStringKey: string;
  /** Newer records have their string key here. */
  stringKey?: string;
}

const NUMBER = /^-?\d{1,15}(\.\d+)?$/;
/** Names and ids, which stay texts also where they look like numbers. */
const TEXTS = [
  'id',
  'specialId',
  'icon',
  'value',
  'itemName',
  'itemDisplayName',
  'itemStringKey',
  'stringKey',
];

/** Takes up an item as the services write it: they leave out what it lacks, and send some numbers as texts. */
export function readItem<T extends Named>(record: T): T {
  readNumbers(record);
  const { itemDisplayName = '', itemStringKey = record.stringKey ?? '' } = record;
  return { ...record, itemStringKey, itemDisplayName: html2text(itemDisplayName) };
}

function readNumbers(record: object): void {
  // A barn has many of them: only what may be a number is looked at closely.
  for (const key of Object.keys(record)) {
    const value: unknown = Reflect.get(record, key);
    if (typeof value === 'object' && value !== null) readNumbers(value);
    else if (typeof value === 'string' && NUMBER.test(value) && !TEXTS.includes(key)) {
      Reflect.set(record, key, Number(value));
    }
  }
}
