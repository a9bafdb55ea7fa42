/*
 * Lets the player put the farm hand to work, change who works, and upgrade the sanctuary. Both
 * pickers load offers, turn them into one choice for each price, and pass the chosen one to `buy`
 * with a function that sends the matching request. `buy` asks for confirmation where the price
 * calls for it and then goes through `buyOnce`. All three actions end in `changed`, which
 * refreshes the farm before it reports. The code here calls `done` only with 'succeeded', so a
 * caller must not count on hearing about a failure or a cancelled dialog.
 */
import { numeral } from '../../../../core/language.ts';
import { string, type TextKey } from '../../../../core/strings.ts';
import { theUser } from '../../../../vod/users.ts';
import type { SanctuaryUpgrades } from '../../../api/endpoints/gifts.ts';
import type { PayType, StoreOffer } from '../../../api/records.ts';
import { fyn } from '../../../fyn.ts';
import type { Plot } from '../../../models/plots.ts';
import { costsOf } from '../../../models/store.ts';
import { getImageUrl } from '../../../pictures.ts';
import type { Choice } from '../../../ui/controls/itemGrid.ts';
import { chooseItem } from '../../../ui/dialogs/chooseItem.ts';
import type { fyn_modal } from '../../../ui/dialogs/modal.ts';
import { smokeySimple } from '../../../ui/dialogs/toast.ts';
import { buyOnce } from '../../../ui/money/buyOnce.ts';
import { confirmPrice } from '../../../ui/money/confirmPrice.ts';
import { onError } from '../../../ui/screen/failures.ts';
import { opening } from '../../../ui/screen/opening.ts';
import { type SendRequest, sendChange } from '../../../ui/screen/sendChange.ts';
import type { ActionButton } from '../actions/actions.ts';
import type { OnResult } from '../actions/operations.ts';

/** Farm hands and sanctuary upgrades. */

interface Building extends Choice {
  /**
   * The offer's `specialId` if it has one, otherwise its `itemId`. The sanctuary request sends
   * this value, while the farm hand request sends `itemId`.
   */
  id: string | number;
  /**
   * Copied from the cost of the choice. It stays undefined for a choice without a price, and the
   * request is then sent without a way to pay.
   */
  payType?: PayType;
  /** Name of the server's list that contains the item. */
  source?: string;
}

/** Sends the farm hand to work. */
export function activateFarmHand(_plot: Plot, done: OnResult, _button: ActionButton, layer: fyn_modal): void {
  sendChange(layer, fyn.api.activateFarmHand, {
    context: 'farmhand',
    onSuccess: () => {
      smokeySimple(string('msgHandActivated'));
      changed(done);
    },
  });
}

/** Refreshes the farm, because the change affects its plots. */
function changed(done: OnResult): void {
  // Without a current farm there is nothing to refresh, but the result is still reported.
  fyn.currentFarm?.refresh();
  done('succeeded');
}

/** Lets the player choose who works on the farm. */
export function pickFarmHand(_plot: Plot, done: OnResult): void {
  const answered = opening();
  const open = answered((lists: Record<string, StoreOffer[]>) => {
    // The key of each list becomes the `source` of its choices, because the purchase must name the
    // list that the style came from.
    const choices = Object.entries(lists).flatMap(([source, styles]) =>
      styles.flatMap((style) => choicesOf(style, source)),
    );
    const options = {
      id: 'itemList',
      title: string('labelChangeFarmhand'),
      choices,
      empty: string('bodyEmptyList'),
      onHold: null,
    };
    chooseItem(options, (style, layer) =>
      buy(layer, style, 'msgHandChanged', done, (...callbacks) =>
        fyn.api.doFarmHandStyleChange(
          style.itemId,
          { source: style.source, payType: style.payType, itemId: style.itemId },
          ...callbacks,
        ),
      ),
    );
  });
  fyn.api.getFarmHandStyles(open, answered(onError('farmhand')));
}

/** Lets the player buy a larger sanctuary. */
export function pickSanctuary(_plot: Plot, done: OnResult): void {
  const answered = opening();
  const open = answered(({ store = [], required = [], locked = [] }: SanctuaryUpgrades) => {
    // These choices get neither a cost nor a source. They only show the player what exists and,
    // through `unavailable`, why it cannot be had.
    const closed = (offers: StoreOffer[], key: TextKey): Building[] =>
      offers.map((offer) => ({ ...shown(offer), unavailable: string(key), missing: true }));
    // The `required` offers stand in for an empty store and are ignored otherwise, while the
    // locked ones always follow at the end. With no store offers, two required and one locked, the
    // list has three choices, all unavailable.
    const choices = [
      ...(store.length
        ? store.flatMap((offer) => choicesOf(offer, 'store'))
        : closed(required, 'labelNotAvailable')),
      ...closed(locked, 'labelLocked'),
    ];
    const options = {
      id: 'inputOptions',
      title: string('titleUpgradeTreeHouse'),
      choices,
      empty: string('bodyEmptyList'),
      onHold: null,
    };
    // The id may be a number, so it is turned into a string for the request. The source is fixed,
    // as only offers from `store` become choices that can be bought.
    chooseItem(options, (upgrade, layer) =>
      buy(layer, upgrade, 'msgTreeUpgraded', done, (...callbacks) =>
        fyn.api.doSanctuaryUpgrade(
          theUser.userId,
          { source: 'store', itemId: String(upgrade.id), payType: upgrade.payType },
          ...callbacks,
        ),
      ),
    );
  });
  fyn.api.getSanctuaryUpgradeItems(theUser.userId, open, answered(onError('sanctuary')));
}

/**
 * Holds what all choices of an offer have in common. An `inventorySize` of 0 or none gives no note
 * about slots.
 */
const shown = (offer: StoreOffer): Building => ({
  itemId: offer.itemId,
  id: offer.specialId ?? offer.itemId,
  itemDisplayName: offer.itemDisplayName,
  itemImgUrl: getImageUrl(offer),
  note: offer.inventorySize ? numeral(offer.inventorySize, 'labelSlots') : undefined,
});

/** Returns one choice for each way to pay. The player already owns an item without a price. */
function choicesOf(offer: StoreOffer, source: string): Building[] {
  // An offer with two prices gives two choices with the same ids, which differ only in `cost` and
  // `payType`. An offer without prices must still give one choice, or the player's own item would
  // vanish from the list.
  const costs = costsOf(offer);
  if (!costs.length) return [{ ...shown(offer), source, mark: string('labelOwned') }];
  return costs.map((cost) => ({ ...shown(offer), source, cost, payType: cost.payType }));
}

/** Buys an item. Barn bucks are earned by farming, so only other prices need a confirmation. */
function buy(
  layer: fyn_modal,
  { cost, itemImgUrl }: Building,
  message: TextKey,
  done: OnResult,
  send: SendRequest,
): void {
  const go = (): void => buyOnce(layer, 'farmhand', message, send, () => changed(done));
  // A choice without a cost, such as a farm hand that the player owns, is also sent at once, since
  // there is no price to confirm.
  if (!cost || cost.payType === 'bb') return go();
  confirmPrice(cost, go, { image: itemImgUrl });
}
