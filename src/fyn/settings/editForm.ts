import { error as errorText, string } from '../../core/strings.ts';
import { type Content, make, setContent } from '../../platform/dom.ts';
import { Signal } from '../../platform/signal.ts';
import { isBusy } from '../../widgets/busy.ts';
import { fyn_textbox } from '../ui/controls/fields.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import './texts.ts';

export interface EditOptions extends DialogOptions {
  description: Content;
  /** Text of the button. */
  button: string;
  /** The current email address. */
  current: string;
  email: boolean;
  /** Asks for the password. With `passConfirm`, it asks for a new one, twice. */
  pass: boolean;
  passConfirm: boolean;
}

export interface Credentials {
  email: string;
  pass: string;
  passConfirm: string;
}

/**
 * Only rejects what cannot be an address. For example, "anna+farm@home.example" is valid. The server checks the rest.
 */
const ADDRESS = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;

/** Asks for an email address, a password, or both. The caller uses them and closes the form. */
export class SettingsEdit<O extends EditOptions = EditOptions> extends fyn_dialog<O> {
  static override defaults = {
    ...fyn_dialog.defaults,
    description: '',
    current: '',
    email: false,
    pass: false,
    passConfirm: false,
  };
  /** Raised when all fields are valid. */
  readonly submitted = new Signal<Credentials>();
  private readonly fields = new Map<keyof Credentials, fyn_textbox>();
  private readonly form = make('form');
  private readonly errors = make('p', 'error');

  protected override create(): void {
    super.create();
    const { description, button, current, email, pass, passConfirm } = this.options;
    const { errors, $body } = this;
    this.element.id = 'settingsEdit';
    errors.role = 'alert';
    $body.classList.add('settingsEdit');
    if (description) $body.append(make('p', 'description', description));
    if (email) this.ask('email', string('textEmail'), 'email', current);
    if (passConfirm) this.ask('pass', string('textNewPassword'), 'new-password');
    else if (pass) this.ask('pass', string('textPassword'), 'current-password');
    if (passConfirm) this.ask('passConfirm', string('textAgain'), 'new-password');
    // Password managers need a form, and the user name for the password.
    if (!email) this.form.prepend(userNameField(current));
    $body.append(this.form, errors);
    this.addButton({ id: 'submit', text: button });
    this.focusNext(undefined);
  }

  /** Shows error messages, one per line. If the player has closed the form, they appear in a toast. */
  showErrors(...lines: string[]): void {
    if (!this.element.isConnected) return smokeySimple(lines.join('\n'));
    setContent(this.errors, lines.join('\n'));
    if (lines.length) this.errors.scrollIntoView();
  }

  private ask(id: keyof Credentials, label: string, autocomplete: AutoFill, text = ''): void {
    const type = id === 'email' ? id : 'password';
    const field = fyn_textbox.on(make('label'), {
      label,
      type,
      autocomplete,
      text,
      target: () => this.focusNext(id),
    });
    field.input.id = id;
    this.fields.set(id, field);
    this.form.append(field.element);
  }

  /** Moves the focus to the next field, or submits the form after the last one. */
  private focusNext(id: keyof Credentials | undefined): void {
    const ids = [...this.fields.keys()];
    const next = ids[id ? ids.indexOf(id) + 1 : 0];
    if (next) this.fields.get(next)?.input.focus();
    else this.onAction();
  }

  /** The Enter key does not use the button, so pending requests have to be checked here. */
  protected override onAction(): void {
    if (isBusy(this)) return;
    const read = (id: keyof Credentials): string => this.fields.get(id)?.text() ?? '';
    const typed = { email: read('email').trim(), pass: read('pass'), passConfirm: read('passConfirm') };
    const missing = this.check(typed);
    this.showErrors(...missing);
    if (!missing.length) this.submitted.publish(typed);
  }

  private check({ email, pass, passConfirm }: Credentials): string[] {
    const { options } = this;
    const found: string[] = [];
    if (options.email && !ADDRESS.test(email)) found.push(errorText('Email', email ? 400 : 404));
    if (options.pass && !pass) found.push(errorText('Pass', 404));
    else if (options.passConfirm && pass !== passConfirm) found.push(errorText('Pass', 400));
    return found;
  }
}

const userNameField = (value: string): HTMLInputElement =>
  Object.assign(make('input'), { autocomplete: 'username', hidden: true, value });
