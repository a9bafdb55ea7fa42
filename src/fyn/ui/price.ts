import { type Html, html } from '../../platform/markup.ts';
import type { PayType } from '../api/records.ts';
import type { Cost } from '../models/store.ts';
import { numberWithCommas } from './formats.ts';
import { getAssetImage } from './pictures.ts';

const COINS: Partial<Record<PayType, string>> = {
  bb: 'icon_barnbucks',
  bbs: 'icon_barnbucks',
  fc: 'icon_crop_coin',
  vc: 'icon_credits',
};

/** A price with its coin. */
export function price({ payType, amount }: Cost): Html {
  const coin = COINS[payType];
  if (!coin) return html`<b class="price">$${amount}</b>`;
  return html`<b class="price"><img src="${getAssetImage(coin) ?? ''}" alt="">${numberWithCommas(amount)}</b>`;
}
