import { string, type TextKey } from '../../../core/strings.ts';
import { partsOf } from '../../../platform/dom.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { onClick } from '../../../widgets/taps.ts';
import { showWallet } from '../../doors.ts';
import { fyn_switch } from '../controls/switch.ts';
import { type fyn_modal, showModal } from './modal.ts';

export interface ConfirmOptions {
  title?: string | Html;
  body?: string | Html;
  /** URL of a picture. */
  image?: string;
  yesString?: TextKey;
  noString?: TextKey;
  /** Adds a switch that stops the question from being asked again. Called whenever the switch changes. */
  dontShowAgainCB?: (stop: boolean) => void;
  /** Adds a button that leads to the VIP subscription. */
  showVipPrompt?: boolean;
  /** Additional content, such as pictures of items. */
  more?: Html;
}

/** Asks a question. A tap beside the dialog closes it without calling `yes` or `no`. */
export function confirm(options: ConfirmOptions, yes?: () => void, no?: () => void): fyn_modal {
  return showModal(confirmModal(options), { id: 'confirmModal' }, (modal) => {
    const answer = (button: HTMLElement, callback?: () => void): void =>
      onClick(button, () => {
        modal.close();
        callback?.();
      });
    const { yesConfirm, noConfirm } = partsOf(modal.element, 'yesConfirm', 'noConfirm');
    answer(yesConfirm, yes);
    answer(noConfirm, no);
    if (options.showVipPrompt) {
      answer(partsOf(modal.element, 'vipConfirm').vipConfirm, () => showWallet({ tab: 'subscription' }));
    }
    const { dontShowAgainCB } = options;
    if (dontShowAgainCB) {
      fyn_switch
        .on(partsOf(modal.element, 'dontShowAgain').dontShowAgain)
        .changed.addListener(dontShowAgainCB);
    }
  });
}

const confirmModal = (options: ConfirmOptions): Html => html`
  <div class="modalContainer question">
    ${options.title && html`<h2 class="title">${options.title}</h2>`}
    ${options.image && html`<img class="picture" src="${options.image}" alt="">`}
    ${options.body && html`<p class="msg">${options.body}</p>`}
    ${options.more}
    ${
      options.dontShowAgainCB &&
      html`<label class="dontAsk"><button class="dontShowAgain"></button>${string('labelDontShowAgain')}</label>`
    }
    <div class="footer">
      <button class="button yesConfirm" id="yesConfirm">${string(options.yesString ?? 'labelOkay')}</button>
      <button class="button quiet noConfirm" id="noConfirm">${string(options.noString ?? 'labelNeverMind')}</button>
      ${options.showVipPrompt && html`<button class="button vipConfirm" id="vipConfirm">${string('labelVip')}</button>`}
    </div>
  </div>`;
