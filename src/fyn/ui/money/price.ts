import { dict } from '../../../core/strings.ts';
import { type Html, html } from '../../../platform/markup.ts';
import type { Cost } from '../../models/store.ts';
import { coinImg, getAssetImage } from '../../pictures.ts';
import { numberWithCommas } from '../words/formats.ts';

const COINS: Partial<Record<string, string>> = {
  bb: 'icon_barnbucks',
  bbs: 'icon_barnbucks',
  fc: 'icon_crop_coin',
  vc: 'icon_credits',
  'vc-strict': 'icon_credits',
};

/** A longer amount is written smaller. */
const LONG = 8;

/**
 * An amount of money with its coin. "credits" are shown as crop coins where the player can pay with them, "pp" is real
 * money. The simple form of a large amount is short.
 */
export function moneyMarkup(type: string, amount: number | string, simple = false, itemId?: number): Html {
  const key = COINS[type];
  const coin = type === 'credits' ? coinImg(Number(amount), itemId) : key && getAssetImage(key);
  const real = type === 'pp';
  const text = numberWithCommas(amount, simple);
  return html`<span class="money inline ${text.length > LONG && 'long'}">${
    coin && html`<img class="icon" src="${coin}" alt="">`
  }${real && '💲'}${text}${real && ' USD'}</span>`;
}

/** A price with its coin. */
export const price = ({ payType, amount }: Cost): Html =>
  payType === 'free' ? dict('labelFree') : moneyMarkup(payType, amount);
