import { type Html, html } from '../../platform/markup.ts';
import { getString, type StringRef } from './formats.ts';
import { type fyn_modal, showModal } from './modal.ts';

const REVEAL = 250;

export interface NotificationOptions {
  title?: StringRef;
  msg?: StringRef;
  /** What the notice shows, such as items or a stock picture. */
  images?: Html[];
  class?: string;
}

/** Tells the player something that a tap sends away, one on a button of the notice included. */
export function showNotification(
  options: NotificationOptions,
  shown?: (notice: fyn_modal) => void,
): fyn_modal {
  return showModal(
    notificationModal(options),
    { id: 'notification', selfClose: true, delay: REVEAL },
    (notice) => {
      if (options.class) notice.modal.classList.add(options.class);
      shown?.(notice);
    },
  );
}

const notificationModal = ({ title, msg, images = [] }: NotificationOptions): Html => html`
  <div class="modalContainer notice">
    ${title && html`<h2 class="title">${getString(title)}</h2>`}
    ${images.length > 0 && html`<div class="pictures">${images}</div>`}
    ${msg && html`<p class="msg">${getString(msg)}</p>`}
  </div>`;
