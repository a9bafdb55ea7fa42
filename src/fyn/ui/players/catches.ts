import { string } from '../../../core/strings.ts';
import { type Html, html } from '../../../platform/markup.ts';
import type { Catch } from '../../api/endpoints/teams.ts';
import type { ItemId } from '../../api/records.ts';
import type { FishQuest } from '../../models/fishing.ts';
import { theItem } from '../../models/items.ts';
import { getImageUrl, picture } from '../../pictures.ts';
import { itemImage } from '../controls/itemImage.ts';
import { kilograms } from '../words/formats.ts';

/** Returns the picture of a fish, or a general one while the item is not loaded. */
export function fishImage(itemId: ItemId | undefined, otherwise = 'fish_none'): Html {
  const item = itemId && theItem.known(itemId);
  return item ? itemImage(item) : html`<span class="itemImage">${picture(otherwise)}</span>`;
}

/** Returns the picture for a fishing quest: a certain fish, something else, or any fish. */
export function questImage({ item, icon }: FishQuest): Html {
  if (item || !icon) return fishImage(item, 'fish_float');
  return itemImage({ itemImgUrl: getImageUrl({ icon }) });
}

const PLACES = 3;

/** Shows the player's best catches of the week. The first place has a crown, even while it is empty. */
export const myCatches = (catches: readonly Catch[]): Html => html`
  <div class="myCatches">
    <h2>${string('titleMyFish')} <b>${kilograms(catches.reduce((sum, { w }) => sum + w, 0))}</b></h2>
    <ol>
      ${Array.from({ length: PLACES }, (_, i) => place(catches[i], i === 0))}
    </ol>
  </div>`;

const place = (caught: Catch | undefined, isBest: boolean): Html => html`
  <li>
    ${isBest && picture('fish_crown', 'crown')}${fishImage(caught?.id)}
    ${caught ? html`<small>${theItem.known(caught.id)?.itemDisplayName}</small><b>${kilograms(caught.w)}</b>` : html`<small>${string('labelNoFish')}</small>`}
  </li>`;
