import { GA } from '../../core/analytics.ts';
import { GC } from '../../core/gc.ts';
import { dict, error as errorText, string } from '../../core/strings.ts';
import { parseUrl } from '../../core/url.ts';
import { Kp } from '../../kp/kp/kp.ts';
import type { Assets } from '../../kp/pictures.ts';
import type { Progress } from '../../kp/resourceLoader.ts';
import { kp_loginWiz, type LoginWizOptions } from '../../kp/wizard/loginWiz.ts';
import { openOutside } from '../../platform/address.ts';
import { addContent, make, remove } from '../../platform/dom.ts';
import { createImage } from '../../platform/images.ts';
import { type Html, html } from '../../platform/markup.ts';
import { settings } from '../../platform/settings.ts';
import { Facebook } from '../../vod/facebook.ts';
import { theUser } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';
import { endBusyOnReturn } from '../../widgets/busy.ts';
import { Drag } from '../../widgets/drag.ts';
import { Wait } from '../../widgets/wait.ts';
import { CONFIG } from '../config.ts';
import { shellList } from '../pictureList.ts';
import '../texts.ts';
import { getAssetImage, picture } from '../pictures.ts';
import { fyn_button } from '../ui/controls/buttons.ts';
import { styleAlert } from './dialogs.ts';
import { fyn_back, fyn_login1, fyn_login2 } from './loginButtons.ts';

/** The app's name on the servers, in the device's settings and in the statistics. */
export const APP = 'fyn';

const AFTER_WIZARD = 100;

/** Base class of the game: opens the sign-in for players who are not signed in yet. */
export abstract class FYN extends Kp {
  private m_cb: (() => void) | undefined;
  /** Status of the server's response to a link in an email, if the player came by one. */
  linkStatus = 0;

  /** `ready` runs once the player is signed in, unless the page's address sends them elsewhere. */
  constructor(mainId: string, ready: () => void) {
    super(APP, mainId);
    Drag.start();
    endBusyOnReturn();
    this.m_cb = () => {
      const { from } = parseUrl(location.href).query;
      if (!from || !theUser.from(theUser.get())) ready();
    };
  }

  abstract enableFacebook(): 0 | 1;
  abstract enableTwitter(): 0 | 1;
  /** Returns the address of a picture, whether it is loaded or not. */
  abstract addressOf(key: string): string;

  protected override start(): void {
    GC.theme = APP;
    Facebook.initialize(
      () => this.afterStart(),
      () => this.afterStart(),
    );
  }

  private afterStart(): void {
    Wait.stop();
    this.enter();
    this.showLinkResult();
  }

  /** Shows the result of an email link above the first screen. */
  protected showLinkResult(): void {
    const { linkStatus } = this;
    this.linkStatus = 0;
    if (linkStatus === 200)
      Alert.start('', string('msgEmailConfirmed'), createImage('info', 'gc_alert info'));
    else if (linkStatus) Alert.start('', errorText('Link', linkStatus));
  }

  private enter(): void {
    if (this.user.loggedIn()) return this.takeCallback()?.();
    const { promo } = this.url.query;
    if (promo) GA.track(APP, 'promo', String(promo));
    this.login();
    if (this.refusal) Alert.start(string('titleError'), this.refusal);
  }

  private takeCallback(): (() => void) | undefined {
    const callback = this.m_cb;
    this.m_cb = undefined;
    return callback;
  }

  /** Opens the sign-in. `callback` replaces the one that runs after the sign-in. */
  override login(callback?: () => void): void {
    if (document.getElementById('wizard')) return;
    if (callback) this.m_cb = callback;
    const wizard = kp_loginWiz.on(make('div'), this.loginOptions());
    wizard.done.addListener(() => {
      window.removeEventListener('hashchange', follow);
      const buffer = document.getElementById('buttonbuffer');
      if (buffer) remove(buffer);
      const signedIn = this.takeCallback();
      if (signedIn) setTimeout(signedIn, AFTER_WIZARD);
    });
    const follow = (): void => wizard.processHash();
    window.addEventListener('hashchange', follow);
  }

  loginOptions(): Partial<LoginWizOptions> {
    return {
      hash: 1,
      $logo: createImage('title'),
      splash: this.addressOf('splash'),
      onSplash: greet,
      background: this.addressOf('greenBg'),
      wave: this.addressOf('wave'),
      mainButton: fyn_login1,
      optionButton: fyn_login2,
      loginButton: fyn_button,
      backButton: fyn_back,
      twitter: this.enableTwitter(),
      facebook: this.enableFacebook(),
      onTerms: () => openOutside(settings.urlToc),
      onPrivacy: () => openOutside(settings.urlPrivacy),
    };
  }

  override onResourceLoaded(...loaded: Parameters<Progress>): void {
    super.onResourceLoaded(...loaded);
    const [key] = loaded;
    if (key === 'tileModal') styleAlert();
    if (key === 'greenBg' || key === `tile_${CONFIG.theme}`)
      document.documentElement.style.setProperty('--ground', `url("${getAssetImage(key)}")`);
  }

  override _resources(): Assets {
    return this.nativeRes(shellList());
  }

  /** The game's screens contain their own markup, so there is nothing to load. */
  override _templates(): Record<string, string> {
    return {};
  }
}

/** Shows the mascot above the first panel of the wizard, to greet new players. */
function greet(top: HTMLElement): void {
  top.classList.add('greeting');
  addContent(top, greeting());
}

const greeting = (): Html => html`
  <div class="container">
    <div class="bubble"><p>${dict('msgSplash')}</p>${picture('bubbleTail', 'tail')}</div>
    ${picture('splashDov', 'dov')}
  </div>`;
