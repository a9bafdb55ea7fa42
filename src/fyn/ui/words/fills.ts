import { now } from '../../../core/clock.ts';
import { each } from '../../../core/flow.ts';
import { dict, isText, serverText } from '../../../core/strings.ts';
import { safeUrl } from '../../../platform/address.ts';
import { type Html, html } from '../../../platform/markup.ts';
import type { ItemId, Seconds } from '../../api/records.ts';
import { getFriendlyDisplay } from '../../models/blocks.ts';
import { theFarmerProfile } from '../../models/farmers.ts';
import { type Item, theItem } from '../../models/items.ts';
import { getAssetImage } from '../../pictures.ts';
import { itemImage } from '../controls/itemImage.ts';
import { moneyMarkup } from '../money/price.ts';
import { getDisplay } from '../players/names.ts';
import { readableSeconds } from './durations.ts';
import { numberWithCommas } from './formats.ts';

/** Texts that a server sends as a key, with fills that each say what they are. */

export interface SentText {
  key: string;
  /** A single one may come without its list. */
  fills?: Fill | Fill[];
}

interface Counted {
  itemId: ItemId;
  count: number;
}

export type StringFill =
  | { type: 'userName'; value: string }
  | ({ type: 'stringKey' } & SentText)
  | { type: 'item'; value: ItemId; count: number; showName?: boolean }
  | { type: 'items'; value: Counted[]; showName?: boolean }
  | { type: 'commify' | 'vcAmount' | 'fcAmount' | 'buyAmount'; value: number }
  | { type: 'timestamp'; value: Seconds }
  | { type: 'link'; value: string; href?: string; label?: string; image?: string };

type Fill = string | number | null | StringFill;
type Drawn = Html | string | number;
type Take<T> = (drawn: T) => void;

/** Writes a text with all its fills, one after the other. It comes once, also when a player or an item is unknown. */
export function processString({ key, fills = [] }: SentText, callback: Take<Html>): void {
  const drawn: Drawn[] = [];
  each(
    [fills].flat(),
    (fill, next) =>
      getStringFill(fill, (one) => {
        drawn.push(one);
        next();
      }),
    () => callback(isText(key) ? dict(key, ...drawn) : html`${key}`),
  );
}

export function getStringFill(fill: Fill, callback: Take<Drawn>): void {
  if (fill === null || typeof fill !== 'object') return callback(fill ?? '');
  switch (fill.type) {
    case 'userName':
      return drawName(fill.value, callback);
    case 'stringKey':
      return processString(fill, callback);
    case 'item':
      return drawItems([{ itemId: fill.value, count: fill.count }], fill.showName, callback);
    case 'items':
      return drawItems(fill.value, fill.showName, callback);
    case 'commify':
      return callback(numberWithCommas(fill.value));
    case 'vcAmount':
      return callback(moneyMarkup('vc', fill.value));
    case 'fcAmount':
      return callback(moneyMarkup('fc', fill.value));
    case 'buyAmount':
      return callback(moneyMarkup('bbs', fill.value));
    case 'timestamp':
      return callback(readableSeconds(fill.value - now() / 1000));
    case 'link':
      return callback(menuItem(fill));
    default:
      return callback(unknown(fill));
  }
}

/** A name that can be tapped, unless nobody is known by it. */
function drawName(userId: string, callback: Take<Html>): void {
  getFriendlyDisplay(userId, ({ display, _empty }) =>
    theFarmerProfile.get(userId, (farmer) => {
      const name = getDisplay(farmer, display);
      callback(_empty ? name : html`<button class="atTag" data-userid="${userId}">${name}</button>`);
    }),
  );
}

function drawItems(counted: readonly Counted[], showName: boolean | undefined, callback: Take<Html>): void {
  const draw = (found: (Counted & { item: Item })[]): void =>
    callback(
      html`${found.map(({ item, count }) =>
        chatItem({ item, text: `${showName ? `${item.itemDisplayName} ` : ''}x${count}` }),
      )}`,
    );
  theItem.complete(counted, draw, () => draw([]));
}

/** A tap on it shows what the item is. */
export const chatItem = ({ item, text }: { item: Item; text: string }): Html =>
  html`<span class="item" data-id="${item.itemId}">${itemImage(item)}<b class="text bold">${text}</b></span>`;

const menuItem = ({ value, href, label, image }: Extract<StringFill, { type: 'link' }>): Html => {
  const address = safeUrl(href);
  const picture = image && getAssetImage(image);
  const content = html`${picture && html`<img src="${picture}" alt="">`}${label && serverText(label)}`;
  if (!address) return html`<button class="menuItem" data-id="${value}">${content}</button>`;
  return html`<a class="menuItem" data-id="${value}" href="${address}" target="_blank" rel="noopener">${content}</a>`;
};

/** A server that is newer than this client may send kinds that nobody here knows: they show their value. */
function unknown(fill: { value?: unknown }): string {
  const { value } = fill;
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
}
