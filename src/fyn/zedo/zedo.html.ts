/*
 * Templates for the barn: the frame around the shelves, and the page of a single stack. They only
 * produce markup; the shelves, the box for friends' requests and the handlers are filled in by the
 * modules that draw them. Those modules find the elements by class and id, so these names are a
 * contract between the two sides.
 */
import { string, type TextKey } from '../../core/strings.ts';
import { type Html, html } from '../../platform/markup.ts';
import type { Barn, Stack } from '../models/inventory.ts';
import { sGiftProgress } from '../models/superGifts.ts';
import { itemImage, rarityStars } from '../ui/controls/itemImage.ts';
import { price } from '../ui/money/price.ts';
import { FILTERS } from './filters.ts';

/**
 * Compares stacks, not items, with the size: 7 stacks of 50 items in a barn for 20 read "7/20".
 */
export const fill = ({ stacks, maxSize }: Barn): string => `${stacks.length}/${maxSize}`;

/**
 * The options follow the order of FILTERS, and the view finds the chosen filter by its index in
 * that same order. Adding or sorting options here alone would select the wrong filter.
 */
export const zedo = (barn: Barn): Html => html`
  <div class="inventory wide">
    <div class="barnBar">
      <select class="plank filters" aria-label="${string('labelShow')}">
        ${Object.entries(FILTERS).map(([name, { label }]) => html`<option value="${name}">${string(label)}</option>`)}
      </select>
      <button class="plank select">${string('buttonSelect')}</button>
      <button class="plank recall">${string('btnRecall')}</button>
      <button class="plank zedoStatus" title="${string('labelMoreRoom')}">
        <span class="detail">${fill(barn)}</span><i class="fi-widget"></i>
      </button>
    </div>
    <div class="shelves"></div>
  </div>`;

/** What the page of a stack needs in addition to the stack itself. */
export interface StackView {
  /**
   * Already merged with the details of the catalogue item.
   */
  stack: Stack;
  /**
   * Hides the button for moving the stack to the top.
   */
  isFirst: boolean;
  canTogglePublic: boolean;
  /** Text of the button for using the items. Undefined if they cannot be used. */
  useLabel?: TextKey;
  canAuction: boolean;
}

/**
 * Only false leaves the line out. An empty text would still produce an empty list entry.
 */
const note = (text: string | Html | false): Html => (text === false ? html`` : html`<li>${text}</li>`);

/**
 * The VIP rule is checked first, so it wins even if canList is also set.
 */
const auctionNote = ({ canList, canListVipOnly }: Stack): string => {
  if (canListVipOnly) return string('storeAuctionableVipOnly');
  return string(canList ? 'storeAuctionable' : 'storeNotAuctionable');
};

/**
 * Buttons that do not apply are left out instead of being disabled.
 */
export const stackDetail = ({ stack, isFirst, canTogglePublic, useLabel, canAuction }: StackView): Html => {
  const {
    itemDisplayName,
    count,
    rarity,
    sellPrice = 0,
    canStackInventory,
    feedsItemIds,
    foodAmount,
    foodRequired,
    canNotSell,
    superGiftCycle,
    superGiftProg = 0,
  } = stack;
  // Calculated in any case, but shown only if the stack has a cycle.
  const superGift = sGiftProgress(superGiftProg, superGiftCycle);
  const button = (id: string, key: TextKey, shown: boolean, kind = ''): Html =>
    shown ? html`<button class="button ${kind}" id="${id}">${string(key)}</button>` : html``;
  // The price is that of the whole stack: 3 items at 5 each show 15. The line about food compares
  // with undefined, so an animal that has eaten nothing still shows its 0.
  return html`
      ${
        canTogglePublic &&
        html`<label class="publicDisplayToggle">${string('labelPublic')}<button class="publicSwitch"></button></label>`
      }
      <button class="about">
        <span class="stage">${itemImage(stack)}</span>
        <h2 class="title">${itemDisplayName} (${count}) <i class="fi-info"></i></h2>
        ${rarityStars(rarity)}
      </button>
      <ul class="notes">
        ${note(price({ payType: 'bbs', amount: sellPrice * count }))}
        ${note(canStackInventory ? `${string('storeStacks')} ${canStackInventory}` : string('storeStacksUnlimited'))}
        ${note(auctionNote(stack))}
        ${note(Boolean(superGiftCycle) && string('labelSuperGift', superGift.count, superGift.cycle))}
        ${note(Boolean(feedsItemIds) && string('labelIsFoodItem'))}
        ${note(
          foodAmount !== undefined &&
            foodRequired !== undefined &&
            `${string('labeProgressFood')}: ${string('bodyFraction', foodAmount, foodRequired)}`,
        )}
      </ul>
      <div class="friendlyFarmerBox" hidden></div>
      <div class="footer">
        ${button('sellItem', 'buttonSell', !canNotSell)}
        ${button('useItem', useLabel ?? 'buttonUse', Boolean(useLabel))}
        ${button('listItem', 'buttonList', canAuction, 'quiet')}
        ${button('moveToTop', 'buttonMoveToTop', !isFirst, 'quiet')}
      </div>`;
};
