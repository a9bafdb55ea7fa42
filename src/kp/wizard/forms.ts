import { retryAfterOutage } from '../../core/connection.ts';
import type { ApiError, Fail } from '../../core/http.ts';
import { error, string } from '../../core/strings.ts';
import { addContent, make, partsOf, remove, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { login, password, register } from '../../vod/user/signIn.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { busy } from '../../widgets/busy.ts';
import { gc_button } from '../../widgets/button.ts';
import { onEnter } from '../../widgets/enterKey.ts';
import { press } from '../../widgets/pressable.ts';
import { shield } from '../../widgets/shield.ts';
import { gc_text, type TextOptions } from '../../widgets/text.ts';
import { failureText } from '../errors.ts';
import { kp_panel, link, type PanelOptions } from './panel.ts';

/** Type of the id with which a player signs in. */
export type Auth = 'Email' | 'Phonenumber' | 'ZelvId';

export interface FormOptions extends PanelOptions {
  auth: Auth;
}

/** A form with a field for the player's id and a line for errors. */
class Form<O extends FormOptions> extends kp_panel<O> {
  static override defaults: FormOptions = { ...kp_panel.defaults, auth: 'Email' };
  /** Password managers need a real form. */
  override readonly $body = make('form', 'body');
  protected readonly $error = make('p', 'error');

  protected override create(): void {
    this.$error.setAttribute('role', 'alert');
    this.listenNative(this.$body, 'submit', (event) => event.preventDefault());
    super.create();
  }

  error(text: string): void {
    setContent(this.$error, text);
  }

  protected field(id: string, options: Partial<TextOptions>, autocomplete: string): gc_text {
    const box = make('div');
    box.id = id;
    this.$body.append(box);
    const type = this.options.auth === 'Phonenumber' ? 'tel' : 'email';
    const field = gc_text.on(box, { inline: 0, type, autoClose: false, ...options });
    field.textbox().classList.add('noblur');
    field.textbox().setAttribute('autocomplete', autocomplete);
    return field;
  }

  /**
   * Listens to Enter. The fields have no `target`, which would remove the focus for a moment: on iPhones, the keyboard
   * would then stay closed.
   */
  protected onEnter(field: gc_text, action: () => void): void {
    this.listenNative(field.textbox(), 'keydown', onEnter(action));
  }

  /** Adds the button that sends the form. Enter in the last field presses it. */
  protected submitButton(lastField: gc_text, text: string, id: string): HTMLButtonElement {
    const button = this.addButton(this.$body, { text }, id);
    this.onEnter(lastField, () => press(button));
    // The field keeps the focus, so that the player can correct it immediately after an error.
    this.listenNative(button, 'mousedown', (event) => event.preventDefault());
    return button;
  }

  /** Returns the typed id. Phones fill in formatted numbers, such as "(555) 123-4567", so only the digits are kept. */
  protected typed(field: gc_text | undefined): string {
    const text = field?.text() ?? '';
    const isNumber = this.options.auth === 'Phonenumber' && /^[\d\s().+-]+$/.test(text);
    return isNumber ? text.replace(/\D/g, '') : text;
  }
}

/** The field to correct, by the status of the error. Other errors do not concern a field. */
const FIELD_TO_CORRECT: Partial<Record<number, 'idField' | 'passwordField'>> = {
  400: 'idField',
  401: 'passwordField',
  409: 'idField',
};

export interface LoginOptions extends FormOptions {
  /** True: signs in. False: registers. */
  login: boolean | 0 | 1;
}

/** Form for id and password. */
export class kp_login<O extends LoginOptions = LoginOptions> extends Form<O> {
  static override defaults: LoginOptions = { ...Form.defaults, login: 0 };
  /** The player has signed in. */
  readonly closed = new Signal();
  /** The player has forgotten the password for this id. */
  readonly forgotten = new Signal<string>();
  private idField: gc_text | undefined;
  private passwordField: gc_text | undefined;

  protected override create(): void {
    const { auth, login } = this.options;
    this.options.title ??= string(`msg${login ? 'Login' : 'New'}_${auth}`);
    super.create();
  }

  protected override render(): void {
    const { auth, login } = this.options;
    this.element.id = 'login';
    this.$body.append(this.$error);
    const known = theUser.get();
    const id = auth === 'Email' ? known.email : auth === 'Phonenumber' ? known.phonenumber : '';
    this.idField = this.field('textUid', { defaultText: string(`text_${auth}`), text: id }, 'username');
    this.passwordField = this.field(
      'textPass',
      { defaultText: string('textPassword'), type: 'password' },
      login ? 'current-password' : 'new-password',
    );
    this.onEnter(this.idField, () => this.passwordField?.keyboard());
    const text = string(login ? 'buttonLogin' : 'buttonSignup');
    const submit = this.submitButton(this.passwordField, text, 'buttonLogin');
    this.listen('gc.drag.click', () => this.onLogin(), submit);
    this.footer();
  }

  /** Fills in the id. */
  email(text: string): void {
    this.idField?.text(text);
  }

  onLogin(): void {
    const id = this.typed(this.idField);
    const password = this.passwordField?.text() ?? '';
    if (!id) return this.fail(400);
    if (!password) return this.refuse(error('Password', 400), this.passwordField);
    this.error('');
    const answered = busy(this, string('waitLogin'));
    const stopWaiting = answered(() => {});
    const signedIn = (): void => {
      stopWaiting();
      // Also if the player has gone back a step meanwhile: they are signed in.
      this.closed.publish();
      remove(this.element);
    };
    const refused: Fail = answered((status, failure) => this.fail(status, failure));
    const send = (fail: Fail): void =>
      (this.options.login ? login : register)(User.instance, id, password, signedIn, fail);
    send((status, failure) => {
      const giveUp = (): void => refused(status, failure);
      if (!failure.unreachable) return giveUp();
      // If the registration has succeeded without a response, the second attempt signs the player in.
      retryAfterOutage(
        this.whileAlive(() => send(refused)),
        giveUp,
      );
    });
  }

  private fail(status: number, failure?: ApiError): void {
    const { login } = this.options;
    // A new player has no password that could be wrong: the typed id is invalid.
    const reason = !login && status === 401 ? 400 : status;
    const field = FIELD_TO_CORRECT[reason];
    // The text for "Login" also mentions portal accounts, which cannot be used to register.
    const context = !login && reason === 400 ? 'Forgot' : 'Login';
    this.refuse(failureText(context, reason, failure), field && this[field]);
  }

  /** Shows the error and selects the field to correct. */
  private refuse(text: string, field: gc_text | undefined): void {
    this.error(text);
    field?.textbox().select();
  }

  onForgot(): void {
    const id = this.idField?.text() ?? '';
    this.error('');
    closeKeyboard();
    this.later(() => this.forgotten.publish(id), 1);
  }

  /** Stores the typed email address, so that the next form can offer it. */
  override slideOut(callback: () => void): void {
    const email = this.idField?.text() ?? '';
    if (email.indexOf('@') > 0) theUser.update({ email });
    super.slideOut(callback);
  }

  private footer(): void {
    const { auth, login } = this.options;
    if (auth === 'ZelvId') return;
    if (login) {
      addContent(this.$body, help());
      this.listen('gc.drag.click', () => this.onForgot(), partsOf(this.$body, 'toForgot').toForgot);
    } else {
      const footer = make('div', 'footer');
      this.$body.after(footer);
      this.addTerms(footer);
    }
  }
}

const help = (): Html => html`
  <div class="footer">
    <span class="msg">${string('msgForgotHelp')}</span> ${link('toForgot', 'buttonClickHere')}
  </div>`;

export interface ForgotOptions extends FormOptions {
  text: string;
}

/** Form that requests a password reminder. */
export class kp_forgot<O extends ForgotOptions = ForgotOptions> extends Form<O> {
  static override defaults: ForgotOptions = { ...Form.defaults, text: '' };
  readonly closed = new Signal();
  readonly sent = new Signal();
  private id: gc_text | undefined;
  private over = false;

  protected override render(): void {
    const { auth, text } = this.options;
    this.element.id = 'forgot';
    this.$body.append(this.$error);
    this.id = this.field('textForgot', { defaultText: string(`text_${auth}`), text }, 'username');
    const send = this.submitButton(this.id, string('buttonSend'), 'buttonSend');
    this.listen('gc.drag.click', () => (this.over ? this.close() : this.onSend(send)), send);
  }

  close(): void {
    closeKeyboard();
    this.closed.publish();
  }

  onSend(button: HTMLButtonElement): void {
    this.error('');
    const answered = busy(this);
    password(
      User.instance,
      this.typed(this.id),
      answered(() => this.onSent(button)),
      answered((status, failure) => {
        this.error(failureText('Forgot', status, failure));
        this.id?.textbox().select();
      }),
    );
  }

  private onSent(button: HTMLButtonElement): void {
    this.over = true;
    closeKeyboard();
    this.addCleanup(shield());
    this.sent.publish();
    const key = this.options.auth === 'Email' ? 'msgSent' : 'msgSentSms';
    this.$title.textContent = string(key);
    this.$error.className = 'detail';
    this.error(string(`${key}Detail`));
    if (this.id) this.id.element.style.display = 'none';
    const text = string('buttonBackToLogin');
    if (this.options.button) this.options.button.on(button, { text });
    else gc_button.on(button, { text });
  }
}

function closeKeyboard(): void {
  for (const field of document.querySelectorAll('input')) field.blur();
}
