import { type Html, html } from '../../../platform/markup.ts';
import type { ItemRecord } from '../../api/records.ts';
import { picture } from '../../pictures.ts';

const STARS: Partial<Record<string, number>> = { Common: 1, Rare: 2, Epic: 3, Legendary: 4, Uber: 5 };

interface Shown {
  itemImgUrl: string;
  isFriend?: ItemRecord['isFriend'];
  rarity?: string;
}

/**
 * Returns the picture of an item, with marks for a friend's variety and for heirlooms. Pass the name if it is not shown
 * beside the picture.
 */
export const itemImage = ({ itemImgUrl, isFriend, rarity }: Shown, name = ''): Html => html`
  <span class="itemImage ${rarity && `heirloom heirloom${rarity}`}">
    <img src="${itemImgUrl}" alt="${name}">
    ${Boolean(isFriend) && html`<span class="friendMark">${picture('friend_plot')}</span>`}
  </span>`;

/** Returns the picture and the rarity of an item, for a notice. */
export const wonItem = (item: Shown): Html[] => [itemImage(item), rarityStars(item.rarity)];

/** Returns the rarity of an item as stars. */
export const rarityStars = (rarity?: string): Html => {
  const stars = STARS[rarity ?? ''];
  return stars ? html`<span class="stars">${'★'.repeat(stars)}</span>` : html``;
};
