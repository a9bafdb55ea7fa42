import { serverText, string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { prefersReducedMotion } from '../../../widgets/gcss.ts';
import type { NotificationDetail, PlotCrd } from '../../api/records.ts';
import { barnOnScreen, plotOnScreen } from '../../landmarks.ts';
import { type Item, theItem } from '../../models/items.ts';
import { itemImage, rarityStars, wonItem } from '../controls/itemImage.ts';
import { animateAndRemove, bump, flightOrigin, fly, spotOf } from '../screen/flights.ts';
import { type NotificationOptions, showNotification } from './notification.ts';
import { smokeySimple } from './toast.ts';

/** Milliseconds. How long a note rises, and how long it stays in place if animations are off. */
const RISE_DURATION = 2800;
const STILL_DURATION = 4000;
const APART = 250;
/** The flying pictures for one kind of item: their number, and their width in pixels. */
const MAX_PICTURES = 6;
const MAX_WIDTH = 44;
/** Milliseconds. This flight is short, because the plot changes without waiting for it. */
const SWIFT = 400;

type Pictured = Pick<Item, 'itemImgUrl'>;

/** Shows an item that the player has received: above the plot that it comes from, or in a notice. */
export function showReceivedItem(notice: NotificationDetail, crd?: PlotCrd): void {
  const { type, itemId = 0, count = 1, bonus = 0, result, titleKey, msgKey = type } = notice;
  theItem.one(
    itemId,
    (item) => {
      if (crd) {
        const more = bonus > 0 && html`<b class="bonus" dir="ltr">+${bonus}</b>`;
        const plot = plotOnScreen(crd);
        const shown = make(
          'div',
          'itemCount',
          html`${itemImage(item, item.itemDisplayName)}×${count}${more}${rarityStars(item.rarity)}`,
        );
        if (plot) rise(shown, plot);
        flyToBarn(item, plot, count + bonus);
        return;
      }
      const rare = result === 'Rare';
      showItemWon(item, {
        title: rare ? 'titleRareItem' : translated(titleKey),
        msg: html`${serverText(msgKey + (bonus > 0 ? 'Bonus' : ''), `${count} ${item.itemDisplayName}`, bonus)}`,
        class: rare ? 'rare' : undefined,
      });
    },
    () => smokeySimple(string('labelNotFound')),
  );
}

/** Shows a notice about a new item in the barn. When the notice closes, the item flies there. */
export function showItemWon(item: Item, options: Omit<NotificationOptions, 'images'>): void {
  const notice = showNotification({ ...options, images: wonItem(item) });
  notice.modal.classList.add('festive');
  notice.closed.addListener(() => flyToBarn(item, notice.modal.querySelector('.itemImage')));
}

/** Lets a received item fly to the barn, from the given element or else from the last touched place. */
export function flyToBarn(item: Pictured, place?: Element | null, count = 1): void {
  const barn = barnOnScreen();
  const [from, to] = [spotOf(place) ?? flightOrigin(), spotOf(barn)];
  if (!from || !to) return;
  const width = Math.min(place?.clientWidth ?? MAX_WIDTH, MAX_WIDTH);
  const landed = (): void => bump(barn);
  void fly({
    picture: item.itemImgUrl,
    width,
    from,
    to,
    scale: 0.6,
    count: Math.min(count, MAX_PICTURES),
    landed,
  });
}

/** Lets an item fly from the barn to the place where it is used. */
export function flyFromBarn({ itemImgUrl: picture }: Pictured, place: Element): void {
  const barn = barnOnScreen();
  const [from, to] = [spotOf(barn), spotOf(place)];
  if (!from || !to) return;
  bump(barn);
  const landed = (): void => bump(place.querySelector('.itemImage'));
  void fly({ picture, width: MAX_WIDTH, from, to, scale: 0.6, duration: SWIFT, landed });
}

const translated = (key?: string): Html | undefined => (key ? html`${serverText(key)}` : undefined);

/** Returns the element that contains all notes. Its role lets screen readers read them out. */
function notes(): HTMLElement {
  const known = document.getElementById('notes');
  if (known) return known;
  const place = make('div');
  Object.assign(place, { id: 'notes', role: 'log' });
  document.body.append(place);
  return place;
}

/** Shows a note that rises from an element and fades out. Notes from the same place start one after another. */
export function rise(content: HTMLElement | string, from: Element): void {
  if (document.hidden) return;
  const note = typeof content === 'string' ? make('div', 'said', content) : content;
  const { left, top, width } = from.getBoundingClientRect();
  note.classList.add('scrollingText');
  // Notes from the farm appear below the dialogs over it.
  note.classList.toggle('overDialogs', Boolean(from.closest('.gc_fullscreen')));
  notes().append(note);
  // Keeps the whole note in the window, even above a plot at its edge.
  const half = note.offsetWidth / 2;
  const middle = Math.max(Math.min(left + width / 2, innerWidth - half), half);
  const place = { left: `${middle}px`, top: `${top}px` };
  const others = [...document.querySelectorAll<HTMLElement>('.scrollingText')];
  const before = others.filter(({ style }) => style.left === place.left && style.top === place.top).length;
  Object.assign(note.style, place);
  const [small, high] = prefersReducedMotion() ? ['none', 'none'] : ['scale(0.6)', 'translateY(-5rem)'];
  const frames = [
    { opacity: 0, transform: small },
    { opacity: 1, offset: 0.15 },
    { opacity: 1, offset: 0.7 },
    { opacity: 0, transform: high },
  ];
  void animateAndRemove(note, frames, {
    duration: prefersReducedMotion() ? STILL_DURATION : RISE_DURATION,
    delay: before * APART,
    easing: 'ease-out',
    fill: 'backwards',
  });
}
