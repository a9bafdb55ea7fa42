/*
 * Runs one purchase dialog for two kinds of goods, which differ only in the Kind record that
 * buyMembership and rentPlots hand to open. There, matching stacks from the inventory and matching
 * offers from the store are collected one after the other, and their items are loaded to learn how
 * long each package lasts. The finished list goes to show, where a picked choice leads to ask and
 * from there to buy, which sends the change and refreshes the farm. Whether a choice has a cost
 * decides in both of these steps if it is a purchase or comes from the barn.
 */
import { DAY } from '../../core/dates.ts';
import { GC } from '../../core/gc.ts';
import { numeral } from '../../core/language.ts';
import { dict, string, type TextKey } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { theUser } from '../../vod/users.ts';
import type { GamesId, ItemId } from '../api/records.ts';
import { CONFIG } from '../config.ts';
import { fyn } from '../fyn.ts';
import { getFriendlyDisplay } from '../models/blocks.ts';
import { type Stack, theInventory } from '../models/inventory.ts';
import { type Item, theItem } from '../models/items.ts';
import { expireBarnUnlessIncluded } from '../models/resync.ts';
import { costsOf, type StoreItem, theStoreSummary } from '../models/store.ts';
import { picture } from '../pictures.ts';
import { type Choice, fyn_store } from '../ui/controls/itemGrid.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { type fyn_modal, showModal } from '../ui/dialogs/modal.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { price } from '../ui/money/price.ts';
import { apiError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import { fyn_vipSubscription } from './vipSubscription.ts';
import './texts.ts';

/**
 * Memberships of the farm club, and rented plots. Both can be bought or taken from the barn, for the player or for a
 * friend.
 */

interface Package extends Choice {
  /** The id that the server expects. */
  id: ItemId | string;
  /**
   * Never zero, because withDays drops packages without a duration. It fills {0} in the question
   * and in the message after a rental.
   */
  days: number;
}

/**
 * Beyond its message, successText marks a kind as a rental: ask then leaves out the membership
 * terms, and buy sends the context 'rent'.
 */
interface Kind {
  itemTypeName: string;
  title: TextKey;
  question: 'bodyFWBPurchaseConfirm' | 'bodyPlotRentalConfirm';
  about: Html;
  /** Message after the purchase, with the number of days. */
  successText?: 'bodyRent1Unlocked';
  /** Called after the purchase. */
  bought?: () => void;
}

const PERKS: [image: string, label: TextKey, description: TextKey][] = [
  ['FWB_group', 'labelFWBDescription1', 'bodyFWBDescription1'],
  ['FWB_LandUnlock', 'labelFWBDescription2', 'bodyFWBDescription2'],
  ['FWB_extrafriendplanting', 'labelFWBDescription3', 'bodyFWBDescription3'],
  ['auction_50', 'labelFWBDescription4', 'bodyFWBDescription4'],
];

/**
 * The default is read at each call, so it is the user at that moment.
 */
export function buyMembership(userId = theUser.userId, bought?: () => void): void {
  const perks = PERKS.map(
    ([image, label, description]) => html`
      <li class="fwbPerk">${picture(image)}<div><b>${string(label)}</b><br>${string(description)}</div></li>`,
  );
  open(userId, {
    itemTypeName: 'fwbPackage',
    title: 'titleFWBPurchase',
    question: 'bodyFWBPurchaseConfirm',
    about: html`<p>${string('bodyFWBSummary')}</p><ul class="fwbInfo">${perks}</ul>`,
    bought,
  });
}

export const rentPlots = (userId: GamesId, bought?: () => void): void =>
  open(userId, {
    itemTypeName: 'PlotRental',
    title: 'titlePlotRental',
    question: 'bodyPlotRentalConfirm',
    about: html``,
    successText: 'bodyRent1Unlocked',
    bought,
  });

function open(userId: GamesId, kind: Kind): void {
  // A number rather than a boolean, so that it compares directly with the isFriend field of stacks
  // and offers.
  const isFriend = userId === theUser.userId ? 0 : 1;
  // A missing isFriend counts as 0, which means a package for the player. When buying for a
  // friend, such an item gives 0 against 1 and is left out.
  const fits = (item: { itemTypeName: string; isFriend?: 0 | 1 }): boolean =>
    item.itemTypeName === kind.itemTypeName && Number(item.isFriend ?? 0) === isFriend;
  const answered = opening();
  theInventory.search(
    fits,
    (stacks) =>
      theStoreSummary.search(fits, (offers) =>
        theItem.all([...new Set([...stacks, ...offers].map(({ itemId }) => itemId))], (items) => {
          // What is in the barn comes before the store's offers, which are ordered by item id. The
          // sort works on a copy, so the store's own list keeps its order. Durations are added
          // last because they come from the loaded items.
          const packages = [
            ...stacks.map(fromBarn),
            ...offers.toSorted((a, b) => a.itemId - b.itemId).flatMap(fromStore),
          ].flatMap((one) => withDays(one, items));
          // Both branches below end in this one callback, so the dialog opens the same way whether
          // or not a name has to be loaded first.
          const showDialog = answered((name: string, receiver: string) =>
            show(userId, name, receiver, packages, kind),
          );
          // The first text completes the question, as in "30 days of membership for yourself?",
          // and the second is the hint under the title.
          if (!isFriend) return showDialog(string('bodyYourself'), string('labelPurchaseForYourself'));
          getFriendlyDisplay(userId, ({ display }) =>
            showDialog(display, string('labelPurchaseFor', display)),
          );
        }),
      ),
    // If the barn fails to load, nothing is sold: the player may already own a package.
    answered((error) => apiError(error, () => open(userId, kind))),
  );
}

/**
 * A package whose duration is not known yet; withDays turns it into a Package or drops it.
 */
type Source = Omit<Package, 'days'>;

/**
 * The spread has to come first: a stack has an id of its own, and the item id must replace it,
 * since buy passes this id to useItem. No cost is added here.
 */
const fromBarn = (stack: Stack): Source => ({
  ...stack,
  id: stack.itemId,
  note: string('labelFromZedo'),
});

/**
 * Gives one choice for each cost, so an offer with two costs appears twice in the grid, and one
 * without costs not at all. A specialId takes precedence as the id to send, while itemId stays the
 * key for finding the item.
 */
const fromStore = (offer: StoreItem): Source[] =>
  costsOf(offer).map((cost) => ({
    itemId: offer.itemId,
    itemDisplayName: offer.itemDisplayName,
    itemImgUrl: offer.itemImgUrl,
    cost,
    id: offer.specialId ?? offer.itemId,
  }));

/** Adds the duration of a package. Packages without a known duration are omitted. */
function withDays(one: Source, items: readonly Item[]): Package[] {
  // The empty object covers an item that was not loaded; its duration is then undefined and the
  // package is omitted.
  const { subscriptionDuration } = items.find(({ itemId }) => itemId === one.itemId) ?? {};
  if (!subscriptionDuration) return [];
  // The duration is in seconds and DAY in milliseconds: 2592000 × 1000 / 86400000 gives 30 days.
  const days = (subscriptionDuration * 1000) / DAY;
  return [{ ...one, days, mark: numeral(days, 'labelSDays') }];
}

/**
 * Fixes the type parameter, so that the listener in show gets a Package, with its days and id, and
 * not just a Choice.
 */
const Grid = fyn_store<Package>;

function show(userId: GamesId, name: string, receiver: string, choices: Package[], kind: Kind): void {
  const markup = html`
    <div class="modalContainer wide roomy fwbPurchase">
      <h2 class="title">${string(kind.title)}</h2>
      <p class="hint">${receiver}</p>
    </div>`;
  showModal(markup, { id: 'fwbPurchase' }, (layer) => {
    const area = make('div', 'yscroller');
    const grid = make('div', 'fwbItems');
    area.append(grid, make('div', '', kind.about));
    layer.modal.querySelector('.fwbPurchase')?.append(area);
    Grid.on(grid, { choices, empty: string('bodyEmptyList') }).open.addListener((choice) =>
      ask(layer, userId, name, choice, kind),
    );
    // The subscription is offered only to players who buy for themselves, where PayPal is
    // configured, and outside the native app.
    if (userId !== theUser.userId || !CONFIG.paypal || GC.native.ready) return;
    const vip = make('div');
    area.append(vip);
    fyn_vipSubscription.on(vip).redirected.addListener(() => layer.close());
  });
}

/** Asks for confirmation. A package from the barn is already paid for, and is used immediately. */
function ask(layer: fyn_modal, userId: GamesId, name: string, choice: Package, kind: Kind): void {
  // The layer is passed along so that buy can close the package dialog, which stays open behind
  // the confirmation.
  const proceed = (): void => buy(layer, userId, choice, kind);
  const { cost, days, itemImgUrl } = choice;
  if (!cost) return proceed();
  const title = string(kind.question, days, name);
  const terms = kind.successText ? '' : string('bodyFWBTerms');
  confirm({ title, body: html`${dict('bodyCost', price(cost))}<br>${terms}`, image: itemImgUrl }, proceed);
}

function buy(
  layer: fyn_modal,
  userId: GamesId,
  { id, cost, days }: Package,
  { successText, bought }: Kind,
): void {
  const order = cost ? { source: 'store' as const, payType: cost.payType } : { source: 'inventory' as const };
  sendChange(layer, (...callbacks) => fyn.api.useItem(userId, id, order, ...callbacks), {
    context: successText ? 'rent' : 'fwbPurchase',
    onSuccess: (reply) => {
      layer.close();
      // Only a package from the barn changes what is in the barn, so a store purchase leaves the
      // loaded inventory alone.
      if (!cost) expireBarnUnlessIncluded(reply);
      const own = userId === theUser.userId;
      // The rental text speaks of "your plots", so a rental for a friend gets the general message
      // instead.
      smokeySimple(successText && own ? string(successText, days) : string('bodySuccess'));
      fyn.currentFarm?.refresh();
      bought?.();
    },
  });
}
