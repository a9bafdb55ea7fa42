import { dict, string, type TextKey } from '../../../core/strings.ts';
import { type Html, html } from '../../../platform/markup.ts';
import type { Cost } from '../../models/store.ts';
import { confirm } from '../dialogs/confirm.ts';
import { price } from './price.ts';

/** The text of a question, with the price in it. */
export type Question = (price: Html) => Html;

/** A question whose text has no place for the price. */
export const priceBelow =
  (text: TextKey): Question =>
  (price) =>
    html`${string(text)}<br>${price}`;

export interface Purchase {
  /** The address of its picture. */
  image?: string;
  question?: Question;
  /** What the player should know before. */
  terms?: string;
}

/** Asks before the player pays. */
export function confirmPrice(
  cost: Cost,
  pay: () => void,
  { image, question = buyFor, terms }: Purchase = {},
): void {
  confirm({ body: html`${question(price(cost))}${terms && html`<br>${terms}`}`, image }, pay);
}

const buyFor: Question = (price) => dict('bodyCreditPurchaseConfirm', price);
