import { dict, string } from '../../../core/strings.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { entryOf } from '../../../vod/merge.ts';
import type { Cost } from '../../models/store.ts';
import { coinFor, picture } from '../../pictures.ts';
import { numberWithCommas } from '../words/formats.ts';

const NAMES = {
  icon_barnbucks: 'labelBarnBucks',
  icon_credits: 'labelCredits',
  icon_crop_coin: 'labelCropCoins',
} as const;
export type Coin = keyof typeof NAMES;

export const coinName = (key: Coin): string => string(NAMES[key]);

/** Returns the icon of a currency. Only the icon names the currency, so screen readers need its label. */
export const coin = (key: Coin, classes = 'icon'): Html => picture(key, classes, coinName(key));

const COINS: Record<string, Coin> = {
  bb: 'icon_barnbucks',
  bbs: 'icon_barnbucks',
  fc: 'icon_crop_coin',
  vc: 'icon_credits',
  'vc-strict': 'icon_credits',
};

/** Amounts with more characters use a smaller font. */
const LONG = 8;

/**
 * Returns an amount of money with its coin. Type "credits" shows as crop coins if the player can pay with them; "pp" is
 * real money. With `simple`, large amounts are abbreviated.
 */
export function moneyMarkup(type: string, amount: number | string, simple = false, itemId?: number): Html {
  const key = type === 'credits' ? coinFor(Number(amount), itemId) : entryOf(COINS, type);
  const real = type === 'pp';
  const text = numberWithCommas(amount, simple);
  return html`<span class="money inline ${text.length > LONG && 'long'}">${key && coin(key)}${real && '💲'}${text}${real && ' USD'}</span>`;
}

/** Returns a price with its coin. */
export const price = ({ payType, amount }: Cost): Html =>
  payType === 'free' ? dict('labelFree') : moneyMarkup(payType, amount);
