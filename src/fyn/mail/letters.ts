import { numeral } from '../../core/language.ts';
import { dict, serverText, string, type TextKey } from '../../core/strings.ts';
import { linkOf } from '../../kp/chats.ts';
import { setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { theIMsgs } from '../../vod/caches/messages.ts';
import { isRecord } from '../../vod/merge.ts';
import type { MessageContent } from '../../vod/records.ts';
import { id, number, text } from '../../vod/shapes.ts';
import type { ItemId } from '../api/records.ts';
import { cachedDisplayName, getFriendlyDisplay } from '../models/blocks.ts';
import { theInventory } from '../models/inventory.ts';
import { type Item, theItem } from '../models/items.ts';
import { LETTER } from '../models/letterTypes.ts';
import { picture } from '../pictures.ts';
import { processUserInput } from '../ui/controls/userInput.ts';
import { moneyMarkup } from '../ui/money/price.ts';
import { chatItem, processString } from '../ui/words/processString.ts';
import './texts.ts';

/** The content of letters. Those from the game are drawn by their type. Data that needs a request is added later. */

const SYSTEM = '0000000000';

/** The game's own account, which cannot receive answers. */
export const isSystem = (userId: string): boolean => userId.includes(SYSTEM);

type Fill = (drawn: Html) => void;
type Draw = (content: MessageContent, fill: Fill) => void;

interface Counted {
  itemId: ItemId;
  count: number;
}

const amount = (value: unknown): number => number(value) ?? 0;

const AUCTIONS: Record<number, { title: TextKey; icon: string }> = {
  [LETTER.outbid]: { title: 'titleAuctionOutbid', icon: 'Outbid50' },
  [LETTER.sold]: { title: 'titleAuctionSold', icon: 'CashDeposited50' },
  [LETTER.won]: { title: 'titleAuctionWon', icon: 'AuctionClosed50' },
  [LETTER.ended]: { title: 'titleAuctionEnded', icon: 'AuctionClosed50' },
};

const DRAWINGS: Record<number, Draw> = {
  [LETTER.byKey]: (content, fill) => {
    // The server sends a text key and its parameters.
    const key = text(content.key);
    if (key) processString({ key, fills: content.fills }, fill);
  },
  [LETTER.outbid]: auction,
  [LETTER.sold]: auction,
  [LETTER.won]: auction,
  [LETTER.ended]: auction,
  [LETTER.reward]: (content, fill) => fill(html`${levelReward(content)}`),
  [LETTER.loot]: ({ items }, fill) =>
    withItems(countedOf(items), (cells) => fill(loot('bodyMysteryLoot', cells))),
  [LETTER.planting]: ({ initiator }, fill) => {
    const userId = id(initiator) ?? '';
    fill(dict('msgPlantingTradeInitiated', cachedDisplayName(userId)));
    getFriendlyDisplay(userId, ({ display }) => fill(dict('msgPlantingTradeInitiated', display)));
  },
  [LETTER.subscription]: ({ rewards }, fill) => {
    const { rewardList } = isRecord(rewards) ? rewards : {};
    withItems(countedOf(rewardList), (cells) => fill(loot('bodySubsReward', cells)));
  },
};

/** Returns the text of a letter immediately. Content that takes longer replaces it later. */
export function drawLetter(content: MessageContent, row: () => HTMLElement | undefined): Html {
  let drawn = typed(content);
  let placed = false;
  DRAWINGS[content.type ?? 0]?.(content, (better) => {
    const place = placed ? row()?.querySelector('.msg') : undefined;
    if (place) setContent(place, better);
    else drawn = better;
  });
  placed = true;
  return drawn;
}

/** Short text below the partner's name. */
export const summaryOf = (content: MessageContent): string => theIMsgs.text(content, serverText);

const typed = (content: MessageContent): Html =>
  html`${processUserInput(summaryOf(content))}${linkOf(content)}`;

function levelReward(content: MessageContent): string {
  const [levels, bbs, vc] = [content.levels, content.bbs, content.vc].map(amount);
  if ('totalCredits' in content) return string('msgCreditReward', levels, amount(content.totalCredits));
  if (bbs && vc) return string('msgBBAndCreditReward', levels, bbs, vc);
  if (bbs) return string('msgBBReward', levels, bbs);
  return vc ? string('msgCreditReward', levels, vc) : summaryOf(content);
}

function auction(content: MessageContent, fill: Fill): void {
  const looks = AUCTIONS[content.type ?? 0];
  if (!looks) return;
  theInventory.forget();
  const { item } = content;
  const itemId = isRecord(item) ? amount(item.itemId) : 0;
  withItems(itemId ? [{ itemId, count: 1 }] : [], (cells) =>
    fill(html`
      <div class="mailAuction">
        <h4>${picture(looks.icon)} ${string(looks.title)}</h4>
        ${cells}
        ${sums(content)}
        <button class="button viewAuction" data-listing="${id(content.listingId)}">${string('buttonViewAuction')}</button>
      </div>`),
  );
}

/** Shows what the player has paid or earned in an auction. */
function sums({
  type,
  listingType,
  winBidAmount,
  maxBidAmount,
  feePercentage,
}: MessageContent): Html | undefined {
  const coin = listingType === 'standard' ? 'bbs' : 'vc';
  const line = (label: string, sum: number): Html => html`<p>${label}: ${moneyMarkup(coin, sum)}</p>`;
  const bid = amount(winBidAmount);
  if (type === LETTER.sold) {
    const fee = Math.ceil((bid * amount(feePercentage)) / 100);
    return html`${line(string('labelWinningBid'), bid)}${line(string('labelTransactionFee', amount(feePercentage)), fee)}${line(string('labelYourPayout'), bid - fee)}`;
  }
  if (type === LETTER.won) {
    return html`${line(string('labelWinningBid'), bid)}${line(string('labelYourRefund'), amount(maxBidAmount) - bid)}`;
  }
  return undefined;
}

/**
 * Reads items with their counts. Letters about subscriptions contain item ids, those about boxes contain partial item
 * records.
 */
function countedOf(items: unknown): Counted[] {
  if (!Array.isArray(items)) return [];
  return items.filter(isRecord).flatMap(({ itemId, item, count }) => {
    const found = amount(itemId ?? (isRecord(item) && item.itemId));
    return found ? [{ itemId: found, count: amount(count) || 1 }] : [];
  });
}

/** Shows placeholders until the items have loaded. */
function withItems(counted: Counted[], draw: (cells: Html[]) => void): void {
  draw(counted.map(() => html`<span class="item"><i></i><b>…</b></span>`));
  theItem.complete(
    counted,
    (found) => draw(found.map(({ item, count }) => chatItem({ item, text: countText(item, count) }))),
    () => draw([]),
  );
}

const loot = (title: TextKey, cells: Html[]): Html => html`
  <p>${string(title)}</p>
  <div class="mailLoot">${cells}</div>`;

/** For example "3 days" for a membership, or "×3". */
function countText({ itemDisplayName, displayUnits }: Item, count: number): string {
  if (count === 1) return itemDisplayName;
  if (displayUnits === 'numDays') return numeral(count, 'labelSDays');
  if (displayUnits) return serverText(`label${displayUnits.replace(/^num/, '')}`, count);
  return string('labelMultiplyBy', count);
}
