/*
 * Builds the bar that offers a guest to sign in, and returns it for the caller to place. The cross
 * marks the bar as leaving and deletes it after a delay, while the other button starts the
 * sign-out and passes the caller's callback on.
 */
import { string } from '../../core/strings.ts';
import { make, partsOf, remove } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { Widget } from '../../platform/widget.ts';
import { shieldBelow } from '../../widgets/shield.ts';
import { onClick } from '../../widgets/taps.ts';
import { picture } from '../pictures.ts';
import { logout } from '../ui/screen/logout.ts';
import './texts.ts';

/**
 * Milliseconds between adding the class 'leaving' and removing the bar. An exit animation that
 * takes longer would be cut off.
 */
const SLIDE = 500;

/**
 * Reminds a guest that they may have an account. The button signs them out of the guest account, after a confirmation.
 */
export function signInBar(signedOut: () => void): HTMLElement {
  const bar = make(
    'div',
    '',
    html`
      <button class="dismiss" aria-label="${string('buttonCancel')}">${picture('delete_icon')}</button>
      <span>${string('msgAccountExists')}</span>
      <button class="button signIn">${string('buttonSignin')}</button>`,
  );
  bar.id = 'tutorialSkip';
  shieldBelow(Widget.on(bar));
  const { dismiss, signIn } = partsOf(bar, 'dismiss', 'signIn');
  onClick(dismiss, () => {
    bar.classList.add('leaving');
    setTimeout(() => remove(bar), SLIDE);
  });
  onClick(signIn, () => logout(signedOut));
  return bar;
}
