import { GA } from '../../core/analytics.ts';
import { chain, type Next } from '../../core/flow.ts';
import { GC } from '../../core/gc.ts';
import type { ApiError } from '../../core/http.ts';
import { error as errorText, string } from '../../core/strings.ts';
import { type Address, parseUrl } from '../../core/url.ts';
import { escapeUrl } from '../../platform/address.ts';
import { make, setContent } from '../../platform/dom.ts';
import { listen } from '../../platform/events.ts';
import { type LoadedImage, resources } from '../../platform/images.ts';
import { type Html, html } from '../../platform/markup.ts';
import { settle } from '../../platform/promises.ts';
import { Events } from '../../vod/events.ts';
import { MsgHandler } from '../../vod/msgHandler.ts';
import type { CarrierConfig, GameRecord, TubeMessage } from '../../vod/records.ts';
import { theStaticVars } from '../../vod/staticVars.ts';
import { Tuber } from '../../vod/tuber.ts';
import { carrierConfigs } from '../../vod/user/payments.ts';
import { gotoUrl, gotoZelv } from '../../vod/user/portal.ts';
import { profiles } from '../../vod/user/profile.ts';
import type { AuthOptions } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';
import { Fullscreen } from '../../widgets/fullscreen.ts';
import { transition } from '../../widgets/gcss.ts';
import { gc_popup, type PopupOptions } from '../../widgets/popup.ts';
import { gc_toast } from '../../widgets/toast.ts';
import { Wait } from '../../widgets/wait.ts';
import { Window } from '../../widgets/window.ts';
import { addLink } from '../alertLink.ts';
import { loadDictionaries } from '../dictionary.ts';
import { reasonOf, showSignedOut } from '../errors.ts';
import { Audio } from '../media/audio.ts';
import { type Assets, baseList, mapAddresses } from '../pictures.ts';
import { type Progress, ResourceLoader } from '../resourceLoader.ts';
import { MAINTENANCE } from '../texts.ts';
import { User } from '../user.ts';
import { mayReturnTo, portalPage } from './allowedUrls.ts';
import type { GameData } from './gameData.ts';
import { findLanguage, loadAll, loadTemplates, redeem } from './steps.ts';

/** Statuses that mean that no player is signed in. The start continues with them. */
const NOT_SIGNED_IN = [400, 401, 409];
/** Milliseconds. */
const RESTORE_DELAY = 2000;

const isClosed = ({ status = 0, unreachable }: ApiError): boolean => status > 500 && !unreachable;

/**
 * Base class of all games: one object that starts the game, receives the player's messages and holds what all screens
 * share. A game overrides the steps and hooks in which it differs.
 */
export class Kp extends MsgHandler {
  readonly gameName: string;
  readonly mainId: string;
  readonly url: Address = parseUrl(location.href);
  readonly $main: HTMLElement;
  readonly user: User;
  /** The lobby's game in which the player takes part, if any. */
  game: GameRecord | undefined;
  carrierConfigs: CarrierConfig = {};
  protected requireLogin = false;
  protected tubeOnResume = false;
  /** The server's message if the player's sign-in link has failed. */
  protected refusal: string | undefined;
  private $toast: HTMLElement | undefined;

  constructor(gameName: string, mainId = 'main') {
    super(gameName);
    this.gameName = gameName;
    this.mainId = mainId;
    this.$main = document.getElementById(mainId) ?? document.body;
    this.user = this.createVodUser();
    this.registerEventHandler();
    this.rememberPortal();
  }

  createVodUser(): User {
    return new User();
  }

  registerEventHandler(): void {
    Events.onStart();
    Events.onStop();
  }

  /** Runs all steps from the empty page to the game's first screen. */
  load(options?: AuthOptions): this {
    const step =
      (name: string, run: (next: Next) => void) =>
      (next: Next): void => {
        window.g_step = name;
        run(next);
      };
    chain(
      step('get user', (next) => this.findUser(next, options)),
      step('preload', (next) => this._preLoad(next)),
      step('load strings', (next) => this._loadStrings(next)),
      step('version', (next) => this._checkBrowser(next)),
      step('load game', (next) => this._loadGame(next)),
      step('load resources', (next) => this._loadResources(next)),
      step('load templates', (next) => this._loadTemplates(next)),
      step('load icon', (next) => this._loadIcode(next)),
      step('start', (next) => this._onStart(next)),
      (error) => this.loaded(error as ApiError | undefined),
    );
    return this;
  }

  protected start(): void {
    if (!this.$toast) this.bind();
    Wait.stop();
    window.scrollTo(0, 1);
  }

  // Hooks that a game can override.
  _preLoad(next: Next): void {
    next();
  }

  _onStart(next: Next): void {
    next();
  }

  _resources(): Assets {
    return baseList();
  }

  _templates(): Record<string, string> {
    return { profile: 'profile.html', invite: 'invite.html' };
  }

  _data(): GameData[] {
    return [];
  }

  resize(): void {}
  restart(): void {}
  pause(): void {}
  resume(): void {}
  onSignOut(): void {}

  /** Loads the dictionary of the player's language, which replaces the game's own texts. */
  _loadStrings(next: Next): void {
    this.wait('Loading...');
    carrierConfigs(this.user, (config) => {
      this.carrierConfigs = config;
      findLanguage(this.user, config, (language) =>
        loadDictionaries(this.user, language, [this.gameName], next),
      );
    });
  }

  /** Warns the player if the browser is not supported. They can continue anyway. */
  _checkBrowser(next: Next): void {
    if (GC.webkit) return next();
    Wait.stop();
    const leave = (): void => this.destroy();
    const alert = Alert.start(string('titleWarning'), string('msgBrowserNotSupported'), undefined, leave);
    const continueAnyway = (popup: gc_popup): void => {
      popup.close(true);
      next();
    };
    if (!addLink(alert, string('buttonContinue'), continueAnyway)) next();
  }

  _loadGame(next: Next): void {
    this.wait(string('loadingGame'));
    loadAll(this.user, this._data(), next);
  }

  _loadResources(next: Next): void {
    this.wait(string('loadingResource'));
    const list = { ...this._resources(), ...this.carrierConfigs.resources?.[this.gameName] };
    ResourceLoader.load(
      list,
      (...loaded) => this.onResourceLoaded(...loaded),
      () => {
        Wait.stop();
        next();
      },
    );
  }

  onResourceLoaded(...[key, address, loaded]: Parameters<Progress>): void {
    const [first = ''] = [address].flat();
    if (first.endsWith('.mp3')) {
      resources.sounds[key] = address;
      resources.$sounds[key] = loaded;
    } else {
      resources.images[key] = address;
      resources.$images[key] = loaded as LoadedImage;
    }
  }

  _loadTemplates(next: Next): void {
    this.wait(string('loadingTemplate'));
    loadTemplates(this._templates(), next);
  }

  /** If no player is signed in, signs in the recipient of the invitation code in the page's URL. */
  _loadIcode(next: Next): void {
    const { icode } = this.url.query;
    if (!icode || icode === true || this.user.loggedIn()) return next();
    redeem(this.user, icode, () => next());
  }

  /** In the phone app, the files are next to the page; missing ones are loaded from the server. */
  nativeRes(list: Assets): Assets {
    if (!GC.native.ready) return list;
    const local = (address: string): string => this.user.nativePath(address);
    ResourceLoader.retry = (address) => `https://${GC.native.host}/${local(address)}`;
    return mapAddresses(list, local);
  }

  /** Tells the player that the servers are under maintenance. The texts may not be loaded yet. */
  onMaintenance(): void {
    setContent(this.$main);
    const alert = Alert.start('Maintenance', MAINTENANCE, undefined, () => location.reload());
    if (location.protocol === 'http:') addLink(alert, 'Send me back to last page', () => history.back());
  }

  override onError(status: number, error: ApiError): void {
    if (status === 401) {
      this.user.setUser(null);
      showSignedOut(() => this.onSignOut());
    } else if (isClosed({ ...error, status })) this.onMaintenance();
    else Alert.start(string('titleError'), reasonOf(error));
  }

  override peek(message: TubeMessage): boolean {
    const passed = super.peek(message);
    return passed && Boolean(this.game && message.msg && message.gameId === this.game.gameId);
  }

  startTube(): void {
    if (!this.user.loggedIn()) return;
    Tuber.register(this);
    Tuber.init(this.gameName);
    Tuber.start();
  }

  stopTube(): void {
    Tuber.stop();
    Tuber.unregister(this);
  }

  minimize(): void {
    this.tubeOnResume = Tuber._started;
    if (this.tubeOnResume) Tuber.stop();
  }

  restore(): void {
    if (this.tubeOnResume) Tuber.start();
  }

  onPageHide({ persisted }: PageTransitionEvent): void {
    if (!persisted) return;
    this.requireLogin = this.user.loggedIn();
    this.minimize();
  }

  /** `persisted` is set if the browser had kept the page in memory and now shows it again. */
  onPageShow({ persisted }: PageTransitionEvent): void {
    if (!persisted) return;
    Fullscreen.resize(this.$main);
    if (this.user.loggedIn()) {
      setTimeout(() => this.restore(), RESTORE_DELAY);
      return;
    }
    Tuber.stop();
    if (this.requireLogin) this.login(() => this.restore());
    else this.restore();
  }

  /** By default, the sign-in form is a page of its own. */
  login(_next?: () => void): void {
    location.assign(`fyn.html?from=${escapeUrl(location.pathname)}`);
  }

  /** Leaves the game and returns to the page from which the player came. */
  destroy(ret?: string): void {
    this.stopTube();
    const { ret: wanted } = this.url.query;
    if (typeof wanted === 'string' && mayReturnTo(wanted)) return gotoUrl(wanted);
    if (this.zelv()) return this.gotoZelv();
    if (document.referrer.includes('landing.html')) return gotoUrl(document.referrer);
    gotoUrl(ret ? `/?from=${escapeUrl(ret)}` : '/');
  }

  /** Whether the player came from the publisher's portal. */
  zelv(): boolean {
    return this.user.mode === 'zelv';
  }

  gotoZelv(app?: string): void {
    gotoZelv(this.user, app, (status, _error, address) => {
      Alert.start(string('titleError'), errorText('', status), undefined, () => gotoUrl(address));
    });
  }

  wait(text: string): HTMLElement | undefined {
    return Wait.start(text);
  }

  hideSplash(): void {
    GC.native.hideSplash?.();
  }

  createDialog(options: Partial<PopupOptions>): HTMLElement {
    return gc_popup.on(make('div'), options).element;
  }

  closeDialog(dialog: HTMLElement): void {
    gc_popup.of(dialog)?.close();
  }

  /** Returns one line for an unhandled message. */
  onToast(displayName: string, { msg }: TubeMessage): Html | undefined {
    return msg?.text ? html`<div><span>${displayName}</span><span>${msg.text}</span></div>` : undefined;
  }

  /** Shows unhandled messages, each with its sender's name. */
  override toast(messages: TubeMessage[]): void {
    const senders = new Set(messages.flatMap(({ userId }) => userId ?? []));
    profiles([...senders], (people) => {
      const lines = messages.map((message) =>
        this.onToast(people[message.userId ?? '']?.display ?? string('unknown'), message),
      );
      if (this.$toast && lines.some(Boolean)) gc_toast.of(this.$toast)?.show('', html`${lines}`);
    });
  }

  /** Ignores a sound that is missing or cannot be played. */
  playAudio(key: string): void {
    const sound = resources.$sounds[key];
    try {
      if (sound instanceof Audio) sound.play();
    } catch (error) {
      console.warn(error);
    }
  }

  /** Shows one picture per second, then continues. The code is loaded on demand, as most games do not need it. */
  countDown(images: HTMLImageElement[], next: () => void): void {
    settle(import('../family/effects/countdown.ts'), ({ countDown }) => countDown(images, next), next);
  }

  /** Reports an action of the player to the analytics service. */
  ga(action: string, label?: string): void {
    GA.track(this.gameName, action, label);
  }

  private findUser(next: Next, options: AuthOptions | undefined): void {
    this.user.init((error) => {
      this.refusal = this.url.query.pin ? error?.msg : undefined;
      if (this.url.fragment === 'zelv') return this.gotoZelv();
      next(error && !NOT_SIGNED_IN.includes(error.status ?? 0) ? error : undefined);
    }, options);
  }

  private loaded(error: ApiError | undefined): void {
    if (!error) return this.start();
    if (isClosed(error)) return this.onMaintenance();
    Alert.start(string('titleError'), reasonOf(error), undefined, () => this.load());
  }

  private rememberPortal(): void {
    const { zelvRet } = this.url.query;
    const portal = typeof zelvRet === 'string' && portalPage(zelvRet);
    if (portal) theStaticVars.set('zelv', portal).save();
  }

  /** Runs once per page, even if the start runs several times. */
  private bind(): void {
    listen(this.$main, 'resized', () => this.resize());
    window.addEventListener('pagehide', (event) => this.onPageHide(event));
    window.addEventListener('pageshow', (event) => this.onPageShow(event));
    const toast = make('div', 'toast');
    document.body.append(toast);
    gc_toast.on(toast);
    transition(toast, 'transform', 0.5);
    this.$toast = toast;
    Tuber.toast(this);
    Window.register(this.$main);
  }
}
