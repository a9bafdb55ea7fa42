import { type Html, html } from '../../../platform/markup.ts';
import { itemImage } from '../controls/itemImage.ts';
import { smokey } from './toast.ts';

/** Shows a toast about an item, with its picture. */
export const smokeyItem = (item: Parameters<typeof itemImage>[0], text: string | Html): void =>
  smokey(html`<span class="pictureToast">${itemImage(item)}<span>${text}</span></span>`);
