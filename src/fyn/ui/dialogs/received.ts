import { serverText, string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { isCalm } from '../../../widgets/gcss.ts';
import type { NotificationDetail, PlotCrd } from '../../api/records.ts';
import { barnOnScreen, plotOnScreen } from '../../landmarks.ts';
import { type Item, theItem } from '../../models/items.ts';
import { itemImage, rarityStars, wonItem } from '../controls/itemImage.ts';
import { pass, play, spotOf } from '../screen/flights.ts';
import { showNotification } from './notification.ts';
import { smokeySimple } from './toast.ts';

const LIFE = 4000;
const APART = 250;

/** Shows what the player has received: over the plot from which it came, or in a notice. */
export function showReceivedItem(notice: NotificationDetail, crd?: PlotCrd): void {
  const { type, itemId = 0, count = 1, bonus = 0, result, titleKey, msgKey = type } = notice;
  theItem.one(
    itemId,
    (item) => {
      if (crd) {
        const more = bonus > 0 && html`<b class="bonus">+${bonus}</b>`;
        const plot = plotOnScreen(crd);
        const shown = make(
          'div',
          'itemCount',
          html`${itemImage(item)}×${count}${more}${rarityStars(item.rarity)}`,
        );
        if (plot) rise(shown, plot);
        flyToBarn(item, plot);
        return;
      }
      const rare = result === 'Rare';
      showNotification({
        title: rare ? 'titleRareItem' : said(titleKey),
        msg: html`${serverText(msgKey + (bonus > 0 ? 'Bonus' : ''), `${count} ${item.itemDisplayName}`, bonus)}`,
        images: wonItem(item),
        class: rare ? 'rare' : undefined,
      });
    },
    () => smokeySimple(string('labelNotFound')),
  );
}

/** What the player has received somewhere is in the barn by now. */
export function flyToBarn({ itemImgUrl: picture }: Item, place: Element | null): void {
  const [from, to] = [spotOf(place), spotOf(barnOnScreen())];
  if (place && from && to) play({ picture, width: place.clientWidth / 2, from, to, scale: 0.6 });
}

const said = (key?: string): Html | undefined => (key ? html`${serverText(key)}` : undefined);

/** Lets a note rise from a place and fade. Notes that come at once rise one after the other. */
export function rise(said: HTMLElement | string, from: Element): void {
  if (document.hidden) return;
  const note = typeof said === 'string' ? make('div', 'said', said) : said;
  const { left, top, width } = from.getBoundingClientRect();
  const before = document.querySelectorAll('.scrollingText').length;
  note.classList.add('scrollingText');
  // What rises from the farm passes beneath the dialogs over it.
  note.classList.toggle('overDialogs', Boolean(from.closest('.gc_fullscreen')));
  document.body.append(note);
  // All of it is seen, also above a plot at the edge.
  const half = note.offsetWidth / 2;
  const middle = Math.max(Math.min(left + width / 2, innerWidth - half), half);
  Object.assign(note.style, { left: `${middle}px`, top: `${top}px` });
  // Without motion, it stands still for as long.
  const [small, high] = isCalm() ? ['none', 'none'] : ['scale(0.6)', 'translateY(-5rem)'];
  const frames = [
    { opacity: 0, transform: small },
    { opacity: 1, offset: 0.15 },
    { opacity: 1, offset: 0.7 },
    { opacity: 0, transform: high },
  ];
  void pass(note, frames, { duration: LIFE, delay: before * APART, easing: 'ease-out', fill: 'backwards' });
}
