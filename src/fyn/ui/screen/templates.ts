import { type Html, html, type Piece } from '../../../platform/markup.ts';
import type { Item } from '../../models/items.ts';
import { itemImage } from '../controls/itemImage.ts';
import { progressBar } from '../controls/progressBar.ts';
import { processUserInput } from '../controls/userInput.ts';
import { moneyMarkup } from '../money/price.ts';
import { userDisplay, userLevelBadge, xp } from '../players/names.ts';
import { numberWithCommas } from '../words/formats.ts';
import { chatItem } from '../words/processString.ts';

type Amount = number | string;

interface Price {
  /** In credits, or in crop coins if `cropCoin` is set. */
  vcPrice?: Amount;
  oldVcPrice?: Amount;
  cropCoin?: unknown;
  /** In barn bucks. */
  bbsPrice?: Amount;
  buyPrice?: Amount;
  oldBuyPrice?: Amount;
}

/** A price or a reward, after the crossed-out amount before a discount. */
function money({ vcPrice, oldVcPrice, cropCoin, buyPrice, bbsPrice = buyPrice, oldBuyPrice }: Price): Html {
  const coins = cropCoin ? 'fc' : 'vc';
  const amount = (type: string, now?: Amount, before?: Amount): Piece =>
    now !== undefined &&
    html`${before && html`<s>${numberWithCommas(before)}</s> `}${moneyMarkup(type, now)}`;
  return html`${amount(coins, vcPrice, oldVcPrice)} ${amount('bbs', bbsPrice, oldBuyPrice)}`;
}

/** A short message to all friends, with room for the sender's picture. */
const chatShoutout = (text: string): Html => html`
  <div class="shoutout flexBoxH vcenter">
    <i class="fi-megaphone" style="flex: 0 0 5%"></i>
    <span class="profilePicBox" style="flex: 0 0 10%; height: auto; aspect-ratio: 1"></span>
    <span class="text flex1">${text}</span>
  </div>`;

/** Buttons to view an item or to buy it. */
const farmBuyItemPrompt = ({ btnLabel }: { btnLabel: string }): Html => html`
  <div class="centerChild">
    <div class="btnBox">
      <button class="button title">Info</button>
      <button class="button" id="buyItem">${btnLabel}</button>
    </div>
  </div>`;

/**
 * Markup that several screens share, by name, for code that gets the name as data. Screens call the functions directly,
 * and keep their own markup to themselves.
 */
const templates = {
  money,
  xp: (context: { xp: number }) => xp(context.xp),
  progress: ({ percent, progress }: { percent: number; progress: Piece }) => progressBar(percent, progress),
  itemImage,
  userDisplay,
  userLevelBadge,
  /** A fact about a player, such as when they joined. */
  userBadge: (value: Piece) =>
    html`<span class="levelTube ${String(value)}"><span class="levelDisplay">${value}</span></span>`,
  userInput: ({ msg }: { msg: string }) => processUserInput(msg),
  chatItem,
  chatItems: (items: readonly { item: Item; text: string }[]) => html`${items.map(chatItem)}`,
  chatShoutout,
  farmBuyItemPrompt,
};

type Templates = typeof templates;
type Template = (context: never) => Html;

export function getTemplate<K extends keyof Templates>(name: K): Templates[K];
export function getTemplate(name: string): Template | undefined;
export function getTemplate(name: string): Template | undefined {
  return Object.hasOwn(templates, name) ? templates[name as keyof Templates] : undefined;
}
