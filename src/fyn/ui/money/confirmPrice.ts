import { dict } from '../../../core/strings.ts';
import { html } from '../../../platform/markup.ts';
import type { Cost } from '../../models/store.ts';
import { confirm } from '../dialogs/confirm.ts';
import { price } from './price.ts';

interface Purchase {
  /** The address of its picture. */
  image?: string;
  /** What to ask in place of "Buy this?". The price stands below it. */
  question?: string;
  /** What the player should know before. */
  terms?: string;
}

/** Asks before the player pays. */
export function confirmPrice(cost: Cost, pay: () => void, { image, question, terms }: Purchase = {}): void {
  const asked = question
    ? html`${question}<br>${price(cost)}`
    : dict('bodyCreditPurchaseConfirm', price(cost));
  confirm({ body: html`${asked}${terms && html`<br>${terms}`}`, image }, pay);
}
