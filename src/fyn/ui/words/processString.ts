import { now } from '../../../core/clock.ts';
import { each } from '../../../core/flow.ts';
import { dict, isText, serverText, string } from '../../../core/strings.ts';
import { letterUrl } from '../../../core/url.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { isRecord } from '../../../vod/merge.ts';
import { id, listOf, number, or, record, text } from '../../../vod/shapes.ts';
import type { ItemId } from '../../api/records.ts';
import { getFriendlyDisplay } from '../../models/blocks.ts';
import { theFarmerProfile } from '../../models/farmers.ts';
import { type Item, theItem } from '../../models/items.ts';
import { getAssetImage } from '../../pictures.ts';
import { itemImage } from '../controls/itemImage.ts';
import { moneyMarkup } from '../money/price.ts';
import { getDisplay } from '../players/names.ts';
import { readableSeconds } from './durations.ts';
import { numberWithCommas } from './formats.ts';

/** Texts that a server sends as a key, with typed values ("fills") for the placeholders. */

export interface SentText {
  key: string;
  /** A list, or a single value. */
  fills?: unknown;
}

interface Counted {
  itemId: ItemId;
  count: number;
}
const counted = record<Counted>({ itemId: number, count: or(number, 1) }, {});

type Drawn = Html | string;
type Take<T> = (drawn: T) => void;

/** Creates a text with all its fills. Calls back once, even if a player or an item is unknown. */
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

/** Creates the markup of one fill, according to its type. An invalid fill is empty. */
export function getStringFill(fill: unknown, callback: Take<Drawn>): void {
  if (!isRecord(fill)) return callback(id(fill) ?? '');
  const { type, value } = fill;
  const amount = number(value) ?? 0;
  const showName = Boolean(fill.showName);
  switch (type) {
    case 'userName':
      return drawName(id(value) ?? '', callback);
    case 'stringKey':
      return processString({ key: text(fill.key) ?? '', fills: fill.fills }, callback);
    case 'item':
      return drawItems([{ itemId: amount, count: number(fill.count) ?? 1 }], showName, callback);
    case 'items':
      return drawItems(listOf(counted)(value) ?? [], showName, callback);
    case 'commify':
      return callback(numberWithCommas(amount));
    case 'vcAmount':
      return callback(moneyMarkup('vc', amount));
    case 'fcAmount':
      return callback(moneyMarkup('fc', amount));
    case 'buyAmount':
      return callback(moneyMarkup('bbs', amount));
    case 'timestamp':
      return callback(readableSeconds(amount - now() / 1000));
    case 'link':
      return callback(menuItem(link(fill) ?? {}));
    default:
      // A newer server may send unknown types. They show their value.
      return callback(id(value) ?? '');
  }
}

/** Creates a name that can be tapped, or plain text if the player is unknown. */
function drawName(userId: string, callback: Take<Html>): void {
  getFriendlyDisplay(userId, ({ display, _empty }) =>
    theFarmerProfile.get(userId, (farmer) => {
      const name = getDisplay(farmer, display);
      callback(_empty ? name : html`<button class="atTag" data-userid="${userId}">${name}</button>`);
    }),
  );
}

function drawItems(counted: readonly Counted[], showName: boolean, callback: Take<Html>): void {
  const draw = (found: (Counted & { item: Item })[]): void =>
    callback(
      html`${found.map(({ item, count }) =>
        chatItem({
          item,
          text: `${showName ? `${item.itemDisplayName} ` : ''}${string('labelMultiplyBy', count)}`,
        }),
      )}`,
    );
  theItem.complete(counted, draw, () => draw([]));
}

/** Creates the markup of an item in a message. A tap on it opens the item's info. */
export const chatItem = ({ item, text }: { item: Item; text: string }): Html =>
  html`<span class="item" data-id="${item.itemId}">${itemImage(item)}<b class="text bold">${text}</b></span>`;

interface Link {
  value?: string;
  href?: string;
  label?: string;
  image?: string;
}
const link = record<Link>({}, { value: id, href: text, label: text, image: text });

function menuItem({ value, href, label, image }: Link): Html {
  const address = letterUrl(href);
  const picture = image && getAssetImage(image);
  const content = html`${picture && html`<img src="${picture}" alt="">`}${label && serverText(label)}`;
  if (!address) return html`<button class="menuItem" data-id="${value}">${content}</button>`;
  return html`<a class="menuItem" data-id="${value}" href="${address}" target="_blank" rel="noopener">${content}</a>`;
}
