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
 * The picture of an item, with the marks of a friend's variety and of an heirloom. It needs a name where none stands
 * beside it.
 */
export const itemImage = ({ itemImgUrl, isFriend, rarity }: Shown, name = ''): Html => html`
  <span class="itemImage ${rarity && `heirloom heirloom${rarity}`}">
    <img src="${itemImgUrl}" alt="${name}">
    ${Boolean(isFriend) && html`<span class="friendMark">${picture('friend_plot')}</span>`}
  </span>`;

/** An item that a notice is about: its picture, and how rare it is. */
export const wonItem = (item: Shown): Html[] => [itemImage(item), rarityStars(item.rarity)];

/** How rare an item is. */
export const rarityStars = (rarity?: string): Html => {
  const stars = STARS[rarity ?? ''];
  return stars ? html`<span class="stars">${'★'.repeat(stars)}</span>` : html``;
};
