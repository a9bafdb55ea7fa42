/*
 * Draws the upper bar and the menu bar, binds their buttons, and keeps the marks for news,
 * letters, friend requests and team gifts up to date. Taps on entries lead to one function that
 * picks a handler, an outside link or an address within the game. Marks are set on elements found
 * in the document, so a bar must be attached before its marks can be updated. Small widgets listen
 * to window events for as long as marks can change.
 */
import { string } from '../../../core/strings.ts';
import { openOutside } from '../../../platform/address.ts';
import { empty, make, partOf, partsOf, remove, setContent } from '../../../platform/dom.ts';
import { Widget } from '../../../platform/widget.ts';
import { theFRequests, theIMsgs } from '../../../vod/caches/messages.ts';
import { theFriends } from '../../../vod/caches/people.ts';
import { theUser } from '../../../vod/users.ts';
import { onClick, onHold } from '../../../widgets/taps.ts';
import { CONFIG } from '../../config.ts';
import {
  showFeeds,
  showOnlineUsers,
  showPedia,
  showSwitchableAccounts,
  showUserCustomsStore,
  showWallet,
} from '../../doors.ts';
import { fyn } from '../../fyn.ts';
import { theFeeds } from '../../models/feeds.ts';
import { theCharity } from '../../models/social.ts';
import { showModal } from '../../ui/dialogs/modal.ts';
import { MoneyBox } from '../../ui/money/money.ts';
import { fyn_portrait } from '../../ui/players/portrait.ts';
import { logout } from '../../ui/screen/logout.ts';
import { updateCurrentView } from '../../ui/screen/title.ts';
import { BlingProgress } from './blingProgress.ts';
import { mark, markMenu, setMark } from './marks.ts';
import { configMenuOptions, type MenuEntry, mainMenuOptions } from './menus.ts';
import * as templates from './navigation.html.ts';

/** The bar above the screens, and the menu bar. */

export function render(): void {
  const bar = document.getElementById('nav');
  if (!bar) return;
  setContent(bar, templates.nav(Boolean(CONFIG.me)));
  bindBar(bar);
  renderMenuBar();
  // The new heading is empty, so the title of the open screen is written again. Before the first
  // screen there is no view, and the title stays blank.
  const { title, options } = fyn.currentView ?? { title: '' };
  updateCurrentView(title, options);
}

/** Highlights the button of the current screen. */
export function setCurrentMenuIcon(id?: string): void {
  // Opening the friends screen counts as having seen the requests, so its mark goes away.
  if (id === 'friends') setMark(id, false);
  for (const button of document.querySelectorAll<HTMLElement>('#menuBar .buttonWrap')) {
    button.classList.toggle('current', button.dataset.id === id);
    button.ariaCurrent = button.dataset.id === id ? 'page' : null;
  }
}

/** Marks the news button, unless the news is open. */
export function newFeeds(): void {
  const button = document.getElementById('feedsBtn');
  if (button && !document.querySelector('#nav .feedsWrapper')) mark(button, true);
}

function bindBar(bar: HTMLElement): void {
  const { profilePicBox, currentView, moneyBox, news } = partsOf(
    bar,
    'profilePicBox',
    'currentView',
    'moneyBox',
    'news',
  );
  fyn_portrait.on(partOf(bar, 'profilePic', HTMLCanvasElement), { userId: theUser.userId, size: 120 });
  MoneyBox.on(moneyBox);
  const progress = bar.querySelector<HTMLElement>('.blingProgress');
  if (progress) BlingProgress.on(progress);
  // The view is looked up at the time of the tap, so this one handler serves whichever screen is
  // open.
  onClick(currentView, () => fyn.currentView?.options.onTap?.());
  // At the farm, a tap offers the other accounts and a hold refreshes the farm. Anywhere else,
  // both lead to the farm.
  onClick(profilePicBox, () => (atHome() ? showSwitchableAccounts() : goTo('#/')));
  onHold(profilePicBox, () => (atHome() ? fyn.currentFarm?.refresh() : goTo('#/')));
  onClick(moneyBox, () => showWallet());
  const feeds = document.getElementById('feedsBtn');
  if (feeds) {
    mark(feeds, theFeeds.hasNews());
    onClick(feeds, () => {
      // A second tap closes the news: whether the box has content is the only record of its being
      // open.
      if (news.hasChildNodes()) return empty(news);
      mark(feeds, false);
      showFeeds(news);
    });
  }
  const mail = document.getElementById('mailBtn');
  if (mail) MailButton.on(mail);
  const more = document.getElementById('menuBtn');
  if (more) onClick(more, openMenu);
}

/** Opens the mail, and shows a mark while there are unread letters. */
class MailButton extends Widget {
  protected override create(): void {
    super.create();
    // Runs once on creation as well, because the event reports only later changes.
    const update = (): void => mark(this.element, theIMsgs.count() > 0);
    this.listen('vod.letters', update, window);
    update();
    onClick(this.element, () => goTo('#/mail'));
  }
}

/** Marks the buttons that have something new behind them, also after a reload. */
class MenuBar extends Widget {
  protected override create(): void {
    super.create();
    // In a portal, the mail button is in this bar.
    const update = (): void => setMark('mail', theIMsgs.count() > 0);
    // Outside a portal this bar has no mail button, and setMark then does nothing.
    this.listen('vod.letters', update, window);
    this.listen('fyn.boxes', (hasNews) => setMark('team', hasNews), window);
    update();
    // A count of zero leaves the button alone. Otherwise markMenu also shakes it, and skips it if
    // its screen is open.
    theFRequests.count(theUser.userId, (count) => count && markMenu('friends'));
    // The player can accept a friend request anywhere, also in another tab.
    this.listen('vod.friends', unmarkFriends, window);
    // If the request fails, the team button just stays unmarked, as the mark is not worth an error
    // message.
    theCharity.get(
      'walletGift',
      (boxes) => boxes.length && markMenu('team'),
      () => {},
    );
  }
}

/** Removes the mark of the friends button if all players who have sent a request are friends now. */
function unmarkFriends(): void {
  const me = theUser.userId;
  theFRequests.get(me, (requests) => {
    const unmark = (friends: readonly string[]): void => {
      // With requests from a and b, the mark stays while only a is a friend, and goes once both
      // are.
      if (requests.every(({ userId = '' }) => friends.includes(userId))) setMark('friends', false);
    };
    // Without requests there is nothing to compare, so the friends are not fetched and the mark is
    // left as it is.
    if (requests.length) theFriends.get(me, unmark, () => {});
  });
}

function renderMenuBar(): void {
  const before = document.getElementById('menuBar');
  // A second bar with the same id would confuse the lookups by #menuBar, so the old one goes
  // first.
  if (before) remove(before);
  const entries = mainMenuOptions();
  const bar = make('div', '', templates.menuBar(entries));
  // The id is set and the bar attached before MenuBar starts, since its marks search the document
  // for #menuBar.
  bar.id = 'menuBar';
  document.getElementById('FYN')?.append(bar);
  MenuBar.on(bar);
  for (const button of bar.querySelectorAll<HTMLElement>('.buttonWrap')) {
    const entry = entries.find(({ id }) => id === button.dataset.id);
    onClick(button, () => (entry ? open(entry) : openMenu()));
  }
}

function openMenu(): void {
  // The same array feeds the template and the lookup below, so every button drawn finds its entry.
  const entries = configMenuOptions();
  showModal(
    templates.menu(entries),
    { id: 'menu', selfClose: true, label: string('labelMenu') },
    ({ element }) => {
      for (const button of element.querySelectorAll<HTMLElement>('li button')) {
        const entry = entries.find(({ id }) => id === button.dataset.id);
        if (entry) onClick(button, () => open(entry));
      }
    },
  );
}

/** Handlers of the entries without an address. */
const OPENERS: Record<string, () => unknown> = {
  wallet: () => showWallet(),
  online: () => showOnlineUsers(),
  pedia: () => showPedia(),
  custom: () => showUserCustomsStore(),
  logout: () => logout(),
};

/**
 * A handler takes precedence over an address: 'logout' has the address '#/logout', yet a tap calls
 * logout() directly. Next come outside links, then addresses within the game. An entry with none
 * of these does nothing.
 */
function open({ id, href, outside }: MenuEntry): void {
  const opener = OPENERS[id];
  if (opener) opener();
  else if (outside) openOutside(href, '_system');
  else if (href) goTo(href);
}

const goTo = (hash: string): void => {
  // The browser reports a change only if the hash differs, so choosing the address that is already
  // open has no effect.
  location.hash = hash;
};

/** Whether the player is looking at their own farm. */
const atHome = (): boolean => location.hash === '#/';
