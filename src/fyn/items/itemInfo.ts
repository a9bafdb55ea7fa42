/*
 * Shows the details of an item in a dialog and handles the taps in it. `showItemInfo` loads the
 * item and opens the dialog at once with the description and buttons; the tabs and the progress of
 * the super gift load afterwards and fill places already in the markup. `fillTabs` gathers the
 * facts for all tabs together, drops the empty ones, and lets `show` draw the selected one.
 * Tapping a fact can open another item, which replaces the dialog. A separate notice covers items
 * that the store doesn't sell now, with ways to the details and the auction house.
 */
import { dict, serverText, string, type TextKey } from '../../core/strings.ts';
import { make, remove, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { sanitizeHtml } from '../../platform/sanitize.ts';
import { theUser } from '../../vod/users.ts';
import { shield } from '../../widgets/shield.ts';
import { onClick } from '../../widgets/taps.ts';
import type { GamesId, ItemId } from '../api/records.ts';
import { viewTrophy } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { getFriendlyDisplay } from '../models/blocks.ts';
import { type Item, theItem } from '../models/items.ts';
import { clearWishes } from '../models/social.ts';
import { sGiftProgress, theSuperGift } from '../models/superGifts.ts';
import { itemImage, rarityStars } from '../ui/controls/itemImage.ts';
import { progressBar } from '../ui/controls/progressBar.ts';
import { fyn_tabs, type Tab } from '../ui/controls/tabs.ts';
import { type fyn_modal, showModal } from '../ui/dialogs/modal.ts';
import { showNotification } from '../ui/dialogs/notification.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { userProfilePicHandler } from '../ui/players/portrait.ts';
import { causeOf } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import { readableSeconds } from '../ui/words/durations.ts';
import {
  comesFrom,
  type Fact,
  getItemInfoQuestsRequired,
  maintenance,
  produces,
  requirements,
  trophies,
} from './facts.ts';
import { showLootTable } from './lootTable.ts';
import { owners, showOwners } from './owners.ts';
import './texts.ts';

/**
 * A tab together with the facts that `show` draws when it is selected.
 */
interface Pane extends Tab {
  facts: Fact[];
  /** Text for an empty pane. Without it, an empty pane is left out. */
  empty?: string;
  /** Names the player to whom the facts belong. */
  heading?: string;
}

/** Number of owners of a limited item that are shown at first. */
const OWNERS = 6;

/** Opens the details of an item: its description, what it needs and produces, and where to find it. */
export function showItemInfo(key: ItemId | string): void {
  const answered = opening();
  theItem.one(
    key,
    answered((item) => {
      // Items with this flag have no details to show and are reported as not found.
      if (item.imageNotRequired) return smokeySimple(string('labelNotFound'));
      // A tap on a fact calls this function again while the dialog is open. The old one goes
      // first, so that there is never a second element with this id.
      const before = document.getElementById('itemInfo');
      if (before) remove(before);
      const page = showModal(itemInfo(item), { id: 'itemInfo' }, (layer) => bind(layer, item));
      // Not awaited: the dialog is usable while the tabs are still loading.
      fillTabs(page, item);
      if (item.superGiftCycle) showProgress(page, item);
    }),
    // Only status 404 means that the item does not exist.
    answered((error) => smokeySimple(string(error.status === 404 ? 'labelNotFound' : causeOf(error)))),
  );
}

/**
 * The tabs and facts start as empty places that `fillTabs` looks up by class. The super gift
 * starts at 0 and marked as awaited, and `showProgress` puts in the real count.
 */
export const itemInfo = (item: Item): Html => {
  const { itemDisplayName, itemTypeName, rarity, superGiftCycle, lootTables = {} } = item;
  const description = describe(item);
  // A button that doesn't apply is left out of the markup, and `bind` skips the selectors that
  // find nothing.
  const button = (id: string, key: TextKey, shown: boolean): Html =>
    shown ? html`<button class="button quiet" id="${id}">${string(key)}</button>` : html``;
  return html`
    <div class="modalContainer wide itemInfo">
      <button class="title" title="${string('labelCopyTag')}">${itemDisplayName}</button>
      ${itemImage(item)}${rarityStars(rarity)}
      ${String(description) && html`<p class="descriptionBox">${description}</p>`}
      ${Boolean(superGiftCycle) && html`<p class="superGift awaited">${giftProgress(0, superGiftCycle)}</p>`}
      <div class="itemInfoTab"></div>
      <div class="facts" role="tabpanel"></div>
      <div class="footer">
        ${button('viewLoot', 'labelViewLoot', Object.keys(lootTables).length > 0)}
        ${button('searchInAuction', 'labelSearchInAuction', itemTypeName !== 'land')}
        ${button('toggleWishList', 'labelAddToWishList', itemTypeName !== 'land')}
      </div>
    </div>`;
};

/** Describes the effect of some items by their numbers, instead of the text from the catalogue. */
function effectOf({
  itemTypeName,
  minProduced,
  maxProduced,
  toxicity = 0,
  feedIntervalMultiplier,
}: Item): string | undefined {
  // Both amounts must be set and not 0; otherwise the item is treated like the rest.
  if (itemTypeName === 'contest' && minProduced && maxProduced) {
    const gain = string('bodyHormoneDescriptionGain', minProduced, maxProduced);
    return `${string('bodyHormoneDescription', toxicity)}<br>${gain}`;
  }
  // Undefined makes `describe` fall back to the text from the catalogue.
  if (!feedIntervalMultiplier) return undefined;
  // The multiplier is a percentage of the normal interval, so 75 gives "-25%" and 120 gives
  // "+20%". A negative number brings its own sign, so just the plus is added.
  const change = Math.trunc(feedIntervalMultiplier) - 100;
  return string('bodyFoodTimeDescription', `${change < 0 ? '' : '+'}${change}%`);
}

/** Returns the item's description with its placeholders filled in. */
function describe(item: Item): Html {
  let text = effectOf(item) ?? item.itemDescription ?? '';
  for (const [place, filler] of Object.entries(item.itemDescriptionFiller ?? {})) {
    // A placeholder may be listed without a filler, and its text then stays as it is.
    if (!filler) continue;
    const { value, isProperty, stringKey } = filler;
    // This property has no placeholder to replace. Its sentence is added at the end, with the
    // seconds turned into readable words.
    if (isProperty && value === 'reduceTimeInSec') {
      text += ` ${string('reduceTimeInSec', readableSeconds(item.reduceTimeInSec ?? 0))}`;
    } else {
      // With `stringKey`, the value is the key of a text. Otherwise it is the name of a property
      // of the item, and a missing property gives an empty text.
      const fill = stringKey ? serverText(value) : String(Reflect.get(item, value) ?? '');
      // The replacement is a function because a string would have sequences such as `$&`
      // interpreted. The first occurrence of the placeholder is replaced.
      text = text.replace(`%${place}`, () => fill);
    }
  }
  // The text may contain markup. Cleaning it last means that the inserted values pass through the
  // sanitizer as well.
  return sanitizeHtml(text);
}

/**
 * Connects the buttons of the dialog with their actions. The selectors must match the classes and
 * ids in `itemInfo`.
 */
function bind(layer: fyn_modal, item: Item): void {
  const { itemId, lootTables = {} } = item;
  const actions: Record<string, () => void> = {
    '.title': () => copyTag(item),
    '#viewLoot': () => void showLootTable(Object.values(lootTables), itemId),
    '#searchInAuction': () => searchInAuction(itemId),
    '#toggleWishList': () => wish(layer, item),
  };
  for (const [selector, action] of Object.entries(actions)) {
    const button = layer.element.querySelector(selector);
    if (button) onClick(button, action);
  }
}

const searchInAuction = (itemId: ItemId): void => {
  location.hash = `#/auctions/item/${itemId}`;
};

/** Copies a tag for the item. In a message, it becomes a link to these details. */
function copyTag({ itemStringKey, itemDisplayName }: Item): void {
  // Spaces become underscores to keep the tag in one piece: "Red Barn" gives "Red_Barn". The
  // spaces around the copied tag separate it from the words next to it.
  const name = itemDisplayName.trim().replaceAll(' ', '_').replaceAll('(', '{').replace(')', '}');
  // Browsers provide the clipboard only on secure connections.
  const copied = navigator.clipboard?.writeText(` #${itemStringKey}_${name} `) ?? Promise.reject();
  // Without a clipboard the promise is already rejected, so the player gets the same message as
  // when the browser refuses to copy.
  copied.then(
    () => smokeySimple(string('bodyCopiedToClipboard', itemDisplayName)),
    () => smokeySimple(string('bodyActionFailed')),
  );
}

function wish(layer: fyn_modal, { itemId, itemDisplayName }: Item): void {
  // Runs after a success and also when the response is lost. In the second case the wish may or
  // may not have been added, so the stored wishes can't be relied on and are cleared either way.
  const over = (): void => {
    clearWishes();
    layer.close();
  };
  sendChange(layer, (...callbacks) => fyn.api.addToWishList(itemId, 1, ...callbacks), {
    context: 'wishlist',
    onSuccess: () => {
      smokeySimple(string('msgAddedToWishList', itemDisplayName));
      over();
    },
    onLostResponse: over,
  });
}

function giftProgress(harvests: number, superGiftCycle?: number): Html {
  // Turns the number of harvests into the position within the current cycle. A count of 3 in a
  // cycle of 12 fills the bar to 100 * 3 / 12 = 25 percent.
  const { count, cycle } = sGiftProgress(harvests, superGiftCycle);
  return progressBar((100 * count) / cycle, string('labelSuperGift', count, cycle));
}

function showProgress(layer: fyn_modal, { itemId, superGiftCycle }: Item): void {
  const place = layer.element.querySelector<HTMLElement>('.superGift');
  // An item without an entry has had no harvests yet and shows 0. If loading fails, the bar stays
  // as it was drawn, still marked as awaited.
  theSuperGift.get(
    theUser.userId,
    layer.whileAlive((gifts) => {
      if (!place) return;
      setContent(place, giftProgress(gifts[itemId]?.count ?? 0, superGiftCycle));
      place.classList.remove('awaited');
    }),
    () => {},
  );
}

/**
 * Returns the player whose trophies to show. On a friend's farm, that is the friend. In the friend's public barn, it is
 * the player, who may want the item for their own trophies.
 */
function trophyOwner(): GamesId {
  // The address alone can't tell the farm from the public barn, so the element decides. If no farm
  // is loaded, the player's own trophies are shown.
  const visits = location.hash.startsWith('#/user/') && !document.getElementById('zedoDisplay');
  return (visits && fyn.currentFarm?.userId) || theUser.userId;
}

/** Loads the facts for all tabs. A tab that fails to load, or has none, is left out. */
async function fillTabs(layer: fyn_modal, item: Item): Promise<void> {
  // Catches the error of each tab separately. Otherwise a single failure would make `Promise.all`
  // reject and leave the dialog without tabs.
  const pane = async (tabId: string, key: TextKey, facts: () => Promise<Fact[]>): Promise<Pane> => ({
    tabId,
    tabName: string(key),
    facts: await facts().catch(() => []),
  });
  // Just limited items have a list of owners; for others nothing is requested.
  const limited = item.customType === 'limited';
  const farmer = trophyOwner();
  // One owner more than is shown is requested, which tells `show` whether there are others to
  // view. The order here is the order of the tabs.
  const panes = await Promise.all([
    pane('Owners', 'titleOwners', () => (limited ? owners(item, OWNERS + 1) : Promise.resolve([]))),
    pane('Requirements', 'titleRequirements', async () => [
      ...(await requirements(item)),
      ...(await getItemInfoQuestsRequired(item)),
    ]),
    pane('Produces', 'titleProduces', () => produces(item)),
    pane('Maintenance', 'titleMaintenance', () => maintenance(item)),
    pane('Blings', 'labelBlings', () => trophies(item, farmer)),
    pane('ComesFrom', 'labelComesFrom', () => comesFrom(item)),
  ]);
  // Picks the owners and the trophies by position, the first and the fifth. Moving a pane in the
  // list above means changing this line too.
  const [own, , , , won] = panes;
  // With this text, the tab of a limited item stays even if nobody owns the item, because the
  // filter below keeps panes that have one.
  if (limited && own) own.empty = string('bodyNoCustomOwners');
  // The name is needed just when the trophies are not the player's own.
  if (won && farmer !== theUser.userId) won.heading = await whoseTrophies(farmer);
  const tabs = panes.filter(({ facts, empty }) => facts.length || empty);
  const strip = layer.element.querySelector<HTMLElement>('.itemInfoTab');
  const place = layer.element.querySelector<HTMLElement>('.facts');
  // The dialog may have been closed or replaced while the facts were loading, and then there is
  // nothing to fill.
  if (!strip?.isConnected || !place) return;
  if (!tabs.length) {
    strip.hidden = place.hidden = true;
    // The content below has moved up, so a tap could hit the wrong button.
    return void shield();
  }
  // The listener has to be in place before the first tab is selected, or the dialog would start
  // without facts.
  const control = fyn_tabs.on(strip, { tabs });
  control.open.addListener(({ index }) => show(place, tabs[index], item));
  control.select(0);
}

const whoseTrophies = (userId: GamesId): Promise<string> =>
  new Promise((resolve) =>
    getFriendlyDisplay(userId, ({ display }) => resolve(string('labelWhoseBlings', display))),
  );

/**
 * Draws one tab in place of the one before. Without a pane, the defaults leave an empty list.
 */
function show(place: HTMLElement, pane: Pane | undefined, item: Item): void {
  const { facts = [], empty = '', heading, tabId } = pane ?? {};
  // Owners are cut to six, while other tabs show all their facts. With seven owners loaded, six
  // appear and the button for the full list follows.
  const most = tabId === 'Owners' ? OWNERS : facts.length;
  setContent(place, facts.length ? '' : make('p', 'emptyList', empty));
  if (heading) place.append(make('h3', 'heading', heading));
  for (const fact of facts.slice(0, most)) {
    const block = make('button', 'infoBlock', html`${itemImage(fact)}<span>${fact.text}</span>`);
    // A fact about a player gets the handling of a profile picture instead of the usual tap.
    if (fact.userId) userProfilePicHandler(block, fact.userId);
    else onClick(block, () => open(fact));
    place.append(block);
  }
  if (facts.length <= most) return;
  const more = make('button', 'button quiet', string('labelViewAll'));
  onClick(more, () => showOwners(item));
  place.append(more);
}

/**
 * The item takes precedence over the trophy. A fact with neither, such as a watering interval,
 * does nothing when tapped.
 */
function open({ itemId, trophy }: Fact): void {
  if (itemId) showItemInfo(itemId);
  else if (trophy) void viewTrophy(trophy.userId, trophy.trophyId);
}

/** Tells the player that the store does not sell an item now, and offers to search the auction house. */
export function showItemNA(itemId: ItemId): void {
  // Inside this function, `show` is the callback for the loaded items and hides the function of
  // that name above. One id is requested, so the first item is the one wanted.
  const show = opening()(([item]: Item[]) => {
    if (!item) return smokeySimple(string('bodyMissingItems'));
    const { itemDisplayName } = item;
    const options = {
      title: dict('labelItemNotAvailable', itemDisplayName),
      msg: dict('bodyItemNotAvailable', itemDisplayName),
      images: [itemImage(item)],
    };
    showNotification(options, ({ element }) => {
      // The message leads to the auction house and the picture to the details. Both exist just
      // after the notification has been drawn, so they are connected in its callback.
      const message = element.querySelector('.msg');
      message?.classList.add('link');
      if (message) onClick(message, () => searchInAuction(itemId));
      const image = element.querySelector('.pictures');
      if (image) onClick(image, () => showItemInfo(itemId));
    });
  });
  theItem.all([itemId], show);
}
