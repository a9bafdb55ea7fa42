/*
 * Builds the markup of the upper bar, the menu bar and the menu, without attaching any handlers.
 * The navigation code finds the elements afterwards by the classes, ids and data-id values written
 * here, so a renamed one must be changed there too. Texts and balances are read at the moment of
 * drawing.
 */
import { string, type TextKey } from '../../../core/strings.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { fyn } from '../../fyn.ts';
import { picture } from '../../pictures.ts';
import { MONEY, type MoneyType } from '../../ui/money/money.ts';
import { coin } from '../../ui/money/price.ts';
import { numberWithCommas } from '../../ui/words/formats.ts';
import type { MenuEntry } from './menus.ts';

/**
 * The type serves three purposes: CSS class, key of the coin in MONEY, and name of the balance in
 * fyn.user.
 */
const money = (type: MoneyType, label: TextKey): Html => html`
  <button class="money ${type}" title="${string(label)}">
    ${coin(MONEY[type], '')}<span>${numberWithCommas(fyn.user[type])}</span>
  </button>`;

/**
 * The trophy progress appears only in a portal and the mail button only outside one, so code that
 * binds them must allow for either being absent. The heading starts empty and is filled after
 * drawing.
 */
export const nav = (inPortal: boolean): Html => html`
  <nav>
    <button class="profilePicBox" aria-label="${string('labelMyFarm')}"><canvas class="profilePic"></canvas></button>
    <h1 class="currentView" aria-live="polite"></h1>
    ${inPortal && html`<button class="blingProgress" title="${string('labelMyBlings')}"></button>`}
    <div class="moneyBox">
      ${money('bb', 'labelBarnBucks')}
      ${money('credits', 'labelCredits')}
      ${money('cropCoins', 'labelCropCoins')}
    </div>
    <button class="navRound" id="feedsBtn" aria-label="${string('labelFeeds')}">${picture('megaphone')}</button>
    ${
      !inPortal &&
      html`<button class="navRound" id="mailBtn" aria-label="${string('labelMail')}">${picture('email_icon')}</button>`
    }
    <button class="navRound" id="menuBtn" aria-label="${string('labelMenu')}"><i class="fi-list"></i></button>
  </nav>
  <div class="news"></div>`;

const label = (entry: MenuEntry): Html => html`
  <span class="bgImage">${picture(entry.image)}</span><span class="name">${string(entry.label)}</span>`;

/**
 * The last button has the id 'more', which matches no entry. That is how the tap handler knows to
 * open the menu instead of a screen.
 */
export const menuBar = (menus: MenuEntry[]): Html => html`
  ${menus.map((menu) => html`<button class="buttonWrap" data-id="${menu.id}" data-href="${menu.href}">${label(menu)}</button>`)}
  <button class="buttonWrap more" data-id="more">
    <span class="bgImage"><i class="fi-thumbnails"></i></span><span class="name">${string('labelMore')}</span>
  </button>`;

export const menu = (entries: MenuEntry[]): Html => html`
  <div class="modalContainer roomy">
    <menu>${entries.map((entry) => html`<li><button data-id="${entry.id}">${label(entry)}</button></li>`)}</menu>
  </div>`;
