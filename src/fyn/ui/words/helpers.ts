import { ago as agoInWords } from '../../../core/ago.ts';
import { date } from '../../../core/dates.ts';
import { serverText } from '../../../core/strings.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { getAssetImage } from '../../pictures.ts';
import { numberWithCommas } from './formats.ts';

/** Helpers for the markup of screens. */

export { coinImg, getAssetImage as getImage, getImageUrl, getImageUrlNoAnimate } from '../../pictures.ts';
export { getLevelColor, getLevelColorTransparent, numberWithCommas as commas } from './formats.ts';

/** Returns the text of "labelSeeds" for "seeds". */
export const dictLabel = (word: string): string =>
  serverText(`label${word.charAt(0).toUpperCase()}${word.slice(1)}`);

export const commasSimple = (value?: number | string | null): string => numberWithCommas(value, true);

/** Formats a time in UTC, such as "Thu, 01 Jan 1970 00:00:00 GMT". */
export const time = (stamp?: Parameters<typeof date>[0]): string => date(stamp).toUTCString();

export const ago = (stamp: number | string | Date): string => agoInWords(new Date(stamp));

/** Returns the icon of a currency or of a payment method. */
export function currencySym(type: string): Html {
  if (type === 'pp') return html`💲`;
  const icon = type === 'bbs' ? 'icon_bb' : `icon_${type}`;
  return html`<img class="icon" src="${getAssetImage(icon)}" alt="" />`;
}

const BADGES = ['fi-puzzle', 'fi-shield', 'fi-unlock', 'fi-crown', 'fi-trophy'];

/** Returns the icon class of a level's badge. */
export const getLevelBadge = (level: number): string => BADGES[Math.round(level / 20)] ?? 'fi-anchor';

/** Returns the style of a number in a badge: the longer the number, the smaller the font. */
export function dynamicSizeStyle(value: number | string): string {
  const length = String(value).length;
  const largest = document.body.classList.contains('arabic') ? 20 : 30;
  return `font-size:${largest - length}px;padding-top:${length + 4}px`;
}

/** Returns the bid that an auction suggests. */
export function quickBid(amount: number, bids?: number): number {
  if (bids === 0 && amount > 0) return amount + 1;
  return Math.max(Math.round(amount * 1.25), amount + 1);
}
