import { GC } from '../../core/gc.ts';
import { Utils } from '../../core/language.ts';
import { string } from '../../core/strings.ts';
import { escapeUrl, openOutside, readUrl, sameOrigin } from '../../platform/address.ts';
import { make } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { theUser } from '../../vod/users.ts';
import { onClick } from '../../widgets/taps.ts';
import type { BroadcastRecord } from '../api/endpoints/social.ts';
import { buyFromStore, showLootTable, showWallet } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { getImageUrl, picture } from '../pictures.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { type fyn_modal, showModal } from '../ui/dialogs/modal.ts';
import { isOccupied, whenPlayerPauses, whileThere } from '../ui/screen/opening.ts';
import { openWindow } from '../ui/screen/openWindow.ts';
import './texts.ts';

/** Announcements by the developers of the game, shown once after the start. */

/**
 * Shows the announcements. Calls `closed` when the player has closed them, or `nothing` if there are none or another
 * dialog has opened in the meantime. Calls neither if the player has gone elsewhere before a pause.
 */
export function checkBroadcast(nothing: () => void, closed: () => void): void {
  fyn.api.getBroadcast((all) => {
    const news = all.filter(isMeant).toReversed();
    if (!news.length) return nothing();
    const open = whileThere(() => show(news).closed.addListener(closed));
    if (isOccupied()) nothing();
    else whenPlayerPauses(open);
  }, nothing);
}

/** Some announcements are not for all devices, or only for players without a confirmed address. */
function isMeant({ exclude = {} }: BroadcastRecord): boolean {
  const device = GC.apple ? 'ios' : GC.android ? 'android' : 'web';
  return !exclude[device] && !(exclude.verified && theUser.hasConfirmedEmail);
}

function show(news: BroadcastRecord[]): fyn_modal {
  const list = make('ul', 'news rows');
  const content = make('div', 'modalContainer', make('h2', 'title', string('labelLatestNews')), list);
  return showModal(content, { id: 'news' }, (layer) => {
    for (const one of news) {
      const row = make(
        'li',
        '',
        html`<button class="listRow item">${pictureOf(one)}<span class="said"><bdi>${textOf(one)}</bdi></span></button>`,
      );
      onClick(row, () => follow(one, layer));
      list.append(row);
    }
  });
}

const textOf = ({ string: texts = {} }: BroadcastRecord): string =>
  texts[Utils.languageId()] ?? texts.en ?? '';

const ICONS: Record<string, string> = {
  viewFarm: 'farm_50',
  listPosts: 'forums_50',
  store: 'store_50',
  buyItemInfo: 'store_50',
  trade: 'tradingPost_80',
};

const pictureOf = ({ item, callback }: BroadcastRecord) =>
  item
    ? itemImage({ ...item, itemImgUrl: getImageUrl(item, { size: 100 }) })
    : callback &&
      picture(Object.hasOwn(ICONS, callback.ACTION) ? (ICONS[callback.ACTION] ?? '') : 'fyn_logo');

/** Pages of the game's own site can identify the player. Other sites get no information about them. */
function openLink(url: string, urlParams: BroadcastRecord['urlParams']): void {
  const page = urlParams && sameOrigin(url) ? readUrl(url) : undefined;
  if (page) openWindow(page.pathname + page.search + page.hash, undefined, true);
  else openOutside(url, '_system');
}

function follow({ url, urlParams, loot, item, callback }: BroadcastRecord, layer: fyn_modal): void {
  if (url) return openLink(url, urlParams);
  if (loot) {
    if (item) showLootTable([loot], item.itemId);
    return;
  }
  const { target, sbjctd, itemId } = callback?.CGI ?? {};
  const go = (hash: string): void => {
    layer.close();
    location.hash = hash;
  };
  switch (callback?.ACTION) {
    case 'viewFarm':
      return go(`#/user/${escapeUrl(target ?? '')}`);
    case 'listPosts':
      return go(`#/forum/sid/${escapeUrl(sbjctd ?? '')}`);
    case 'store':
    case 'trade':
    case 'settings':
      return go(`#/${callback.ACTION}`);
    case 'buyItemInfo':
      if (itemId) buyFromStore(itemId, () => {});
      return;
    case 'wallet':
      layer.close();
      showWallet();
  }
}
