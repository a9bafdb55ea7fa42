import { string } from '../../core/strings.ts';
import { setContent } from '../../platform/dom.ts';
import { type Html, html, type Piece } from '../../platform/markup.ts';
import { onClick } from '../../widgets/taps.ts';
import type { GamesId } from '../api/records.ts';
import { showItemInfo, showUserProfile } from '../doors.ts';
import { auctionCurrency, type Listing } from '../models/auctions.ts';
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

/** A dialog about an auction. A tap on the item or on a player opens their details. */
export class fyn_auctionDialog<O extends AuctionOptions = AuctionOptions> extends fyn_dialog<O> {
  /** Names of the seller and the bidders, as soon as they have loaded. */
  protected readonly names: Record<GamesId, Html> = {};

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

  /** Adds the names when they have loaded, so that the other facts are visible earlier. */
  protected nameUsers(facts: HTMLElement): void {
    const users = [...facts.querySelectorAll<HTMLElement>('.user')];
    const idOf = ({ dataset }: HTMLElement): GamesId => dataset.player ?? '';
    drawNames(users.map(idOf), (names) => {
      Object.assign(this.names, names);
      for (const user of users) setContent(user, names[idOf(user)] ?? string('unknown'));
    });
  }
}

export const goods = ({ quantity }: Listing, item: Item): Html => html`
  <div class="goods">
    ${itemImage(item)}
    <div class="said">
      <button class="itemName link">${item.itemDisplayName} <i class="fi-info"></i></button>
      <small>${string('labelMultiplyBy', quantity)} ${rarityStars(item.rarity)}</small>
    </div>
  </div>`;

export const fact = (label: string, value: Piece): Html => html`<dt>${label}</dt><dd>${value}</dd>`;

export const playerFact = (label: string, userId: GamesId, name: Html | string = ''): Html =>
  fact(label, html`<button class="user link" data-player="${userId}">${name}</button>`);

export const amountOf = (listing: Listing, amount = listing.bidAmount): Html =>
  moneyMarkup(auctionCurrency(listing), amount);
