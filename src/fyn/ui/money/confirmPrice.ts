import { dict, string, type TextKey } from '../../../core/strings.ts';
import { type Html, html } from '../../../platform/markup.ts';
import type { Cost } from '../../models/store.ts';
import { confirm } from '../dialogs/confirm.ts';
import { price } from './price.ts';

/** Returns the text of a question that contains the price. */
export type Question = (price: Html) => Html;

/** Returns a question with the price below its text. */
export const priceBelow =
  (text: TextKey): Question =>
  (price) =>
    html`${string(text)}<br>${price}`;

export interface Purchase {
  /** URL of the item's picture. */
  image?: string;
  question?: Question;
  /** Additional information that the player needs before they confirm. */
  terms?: string;
}

/** Asks for confirmation before the player pays. */
export function confirmPrice(
  cost: Cost,
  pay: () => void,
  { image, question = buyFor, terms }: Purchase = {},
): void {
  confirm({ body: html`${question(price(cost))}${terms && html`<br>${terms}`}`, image }, pay);
}

const buyFor: Question = (price) => dict('bodyCreditPurchaseConfirm', price);
