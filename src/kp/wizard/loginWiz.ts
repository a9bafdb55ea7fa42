import { GC } from '../../core/gc.ts';
import { error, string, type TextKey } from '../../core/strings.ts';
import { escapeUrl } from '../../platform/address.ts';
import { make, remove } from '../../platform/dom.ts';
import { callExternal } from '../../platform/outside/callExternal.ts';
import { facebookSdk } from '../../platform/outside/facebook.ts';
import { settings } from '../../platform/settings.ts';
import { Signal } from '../../platform/signal.ts';
import type { Maker } from '../../platform/widget.ts';
import { facebook, twitter } from '../../vod/user/signIn.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';
import { busyEvenIfClosed } from '../../widgets/busy.ts';
import { kp_chooseOption, kp_newORexist, type Method } from './choices.ts';
import { type Auth, kp_forgot, kp_login } from './forms.ts';
import type { kp_panel, PanelOptions } from './panel.ts';
import { kp_wizard, type WizardOptions } from './wizard.ts';

export interface LoginWizOptions extends WizardOptions {
  /** The first panel leads directly to the email form. */
  emailOnly?: boolean | 0 | 1;
  facebook: boolean | 0 | 1;
  twitter?: boolean | 0 | 1;
  phonenumber?: boolean | 0 | 1;
  nozelv?: boolean | 0 | 1;
  mainButton?: Maker<{ index: number; text: string; msg: string }>;
  optionButton?: Maker<Method>;
  loginButton?: Maker<{ text: string }>;
  splash?: string;
  onSplash?: (top: HTMLElement) => void;
  wave?: string;
  loginBg?: string;
  forgotBg?: string;
  onTerms: () => void;
  onPrivacy: () => void;
}

const AUTHS = new Map<string, Auth>([
  ['email', 'Email'],
  ['phonenumber', 'Phonenumber'],
  ['zelv', 'ZelvId'],
]);
/**
 * Key in `history.state` that marks the wizard's entries in the browser history. The value is the number of steps so
 * far.
 */
const STEPS_KEY = 'wizardChoice';
const LOGIN_HASH = /^(#.*?\/login)(?:\/(.*))?$/;

/** Signs players in and registers them, in steps that also work with the browser's back and forward buttons. */
export class kp_loginWiz<O extends LoginWizOptions = LoginWizOptions> extends kp_wizard<O> {
  static override defaults: LoginWizOptions = {
    ...kp_wizard.defaults,
    facebook: 1,
    onTerms: () => {},
    onPrivacy: () => {},
  };

  /** The player has signed in. */
  readonly done = new Signal();
  /** True while the browser is going back. Going back again before it arrives could leave the game. */
  private returning = false;

  protected override create(): void {
    if (document.getElementById('wizard')) return;
    super.create();
    const { options } = this;
    if (options.splash) this.contents().style.setProperty('--scene', `url("${options.splash}")`);
    const first = kp_newORexist.on(
      make('div'),
      this.panelParams({ button: options.mainButton, splash: options.splash, onSplash: options.onSplash }),
    );
    first.chosen.addListener(({ index }) => {
      const kind = index === 0 ? 'new' : 'old';
      if (options.hash) this.append(options.emailOnly ? `${kind}/email` : kind);
      else if (index === 0) this.onNew();
      else this.onExist();
    });
    this.push(first);
    if (options.hash) this.processHash();
  }

  /** Adds the options that all panels share to those of one panel. */
  panelParams<P extends Partial<PanelOptions>>(params: P): P & Partial<PanelOptions> {
    const { onTerms, onPrivacy, wave } = this.options;
    return { onTerms, onPrivacy, wave, $parent: this.contents(), ...params };
  }

  /** Opens or closes panels until they match the page's URL. */
  processHash(): void {
    this.returning = false;
    if (this.moving() || !this.stackSize()) return;
    const [, root, rest] = LOGIN_HASH.exec(location.hash) ?? [];
    if (!root) return location.replace(loginHash(location.hash));
    const segments = ['login', ...(rest?.split('/') ?? [])];
    if (segments.length < this.stackSize()) return this.pop();
    for (let depth = this.stackSize(); depth < Math.min(segments.length, 4); depth++) {
      if (!this.open(segments, depth)) return location.replace(root);
    }
  }

  /** Opens the panel for one segment of the URL. Returns false if there is none. */
  private open([, kind, method = '', reminder]: string[], depth: number): boolean {
    const auth = AUTHS.get(method);
    if (depth === 1 && kind === 'new') this.onNew();
    else if (depth === 1 && kind === 'old') this.onExist();
    else if (depth === 2 && auth === 'ZelvId') this.onZelv();
    else if (depth === 2 && auth) kind === 'new' ? this.onSignup(auth) : this.onLogin(auth);
    else if (depth === 3 && reminder === 'forgotEmail') this.onForgot('Email', theUser.get().email);
    else if (depth === 3 && reminder === 'forgotPhonenumber')
      this.onForgot('Phonenumber', theUser.get().phonenumber);
    else return false;
    return true;
  }

  /** The URL may contain more panels, or may have changed during the animation. */
  protected override settled(): void {
    if (this.options.hash) this.processHash();
  }

  /**
   * Goes back in the browser history. If the player has opened the URL of a panel directly, there is no history, so the
   * URL is shortened.
   */
  override onBack(): void {
    if (!this.options.hash) return super.onBack();
    const [, root] = LOGIN_HASH.exec(location.hash) ?? [];
    if (!root || location.hash === root || this.returning) return;
    this.returning = true;
    if (stepsBefore()) history.back();
    else location.replace(location.hash.replace(/\/[^/]*$/, ''));
  }

  onNew(): void {
    this.choose('titleSignup', this.methods(false), 0);
  }

  onExist(): void {
    this.choose('titleLogin', this.methods(true), 1);
  }

  onSignup(auth: Auth): void {
    this.pushForm(auth, false);
  }

  onLogin(auth: Auth): void {
    this.pushForm(auth, true);
  }

  onZelv(): void {
    this.pushForm('ZelvId', true);
  }

  onForgot(auth: Auth, text = ''): void {
    const { wave, forgotBg, loginButton } = this.options;
    const options = {
      auth,
      text,
      wave,
      background: forgotBg,
      button: loginButton,
      $parent: this.contents(),
    };
    const form = kp_forgot.on(make('div'), { ...options, title: string('msgForgot') });
    form.closed.addListener(() => this.onBack());
    this.push(form);
  }

  /** Only the list is blocked while waiting, so the player can go back. A late sign-in still counts. */
  onTwitter(list: kp_panel): void {
    const answered = busyEvenIfClosed(list, string('waitTwitter'));
    twitter(
      User.instance,
      answered(this.whileAlive(() => this.onPostLogin())),
      answered(list.whileAlive((status) => this.refused('Twitter', status))),
    );
  }

  onFacebook(list: kp_panel, login: 0 | 1): void {
    const redirectHost = settings.facebookRedirects[location.host];
    if (redirectHost) {
      const from = escapeUrl(location.href);
      location.assign(
        `https://${redirectHost}/gc/kp/static/fblogin.html?from=${from}${login ? '&login=1' : ''}`,
      );
      return;
    }
    const answered = busyEvenIfClosed(list, string('waitFacebook'));
    const enter = answered(this.whileAlive(() => this.onPostLogin()));
    facebook(
      User.instance,
      login,
      () => takeInvitations(enter),
      answered(list.whileAlive((status) => this.refused('Facebook', status))),
    );
  }

  onPostLogin(): void {
    this.done.publish();
    remove(this.element);
  }

  /** Returns to the page over which the wizard was opened. */
  override destroy(): void {
    const [, root] = this.options.hash ? (LOGIN_HASH.exec(location.hash) ?? []) : [];
    if (root && this.stackSize())
      leave(root.slice(0, -'/login'.length), stepsBefore() - Number(this.returning));
    super.destroy();
  }

  private pushForm(auth: Auth, login: boolean): void {
    const { loginBg, loginButton, hash } = this.options;
    const options = this.panelParams({ auth, login, background: loginBg, button: loginButton });
    const form = kp_login.on(make('div'), options);
    form.closed.addListener(() => this.onPostLogin());
    form.forgotten.addListener((id) => {
      Object.assign(theUser.get(), auth === 'Email' ? { email: id } : { phonenumber: id });
      if (hash) this.append(`forgot${auth}`);
      else this.onForgot(auth, id);
    });
    this.push(form);
  }

  private choose(title: TextKey, buttons: Method[], login: 0 | 1): void {
    const options = this.panelParams({ buttons, title: string(title) });
    const list = kp_chooseOption.on(make('div'), { ...options, button: this.options.optionButton });
    list.chosen.addListener(({ id }) => {
      if (id === 'fb') this.onFacebook(list, login);
      else if (id === 'tw') this.onTwitter(list);
      else if (this.options.hash) this.append(id);
      else if (id === 'zelv') this.onZelv();
      else this.pushForm(AUTHS.get(id) ?? 'Email', Boolean(login));
    });
    this.push(list);
  }

  private methods(login: boolean): Method[] {
    const { twitter, facebook, phonenumber, nozelv } = this.options;
    const methods: (Method | false)[] = [
      Boolean(twitter) && method('tw', 'TW', 'grass', 'buttonTwitter', '#26b5f8', '#24aef6'),
      Boolean(facebook) && method('fb', 'FB', 'grass', 'buttonFacebook', '#1f68ad', '#1b5d9c'),
      method('email', 'Email', login ? 'grass' : '_grass', 'buttonEmail', '#48535d', '#404a53'),
      Boolean(phonenumber) &&
        method('phonenumber', 'invSms', '_grass', 'buttonPhonenumber', '#f37d00', '#db7000'),
      login &&
        !nozelv && { ...method('zelv', 'Zelv', '_grass', 'buttonZelvId', '#f37d00', '#db7000'), link: true },
    ];
    return methods.filter((one) => one !== false);
  }

  private append(segment: string): void {
    const steps = stepsBefore() + 1;
    location.hash += `/${segment}`;
    history.replaceState({ [STEPS_KEY]: steps }, '');
  }

  /**
   * Shows an error only if there is a status. If the player has cancelled, there is a text or an object instead, or
   * nothing.
   */
  private refused(context: string, status: unknown): void {
    const code = Number(status);
    if (code) Alert.start(string('titleError'), error(context, code));
  }
}

const method = (
  id: Method['id'],
  icon: string,
  button: Method['button'],
  key: TextKey,
  color: string,
  fcolor: string,
): Method => ({ id, icon, button, color, fcolor, text: string(key) });

const stepsBefore = (): number => history.state?.[STEPS_KEY] ?? 0;

/** Opens the page below the wizard, and removes the wizard's steps from the browser history. */
function leave(page: string, steps: number): void {
  location.replace(page);
  if (steps <= 0) return;
  const arrive = (): void => {
    if (!LOGIN_HASH.test(location.hash)) return;
    removeEventListener('hashchange', arrive);
    location.replace(page);
  };
  addEventListener('hashchange', arrive);
  history.go(-steps);
}

/** Returns the URL fragment that opens the wizard over a page. */
function loginHash(hash: string): string {
  if (hash.length <= 1) return '#/login';
  return hash.endsWith('/') ? `${hash}login` : `${hash}/login`;
}

/** Deletes the player's invitations from Facebook friends. The first one counts for a reward. */
function takeInvitations(next: () => void): void {
  const sdk = facebookSdk();
  if (!sdk) return next();
  const take = (answer?: { data?: ({ id?: string } | null)[] }): void => {
    for (const request of Array.isArray(answer?.data) ? answer.data : []) {
      if (!request?.id) continue;
      const token = /^(\d+)_/.exec(request.id)?.[1];
      if (token) GC.Referrer ||= `token=${token}`;
      sdk.api(`/${request.id}`, 'DELETE', () => {});
    }
    next();
  };
  callExternal((answered) => sdk.api('/me/apprequests', answered(take)), next);
}
