import { dict, string, type TextKey } from '../../../core/strings.ts';
import { Html, html } from '../../../platform/markup.ts';
import { type fyn_modal, showModal } from './modal.ts';

const REVEAL = 250;

export interface NotificationOptions {
  /** Text keys, or markup. */
  title?: TextKey | Html;
  msg?: TextKey | Html;
  /** Pictures in the notice, such as those of items. */
  images?: Html[];
  class?: string;
  /** The caller adds its own buttons. */
  hasButtons?: boolean;
}

/** Shows a notice that any tap closes, including a tap on one of its buttons. */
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

const written = (text: TextKey | Html): Html => (text instanceof Html ? text : dict(text));

const notificationModal = ({ title, msg, images = [], hasButtons }: NotificationOptions): Html => html`
  <div class="modalContainer notice">
    ${title && html`<h2 class="title">${written(title)}</h2>`}
    ${images.length > 0 && html`<div class="pictures">${images}</div>`}
    ${msg && html`<p class="msg">${written(msg)}</p>`}
    ${!hasButtons && html`<div class="footer"><button class="button">${string('labelOkay')}</button></div>`}
  </div>`;
