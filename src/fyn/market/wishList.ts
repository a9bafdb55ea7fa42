import { dateText } from '../../core/dates.ts';
import { string, type TextKey } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { latest } from '../../platform/latest.ts';
import { type Html, html } from '../../platform/markup.ts';
import { theUser } from '../../vod/users.ts';
import { onClick } from '../../widgets/taps.ts';
import type { WishSlot } from '../api/endpoints/events.ts';
import type { GameError, GamesId } from '../api/records.ts';
import { showPedia } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { getFriendlyDisplay } from '../models/blocks.ts';
import { type Item, theItem } from '../models/items.ts';
import { clearWishes, theWishList } from '../models/social.ts';
import { retryButton } from '../ui/controls/buttons.ts';
import { fyn_store } from '../ui/controls/itemGrid.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { fyn_searchBar } from '../ui/controls/searchBar.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import { type fyn_modal, showModal } from '../ui/dialogs/modal.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { onError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import './texts.ts';

const MAX_WISHES = 20;
const DATE_FORMAT = 'yyyy/MM/dd HH:mm:ss';

type Found = WishSlot & { item: Item };
type Wish = Item & Pick<WishSlot, 'slotId' | 'gifter' | 'deliverTime'>;

interface WishListOptions extends DialogOptions {
  userId: GamesId;
}

class fyn_wishList extends fyn_dialog<WishListOptions> {
  private readonly place = make('div');
  private readonly latestRequest = latest();
  private grid: fyn_store<Wish> | undefined;

  protected override create(): void {
    super.create();
    const { userId } = this.options;
    this.element.id = 'wishList';
    if (userId === theUser.userId) {
      const bar = fyn_searchBar.on(make('div'));
      // Leads to the page of an item, where the player can add it to their wishes.
      bar.searched.addListener((text) => void showPedia(text));
      this.$body.append(bar.element);
    }
    this.$body.append(this.place);
    this.load();
    this.listen('fyn.wishes', () => this.load(), window);
  }

  private load(): void {
    const answered = this.latestRequest();
    const show = this.whileAlive(answered((found: Found[]) => this.list(found.map(wishOf))));
    const failed = this.whileAlive(
      answered((error: GameError) => {
        onError('wishlist')(error);
        this.showStatus(retryButton(() => this.load()));
      }),
    );
    this.showStatus(string('labelLoading'));
    theWishList.get(
      this.options.userId,
      { offset: 0, size: MAX_WISHES },
      ({ slots }) => theItem.complete(slots, show, failed),
      failed,
    );
  }

  /** Shows a text or a button until the wishes have loaded. */
  private showStatus(content: string | HTMLElement): void {
    if (!this.grid) setContent(this.place, make('div', 'emptyList', content));
  }

  private list(wishes: Wish[]): void {
    const choices = wishes.toSorted((a, b) => a.itemDisplayName.localeCompare(b.itemDisplayName));
    if (this.grid) return this.grid.update(choices);
    const Grid = fyn_store<Wish>;
    setContent(this.place);
    this.grid = Grid.on(this.place, { choices, empty: string('bodyNoWishes') });
    this.grid.open.addListener((wish) => showWish(wish, this.options.userId));
  }
}

const wishOf = ({ item, slotId, gifter, deliverTime }: Found): Wish => ({
  ...item,
  slotId,
  gifter,
  deliverTime,
});

function showWish(wish: Wish, owner: GamesId): void {
  const { gifter } = wish;
  const own = owner === theUser.userId;
  const open = opening()((giver: string) => {
    showModal(wishMarkup(wish, own, giver), { id: 'wishListItem' }, (layer) => {
      const actions: Record<string, () => void> = {
        '.listings': () => {
          location.hash = `#/auctions/item/${wish.itemId}`;
        },
        '.remove': () => removeFrom(layer, wish),
        '.grant': () => smokeySimple(string('msgVipFeatureComing')),
      };
      for (const [selector, action] of Object.entries(actions)) {
        const button = layer.element.querySelector(selector);
        if (button) onClick(button, action);
      }
    });
  });
  if (gifter) getFriendlyDisplay(gifter, ({ display }) => open(display));
  else open('');
}

export const wishMarkup = (wish: Wish, own: boolean, giver: string): Html => {
  const button = (id: string, key: TextKey, classes = 'quiet'): Html =>
    html`<button class="button ${id} ${classes}">${string(key)}</button>`;
  return html`
    <div class="modalContainer">
      <h2 class="title">${wish.itemDisplayName}</h2>
      <div class="pictures">${itemImage(wish)}</div>
      ${
        giver &&
        html`<p>${string('labelGrantedBy')} <b><bdi>${giver}</bdi></b><br>
          ${string('labelGrantedDate')} ${dateText(DATE_FORMAT, wish.deliverTime)}</p>`
      }
      <div class="footer">
        ${button('listings', 'labelListings', '')}
        ${own ? button('remove', 'labelRemoveFromWishList') : button('grant', 'labelGrantWish', 'quiet disabled')}
      </div>
    </div>`;
};

/** Removes a wish. If the server no longer has it, the result is the same. */
function removeFrom(layer: fyn_modal, { slotId, itemDisplayName }: Wish): void {
  const gone = (): void => {
    clearWishes();
    smokeySimple(string('msgRemovedFromWishList', itemDisplayName));
    layer.close();
  };
  sendChange(layer, (...callbacks) => fyn.api.removeFromWishList(slotId, ...callbacks), {
    onSuccess: gone,
    explainError: (error) => (error.name === 'ItemNotInWishList' ? gone() : onError('wishlist')(error)),
    onLostResponse: () => {
      clearWishes();
      layer.close();
    },
  });
}

export function showWishList(userId: GamesId): void {
  if (userId === theUser.userId) {
    fyn_wishList.on(make('div'), { userId, title: string('titleMyWishList') });
    return;
  }
  const open = opening()(({ display }: { display: string }) =>
    fyn_wishList.on(make('div'), { userId, title: string('titleWishList', display) }),
  );
  getFriendlyDisplay(userId, open);
}
