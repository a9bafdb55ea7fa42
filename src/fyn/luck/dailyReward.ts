import { string, type TextKey } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { showInvites } from '../doors.ts';
import { picture } from '../pictures.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import './texts.ts';

interface Reward {
  title: TextKey;
  button: TextKey;
  content: () => Html;
  ok?: () => void;
}

const DAILY: Reward = {
  title: 'titleDaily',
  button: 'buttonDaily',
  content: () => html`${picture('invDaily', 'background')}<p class="msg"><b>${string('msgDaily')}</b></p>`,
};
const SUPER: Reward = {
  title: 'titleSuper',
  button: 'buttonInvite',
  content: () => html`
    <p class="msg">${string('msgSuperInvite1')}</p>
    <p class="msg"><b>${string('msgSuperInvite2')}</b></p>
    <p class="msg">${string('msgSuperInvite3')}</p>
    ${picture('invSuper', 'background')}`,
  ok: () => void showInvites(),
};

/** Announces the daily spin, or explains how to get super spins. */
class fyn_invitehelp extends fyn_dialog<DialogOptions & { ok?: () => void }> {
  protected override create(): void {
    this.element.id = 'invitehelp';
    super.create();
  }

  protected override onAction(): void {
    this.close();
    this.options.ok?.();
  }
}

function open({ title, button, content, ok }: Reward): void {
  if (document.getElementById('invitehelp')) return;
  const buttons = [{ id: 'buttonReward', text: string(button) }];
  fyn_invitehelp.on(make('div'), { title: string(title), content: content(), buttons, ok });
}

export const showDailyReward = (): void => open(DAILY);
/** Explains how to get super spins. The game itself does not open this dialog. */
export const showSuperReward = (): void => open(SUPER);
