import type { Next } from '../../core/flow.ts';
import { GC, whenAppReady } from '../../core/gc.ts';
import { Utils } from '../../core/language.ts';
import type { Assets } from '../../kp/pictures.ts';
import type { Progress } from '../../kp/resourceLoader.ts';
import type { LoginWizOptions } from '../../kp/wizard/loginWiz.ts';
import { openOutside, safeUrl } from '../../platform/address.ts';
import { addressOf } from '../../platform/images.ts';
import { callExternal } from '../../platform/outside/callExternal.ts';
import { settle } from '../../platform/promises.ts';
import { settings } from '../../platform/settings.ts';
import type { GameConfig, TubeMessage } from '../../vod/records.ts';
import { Tuber } from '../../vod/tuber.ts';
import { carrierConfigs } from '../../vod/user/payments.ts';
import { Wait } from '../../widgets/wait.ts';
import { CONFIG } from '../config.ts';
import { checkAppVersion, showLanding } from '../doors.ts';
import type { TheGame } from '../fyn.ts';
import { inTheme } from '../pictures.ts';
import { configs, getStaticVars, setStaticVar } from '../ui/screen/deviceSettings.ts';
import { installWait } from '../ui/screen/waitLayer.ts';
import { changePlayer, logout, start } from './appStart.ts';
import { configure, refuseBrowser } from './checkBrowser.ts';
import { hideWait, styleWait } from './dialogs.ts';
import { FONT_COUNT, loadFonts, loadOtherFonts } from './fonts.ts';
import { Gallery } from './gallery.ts';
import { LoadingBar, showLoadingText, themeLoadingScreen } from './loadingScreen.ts';
import { loadStrings, rememberLanguage } from './loadStrings.ts';
import {
  addText,
  receive,
  receiveFriendRequest,
  receivePayment,
  receiveTeamInvitation,
  receiveTeamMessage,
  reportProfileChange,
} from './messages/messages.ts';
import { receiveNotice } from './messages/notices.ts';
import { followPauses, redeem, registerCallbacks } from './nativeApp.ts';
import { isNewPlayer } from './newPlayer.ts';
import { prefetchStartData } from './prefetch.ts';
import { APP, FYN } from './shell.ts';

/** Milliseconds during which only the first screen uses the connection. */
const FIRST_SCREEN = 2000;
/** Milliseconds to wait for a response without which the game can start. */
const RESPONSE_TIMEOUT = 10_000;
const nothing = (): void => {};

/**
 * Checks the version of the phone app. The timeout applies only to loading the code for this: a mandatory update blocks
 * the start for as long as the player does not install it. If the code arrives later, the check still runs.
 */
function checkVersion(game: GameConfig, next: Next): void {
  let isWaiting = true;
  const proceed = (): void => {
    if (isWaiting) next();
    isWaiting = false;
  };
  callExternal(
    (answered) => settle(checkAppVersion(game, proceed), answered(nothing), answered(proceed)),
    proceed,
    RESPONSE_TIMEOUT,
  );
}

/** The game object: runs the steps from an empty page to the first screen. */
export class FYNGame extends FYN implements TheGame {
  private readonly bar = new LoadingBar();
  private readonly gallery = new Gallery();
  /** False when the startup runs again after a failure. */
  private isFirstRun = true;

  constructor(mainId: string) {
    super(mainId, () => this.onready());
    if (!GC.native.ready) hideWait();
    whenAppReady(() => this.greetApp());
  }

  override _preLoad(next: Next): void {
    prefetchStartData(this.user);
    this.bar.begin(Object.keys(this._resources()).length + FONT_COUNT);
    loadFonts(
      () => this.advance(),
      () => configs(() => next()),
    );
  }

  /** Also called when the player has chosen another language. */
  override _loadStrings(next: Next): void {
    this.advance();
    this.wait('Loading...');
    const language = Utils.languageId();
    const load = (): void => {
      rememberLanguage(this.user);
      // Texts that arrive later are used for everything drawn after that.
      callExternal(
        (answered) => loadStrings(this.user, language, answered(next), () => this.advance()),
        () => next(),
        RESPONSE_TIMEOUT,
      );
    };
    callExternal(
      (answered) => {
        const proceed = answered(load);
        carrierConfigs(this.user, (config) => {
          // Also applies if it arrives late: it decides whether the wallet asks before a payment.
          this.carrierConfigs = config;
          proceed();
        });
      },
      load,
      RESPONSE_TIMEOUT,
    );
  }

  override _checkBrowser(next: Next): void {
    if (!GC.native.ready) {
      showLoadingText();
      if (!GC.webkit) return refuseBrowser();
    }
    super._checkBrowser(() =>
      configure(this.url.query, this.carrierConfigs.options?.[APP], (game) => {
        themeLoadingScreen();
        if (GC.native.ready) return checkVersion(game, next);
        if (this.isFirstRun) whenAppReady(() => checkVersion(game, nothing));
        next();
      }),
    );
  }

  override _resources(): Assets {
    const own = this.user.custom?.resources ?? {};
    return this.gallery.build(super._resources(), own, (pictures) => this.nativeRes(pictures));
  }

  loadDefer(group: string, callback: () => void): void {
    this.gallery.load(group, this.carrierConfigs.resources?.[APP] ?? {}, callback);
  }

  loadLater(): void {
    this.gallery.loadLater();
  }

  addressOf(key: string): string {
    return addressOf(inTheme(key)) ?? this.user.staticUrl(this.gallery.pathOf(key));
  }

  override onResourceLoaded(...loaded: Parameters<Progress>): void {
    this.advance();
    super.onResourceLoaded(...loaded);
  }

  advance(): void {
    this.bar.advance();
  }

  override _loadTemplates(next: Next): void {
    if (this.isFirstRun) whenAppReady(followPauses);
    this.isFirstRun = false;
    super._loadTemplates(next);
  }

  /** New players first see an introduction. */
  protected override start(): void {
    Wait.stop();
    setTimeout(loadOtherFonts, FIRST_SCREEN);
    this.gallery.registerTrophies();
    if (!GC.native.ready) styleWait();
    // For a signed-in player, the farm loads first.
    if (!this.user.loggedIn()) this.loadLater();
    getStaticVars((remembered) => {
      const known = this.user.loggedIn() && !isNewPlayer();
      if (known || Object.keys(remembered).length) super.start();
      else {
        const seen = (): void => {
          setStaticVar('landed', 1);
          super.start();
        };
        showLanding(seen, () => this.showLinkResult()).catch(() => super.start());
      }
    });
  }

  onready(): void {
    installWait();
    if (GC.Referrer) redeem(GC.Referrer);
    // Registers before this tab receives messages itself, as other tabs already share theirs.
    Tuber.register(this);
    start(this);
  }

  /** Several requests may find that the session is over, but the player is signed out once. */
  override onSignOut(): void {
    if (!document.getElementById('wizard')) logout(this);
  }

  changePlayer(): void {
    changePlayer(this);
  }

  /** Accepts every message to the player or to one of their teams. */
  override peek(message: TubeMessage): boolean {
    super.peek(message);
    reportProfileChange(message);
    return Boolean(message.targetId);
  }

  override handle(message: TubeMessage): boolean {
    return receive(message);
  }

  override processIMsg(message: TubeMessage): TubeMessage {
    return addText(message);
  }

  override onGuildMsg(message: TubeMessage): boolean {
    receiveTeamMessage(message);
    return super.onGuildMsg(message);
  }

  override onGuildInvite(message: TubeMessage): boolean {
    receiveTeamInvitation(message);
    return false;
  }

  override onWalletMsg(message: TubeMessage): boolean {
    receivePayment(message);
    return false;
  }

  override onFriendRequest(message: TubeMessage): void {
    receiveFriendRequest(message);
  }

  override onSystemMsg(message: TubeMessage): boolean {
    receiveNotice(message);
    return false;
  }

  /** The phone app reports when the game is in the background. On a hidden web page, the game continues. */
  override onPageHide(): void {}
  override onPageShow(): void {}

  enableFacebook(): 0 | 1 {
    return CONFIG.me || CONFIG.mobi || CONFIG.kik ? 0 : 1;
  }

  enableTwitter(): 0 | 1 {
    return CONFIG.me || CONFIG.kik ? 0 : 1;
  }

  /** The server may configure its own legal pages and ways to sign in for this client. */
  override loginOptions(): Partial<LoginWizOptions> {
    const options = super.loginOptions();
    const { custom } = this.user;
    if (!custom) return options;
    if (custom.nozelv) options.nozelv = 1;
    if (custom.phonenumber) options.phonenumber = 1;
    if (custom.toc) options.onTerms = () => openPage(custom.toc, settings.gameTocUrl);
    if (custom.privacy) options.onPrivacy = () => openPage(custom.privacy, settings.gamePrivacyUrl);
    return options;
  }

  private greetApp(): void {
    this.hideSplash();
    registerCallbacks();
    if (GC.Referrer) redeem(GC.Referrer);
  }
}

/** Opens the page in the player's language, or else in English. */
function openPage(pages: Record<string, string> = {}, otherwise: string): void {
  openOutside(safeUrl(pages[Utils.languageId()] ?? pages.en) ?? otherwise);
}
