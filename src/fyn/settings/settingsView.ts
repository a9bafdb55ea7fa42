/*
 * Builds the settings screen from three sources that are read one after the other: the settings on
 * the server, the farmer's profile and the options of the game. Only then is the screen drawn, as
 * groups of rows in one container. If the server's settings cannot be read, the screen opens
 * without them and offers a retry, which repeats the whole sequence. Each switch passes its new
 * state on by itself and flips back if that fails, so there is no button for saving.
 */
import { GC } from '../../core/gc.ts';
import { dict, string } from '../../core/strings.ts';
import { page, safeUrl } from '../../platform/address.ts';
import { make, partOf, partsOf, setContent } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { settings } from '../../platform/settings.ts';
import { Widget } from '../../platform/widget.ts';
import { theFriends } from '../../vod/caches/people.ts';
import { localStorage } from '../../vod/storage.ts';
import { theUser } from '../../vod/users.ts';
import { onClick, onHold } from '../../widgets/taps.ts';
import type { UserSettings } from '../api/endpoints/account.ts';
import { CONFIG } from '../config.ts';
import { fyn } from '../fyn.ts';
import { FYN_VERSION } from '../host.ts';
import { theBlocks } from '../models/blocks.ts';
import { theEmotes } from '../models/emotes.ts';
import { theFarmerProfile } from '../models/farmers.ts';
import { theInventory } from '../models/inventory.ts';
import { theConsumable } from '../models/social.ts';
import { clearTrophyCache } from '../models/trophies.ts';
import { retryRow } from '../ui/controls/buttons.ts';
import { fyn_switch } from '../ui/controls/switch.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { showNotification } from '../ui/dialogs/notification.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { getStaticVars, setStaticVar } from '../ui/screen/deviceSettings.ts';
import { leaveGame } from '../ui/screen/leaving.ts';
import { openWindow } from '../ui/screen/openWindow.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import { settingsTabs } from '../ui/screen/settingsTabs.ts';
import { type AccountEntry, accountEntries, editPassword } from './account.ts';
import { gameOptions, type Option, serverOptions } from './options.ts';
import './texts.ts';

const PROMOTIONS = '/sa/FYN/ClodDale/promoConfirm';

/**
 * A row that only performs an action. The `id` becomes the id of its button, so it must be unique
 * on the page.
 */
interface Row {
  id: string;
  text: string;
  press: () => void;
}

/** Settings for the game, notifications and the player's account. */
class SettingsView extends Screen {
  /**
   * Holds the groups. It is made once and kept, so a retry replaces its content instead of adding
   * a second set of groups.
   */
  private readonly place = make('div');

  protected override create(): void {
    super.create();
    this.setTitle(string('labelSettings'));
    this.element.classList.add('paper', 'wide');
    this.element.id = 'settings';
    this.read();
  }

  /**
   * Also serves the retry row, so it can run several times for one view. The parameter `settings`
   * hides the import of the same name. It is undefined if the request has failed, and `open`
   * relies on that to tell a failure from an empty answer.
   */
  private read(): void {
    const open = (settings?: UserSettings): void =>
      theFarmerProfile.get(
        theUser.userId,
        this.whileAlive(({ numHBlings }) =>
          gameOptions(
            numHBlings > 0,
            this.whileAlive((game) => this.open(game, settings)),
          ),
        ),
      );
    // A failure still opens the screen, because the options of the game and the account do not
    // depend on this response.
    fyn.api.getUserSettings(
      this.whileAlive(open),
      this.whileAlive(() => open()),
    );
  }

  private open(game: Option[], settings?: UserSettings): void {
    const { push, user } = serverOptions(settings ?? {});
    // The retry row goes into the notification group. As a group without rows is hidden, this row
    // also keeps that group visible when there are no switches for it.
    const unread = settings ? [] : [retryRow(() => this.read())];
    const strip = settingsTabs(1);
    // Only the native app adds its own version: with an app version of 2.1, the line ends in "
    // (2.1)".
    const app = GC.native.ready && GC.native.version ? ` (${GC.native.version})` : '';
    const version = make('p', 'version', string('labelVersion', FYN_VERSION + app));
    this.draw(strip, this.place, version);
    onHold(version, showStored);
    onHold(partOf(strip, 'active', HTMLButtonElement), toggleDebug);
    setContent(
      this.place,
      group(string('labelGameSettings'), game.map(switchRow)),
      group(string('labelNotSettings'), [...push.map(switchRow), ...unread]),
      group(string('labelOtherSettings'), user.map(switchRow)),
      this.account(),
      group('', rows().map(actionRow)),
    );
    // Comes last, so that the form opens over a finished screen. The parameter is removed on the
    // first pass, so a retry does not open the form again.
    if (new URLSearchParams(location.search).get('password') === '1') this.askForPassword();
  }

  /**
   * A change of the account redraws this group only. Redrawing the switches could revert one that the player has just
   * changed.
   */
  private account(): HTMLElement {
    // These three constants refer to each other. `entries` may name `again` early because it first
    // runs in the line of `section`. `accountEntries` must keep `again` for later and not call it
    // at once, since `section` has no value until the group is built.
    const entries = (): HTMLElement[] => accountEntries(again).map((entry) => this.accountRow(entry));
    const again = this.whileAlive(() => setContent(partsOf(section, 'rows').rows, ...entries()));
    const section = group(string('labelAccount'), entries());
    return section;
  }

  private accountRow({ id, label, value, icon, later, press }: AccountEntry): HTMLElement {
    const row = make(
      'li',
      '',
      html`<button class="listRow" data-id="${id}"><span class="said">${label}</span><b class="value">${value}</b><i class="${icon}"></i></button>`,
    );
    // An entry with `later` first shows its `value`, and this element takes the final text when it
    // is known. Entries without it keep what they have.
    const place = partsOf(row, 'value').value;
    later?.(this.whileAlive((text) => setContent(place, text)));
    onClick(row, () => press(Widget.on(row)));
    return row;
  }

  /** The player has followed a link from an email. The form opens once, and not again after a reload. */
  private askForPassword(): void {
    // Only `password` is removed. Other parameters, the hash and the history state stay, and
    // replacing the entry neither reloads the page nor adds a step for the back button.
    const address = new URL(location.href);
    address.searchParams.delete('password');
    history.replaceState(history.state, '', address);
    editPassword();
  }
}

/**
 * Without a title, the heading is left out. The list has the class `rows`, by which `account`
 * finds it again to replace its content.
 */
function group(title: string, content: HTMLElement[]): HTMLElement {
  const section = make('section', '', html`${title && html`<h2>${title}</h2>`}<ul class="rows card"></ul>`);
  // Decided once, when the group is built. Replacing the rows later does not change it.
  section.hidden = !content.length;
  section.querySelector('.rows')?.append(...content);
  return section;
}

/**
 * The label encloses the button, so a tap on the text works the switch too.
 */
function switchRow({ id, text, on, set }: Option): HTMLElement {
  const row = make(
    'li',
    '',
    html`<label class="listRow"><span class="said">${text}</span><button class="toggle"></button></label>`,
  );
  row.dataset.sid = id;
  const toggle = fyn_switch.on(partsOf(row, 'toggle').toggle, { on });
  toggle.element.ariaLabel = text;
  toggle.changed.addListener((now) =>
    set(now, () => {
      // `now` is the state that could not be set. If the player has turned the switch on, `now` is
      // true and the switch returns to off.
      toggle.setOptions({ on: !now });
      smokeySimple(string('bodyActionFailed'));
    }),
  );
  return row;
}

function actionRow({ id, text, press }: Row): HTMLElement {
  const row = make(
    'li',
    '',
    html`<button class="listRow" id="${id}"><span class="said">${text}</span></button>`,
  );
  onClick(row, press);
  return row;
}

/**
 * Conditions that fail leave `false` in the list, which is filtered out at the end. Restarting and
 * deleting are offered in all cases. The subscription needs a browser instead of the native app, a
 * value in `me` and an address that `safeUrl` accepts.
 */
function rows(): Row[] {
  const { carrierSubscription, me, rios } = CONFIG;
  const subscription = safeUrl(carrierSubscription);
  const all: (Row | false)[] = [
    { id: 'restart', text: string('labelRestart'), press: restart },
    !(GC.apple && rios) && {
      id: 'redeem',
      text: string('labelRedeem'),
      press: () => openWindow(PROMOTIONS, () => theInventory.expireAll()),
    },
    !GC.native.ready &&
      Boolean(me) &&
      subscription !== undefined && {
        id: 'subscription',
        text: string('labelManageSubscription'),
        press: () => leaveGame(() => page.go(subscription)),
      },
    { id: 'delete', text: string('labelDeleteAccount'), press: askToDelete },
  ];
  // The explicit comparison lets TypeScript infer that no `false` remains. With `filter(Boolean)`
  // the result would not fit the return type.
  return all.filter((row) => row !== false);
}

/** Clears the player's cached data and reloads the game. The player stays signed in. */
function restart(): void {
  // The caches are emptied before the reload, because code after it cannot be relied on to run.
  leaveGame(() => {
    clearTrophyCache();
    for (const cache of [theBlocks, theConsumable, theEmotes, theFarmerProfile, theFriends]) cache.reset();
    location.reload();
  });
}

/**
 * Nothing is deleted here, and no request is sent. After the confirmation, the player is only told
 * which mailbox to write to.
 */
function askToDelete(): void {
  confirm({ title: string('titleDeleteAccount'), body: string('bodyDeleteAccountConfirm') }, () => {
    showNotification({
      title: 'titleDeleteAccount',
      msg: dict('bodyByeGoodFriend', html`<bdi>${settings.helpMailbox}</bdi>`),
    });
  });
}

/** For testers: shows the settings that are stored on the device. */
function showStored(): void {
  // The parameter hides the imported `settings`, so this prints the values of the device and not
  // those of the platform.
  getStaticVars((settings) =>
    showNotification({ title: html`config`, msg: html`<pre>${JSON.stringify(settings, null, 2)}</pre>` }),
  );
}

/** Toggles two flags: `debug` shows debugging information in the game, `debugOn` is only stored on the device. */
function toggleDebug(): void {
  CONFIG.debug = CONFIG.debug ? 0 : 1;
  setStaticVar('debug', CONFIG.debug);
  // The two flags flip independently and can differ: if `debug` is 0 and `debugOn` is 1, they
  // become 1 and 0. This `localStorage` is the imported one. The browser's own returns strings,
  // which would never equal the number 1.
  const debugOn = localStorage.getItem('debugOn') === 1 ? 0 : 1;
  localStorage.setItem('debugOn', debugOn);
  // A toast replaces the previous one, so both texts are in one.
  smokeySimple(html`Debug is ${CONFIG.debug ? 'on' : 'off'}<br>Debug Mode ${debugOn ? 'On' : 'Off'}`);
}

export const showSettings = (): void => void SettingsView.on(mainArea());
