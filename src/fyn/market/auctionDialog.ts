import { string } from '../../core/strings.ts';
import { type Html, html, type Piece } from '../../platform/markup.ts';
import { onClick } from '../../widgets/taps.ts';
import type { GamesId } from '../api/records.ts';
import { showItemInfo, showUserProfile } from '../doors.ts';
import { type Listing, moneyOf } from '../models/auctions.ts';
import type { Item } from '../models/items.ts';
import { itemImage, rarityStars } from '../ui/controls/itemImage.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import { offerVip } from '../ui/money/offers.ts';
import { moneyMarkup } from '../ui/money/price.ts';
import { drawNames } from '../ui/players/names.ts';
import './texts.ts';

export interface AuctionOptions extends DialogOptions {
  listing: Listing;
  item: Item;
}

export type Names = Record<GamesId, Html>;

/** A dialog about goods: their name leads to what they are, and the name of a player to who that is. */
export class fyn_auctionDialog<O extends AuctionOptions = AuctionOptions> extends fyn_dialog<O> {
  protected override create(): void {
    super.create();
    this.element.classList.add('auctionDialog');
    onClick(this.$body, (target) => {
      const { player } = target.closest<HTMLElement>('.user')?.dataset ?? {};
      if (player) showUserProfile(player);
      else if (target.closest('.itemName')) showItemInfo(this.options.item.itemId);
      else if (target.closest('.vipOnly')) offerVip();
    });
  }
}

/** Those who sell and bid, by name. */
export const namesOf = ({ sellerId, bidderId }: Listing, callback: (names: Names) => void): void =>
  drawNames(
    [sellerId, bidderId].filter((id) => id !== undefined),
    callback,
  );

export const goods = ({ quantity }: Listing, item: Item): Html => html`
  <div class="goods">
    ${itemImage(item)}
    <div class="said">
      <button class="itemName link">${item.itemDisplayName} <i class="fi-info"></i></button>
      <small>${string('labelMultiplyBy', quantity)} ${rarityStars(item.rarity)}</small>
    </div>
  </div>`;

export const fact = (label: string, value: Piece): Html => html`<dt>${label}</dt><dd>${value}</dd>`;

export const playerFact = (label: string, userId: GamesId, name: Html | undefined): Html =>
  fact(label, html`<button class="user link" data-player="${userId}">${name ?? string('unknown')}</button>`);

export const amountOf = (listing: Listing, amount = listing.bidAmount): Html =>
  moneyMarkup(moneyOf(listing), amount);
