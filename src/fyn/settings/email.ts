import { string } from '../../core/strings.ts';
import { failureText } from '../../kp/errors.ts';
import { make } from '../../platform/dom.ts';
import type { Html } from '../../platform/markup.ts';
import { theDisplays } from '../../vod/caches/profiles.ts';
import { forThisPlayer, theUser } from '../../vod/users.ts';
import { busyEvenIfClosed } from '../../widgets/busy.ts';
import { hasDialog } from '../../widgets/layerStack.ts';
import { onClick } from '../../widgets/taps.ts';
import { fyn } from '../fyn.ts';
import { picture } from '../pictures.ts';
import { showNotification } from '../ui/dialogs/notification.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { opening, whenPlayerPauses } from '../ui/screen/opening.ts';
import { type Credentials, SettingsEdit } from './editForm.ts';
import { changePassword } from './password.ts';
import { showSwitchableAccounts } from './switchAccount.ts';
import './texts.ts';

/** Changes the player's address. If the server refuses it, the form shows why. */
export function setEmail(form: SettingsEdit, email: string, done: () => void = () => {}): void {
  const { userId } = theUser;
  const answered = busyEvenIfClosed(form);
  fyn.api.setEmail(
    email,
    answered(() => {
      if (theUser.userId === userId) theUser.update({ email });
      form.close();
      showNotification({ msg: 'msgValidateEmail', images: [picture('gotMail')] });
      done();
    }),
    answered((error) => form.showErrors(failureText('Email', error.status ?? 0, error))),
  );
}

/**
 * Asks for an address that the player can confirm, and says why. If a dialog is open, the player only sees the reason.
 */
export function auditEmail(reason?: string | Html): void {
  // Delayed, because the dialog that has led here may still be closing.
  queueMicrotask(() => ask(reason));
}

function ask(reason?: string | Html): void {
  if (hasDialog()) return smokeySimple(reason ?? string('labelValidateEmail'));
  const { email } = theUser.get();
  const show = (current = ''): void =>
    theDisplays.get(theUser.userId, ({ display = '' }) =>
      EmailPrompt.on(make('div'), {
        title: email ? string('labelValidateEmail') : string('bodyNeedEmailTitle', display),
        description: reason ?? string('bodyWhyEmail'),
        button: string('buttonValidate'),
        current,
        email: true,
        pass: !theUser.get().pass,
        passConfirm: !theUser.get().pass,
        simpleClose: false,
      }),
    );
  const answered = opening();
  const open = answered((current?: string) => {
    if (reason) return show(current);
    // Without a reason, no tap has led here.
    const { hash } = location;
    whenPlayerPauses(forThisPlayer(() => location.hash === hash && show(current)));
  });
  // The player may have entered an address without confirming it yet.
  fyn.api.getPending(
    (pending) => open(pending.email ?? email),
    () => open(email),
  );
}

class EmailPrompt extends SettingsEdit {
  /** The password that the server has already accepted. It is not sent again. */
  private password = '';

  protected override create(): void {
    super.create();
    const other = make('button', 'otherAccount', string('buttonSwitchAccount'));
    onClick(other, () => showSwitchableAccounts());
    this.$footer.append(other);
    this.submitted.addListener((typed) => this.save(typed));
  }

  /** Saves the address last, because that closes the form. */
  private save({ email, pass, passConfirm }: Credentials): void {
    if (pass === this.password) return setEmail(this, email);
    const answered = busyEvenIfClosed(this);
    const saved = (text: string): void => {
      this.password = pass;
      theUser.update({ pass: 1 });
      smokeySimple(text);
      setEmail(this, email);
    };
    changePassword(
      [pass, passConfirm],
      answered(saved),
      answered((text) => this.showErrors(text)),
    );
  }
}
