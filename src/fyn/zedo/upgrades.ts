/*
 * Sells barn upgrades through two pickers, one for more space and one for styles. Offers come from
 * the server and are turned into choices, one for every currency in which an offer has a price. A
 * chosen offer is confirmed, sent with buyOnce, and finally shown flying into the barn. Space is
 * sold strictly in sequence, so its price is looked up again while buying; a style the player
 * already owns can be put on without a question.
 */
import { numeral } from '../../core/language.ts';
import { string, type TextKey } from '../../core/strings.ts';
import { type Html, html } from '../../platform/markup.ts';
import { onClick } from '../../widgets/taps.ts';
import type { ActionReply, GameError, PayType, StoreOffer } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { expireBarnUnlessIncluded } from '../models/resync.ts';
import type { Cost } from '../models/store.ts';
import { getImageUrl, picture } from '../pictures.ts';
import type { Choice } from '../ui/controls/itemGrid.ts';
import { chooseItem } from '../ui/dialogs/chooseItem.ts';
import { type fyn_modal, showModal } from '../ui/dialogs/modal.ts';
import { flyToBarn } from '../ui/dialogs/receivedItem.ts';
import { askToBuy, type FetchPrice, type TrackPurchase } from '../ui/money/buyAtConfirmedPrice.ts';
import { buyOnce } from '../ui/money/buyOnce.ts';
import { confirmPrice, priceBelow } from '../ui/money/confirmPrice.ts';
import { apiError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';

/**
 * A choice in a picker. Locked sizes and styles that are already owned have neither a payType nor
 * a cost, and the code below tells them apart from buyable ones by that.
 */
interface Upgrade extends Choice {
  payType?: PayType;
  size: number;
}

/** The price of the next upgrade, and its size, by which the server identifies it. */
interface Space extends Cost {
  size: number;
}

/**
 * The part of the server's reply that is used here. The order of the offers matters, because the
 * first is the next one to buy.
 */
interface Upgrades {
  upgrades: StoreOffer[];
}

/** Offers upgrades of the barn: more space, and another style. */
export function showUpgrades(): void {
  const option = (id: string, icon: string, label: TextKey): Html => html`
    <button class="imageBtn" id="${id}">${picture(icon)}${string(label)}</button>`;
  const markup = html`
    <div class="modalContainer barnUpgrades">
      <h2 class="title">${string('labelMyZedo')}</h2>
      ${option('addSpace', 'zedo_50', 'titleMoreRoom')}${option('changeStyle', 'styleZedo', 'titleNewLook')}
    </div>`;
  showModal(markup, { id: 'zedoUpgrades' }, (layer) => {
    // The names of these functions double as the ids of the buttons in the markup, so renaming one
    // breaks its button.
    const actions = { addSpace, changeStyle };
    for (const [id, action] of Object.entries(actions)) {
      const button = layer.element.querySelector(`#${id}`);
      const open = (): void => {
        // The menu closes first, so that the picker does not open on top of it.
        layer.close();
        action();
      };
      if (button) onClick(button, open);
    }
  });
}

function addSpace(): void {
  const answered = opening();
  const show = answered(({ upgrades }: Upgrades) => {
    const options = {
      id: 'inventoryUpgrade',
      title: string('titleMoreRoom'),
      choices: spaces(upgrades),
      empty: string('bodyBarnIsLargest'),
      onHold: null,
    };
    chooseItem(options, (upgrade, layer, grid) => {
      // Locked sizes have no payType, so choosing one does nothing. The callback lets the purchase
      // replace the choices in the open grid.
      if (upgrade.payType) askForSpace(upgrade, layer, (now) => grid.show(now));
    });
  });
  fyn.api.getInventoryUpgrades('zedo', show, answered(retry(addSpace)));
}

/** The sizes can only be bought in order, so all but the first are locked. */
const spaces = (upgrades: StoreOffer[]): Upgrade[] =>
  upgrades.flatMap((offer, i) => (i ? [locked(offer)] : priced(offer)));

function askForSpace(upgrade: Upgrade, layer: fyn_modal, show: (now: Upgrade[]) => void): void {
  // Adds the size to the cost, since both are needed to buy. Gives undefined for a locked size.
  const costOf = ({ cost, size }: Upgrade): Space | undefined => cost && { ...cost, size };
  const cost = costOf(upgrade);
  if (!cost) return;
  const look: FetchPrice<Space> = (success, fail) =>
    fyn.api.getInventoryUpgrades(
      'zedo',
      ({ upgrades }) => {
        // Another upgrade may have become the next one in the meantime, so the choices are built
        // anew.
        const now = spaces(upgrades);
        // The prices may arrive after the picker has closed, and then there is no grid to update.
        layer.whileAlive(show)(now);
        // Looks for the current price in the currency the player chose. If the next size is no
        // longer sold in that currency, or nothing is left, the result is undefined.
        success(
          now.map(costOf).find((one) => one?.payType === cost.payType),
          upgrades.length,
        );
      },
      fail,
    );
  // Uses the payType and size of the price it is given, not those of the choice, because the two
  // can differ after a new look at the prices.
  const buy = (tracked: TrackPurchase, { payType, size }: Space): void =>
    buyOnce(
      layer,
      'Zedo',
      'msgZedoUpgraded',
      tracked((...callbacks) => fyn.api.doInventoryUpgrade('zedo', { payType, size }, ...callbacks)),
      built(upgrade),
    );
  const { itemImgUrl: image } = upgrade;
  const question = priceBelow('bodyConfirmUpgradeInventory');
  askToBuy(cost, { name: 'barn', context: 'Zedo', image, question, fetchPrice: look, buy });
}

function changeStyle(): void {
  const answered = opening();
  const show = answered((styles: StoreOffer[]) => {
    // A style without any price counts as owned. Owned styles come first in the list, with a mark.
    const owned = styles.filter((style) => !costs(style).length);
    const options = {
      id: 'zedoChangeStyleModal',
      title: string('titleNewLook'),
      choices: [
        ...owned.map((style) => ({ ...shown(style), mark: string('labelPurchased') })),
        ...styles.flatMap(priced),
      ],
      empty: string('bodyEmptyList'),
      onHold: null,
    };
    chooseItem(options, (style, layer) => {
      const { payType, itemId, cost } = style;
      const change = (): void =>
        buyOnce(
          layer,
          'Zedo',
          'bodyZedoStyleChanged',
          (...callbacks) => fyn.api.doZedoStyleChange({ payType, itemId }, ...callbacks),
          built(style),
        );
      // Owned styles have no cost, so they are applied at once, and the request then carries an
      // undefined payType.
      if (cost) confirmPrice(cost, change, { question: priceBelow('bodyConfirmChangeZedoStyle') });
      else change();
    });
  });
  fyn.api.getZedoStyleList(show, answered(retry(changeStyle)));
}

/** Updates the barn after a purchase, with an animation of the upgrade. */
const built =
  (upgrade: Upgrade) =>
  (reply: ActionReply): void => {
    expireBarnUnlessIncluded(reply);
    flyToBarn(upgrade);
  };

/**
 * Offers to repeat the whole step, so the list is requested again rather than reused.
 */
const retry =
  (again: () => void) =>
  (error: GameError): void =>
    apiError(error, again);

/** Returns the prices in credits and barn bucks. An offer can have one or both. */
const costs = ({ vcPrice, buyPrice }: StoreOffer): Cost[] => [
  ...(vcPrice ? [{ payType: 'vc' as const, amount: vcPrice }] : []),
  ...(buyPrice ? [{ payType: 'bbs' as const, amount: buyPrice }] : []),
];

/**
 * Converts an offer without its price. Offers with a size are named by their number of slots; a
 * style has size 0 and keeps its display name.
 */
function shown(offer: StoreOffer): Upgrade {
  const { itemId, inventorySize: size = 0, itemDisplayName } = offer;
  const name = size ? numeral(size, 'labelSlots') : itemDisplayName;
  return { itemId, itemDisplayName: name, itemImgUrl: getImageUrl(offer), size };
}

/**
 * An offer with a vcPrice of 5 and a buyPrice of 2000 becomes two choices, one per currency. An
 * offer without a price becomes none, which keeps owned styles from being listed twice.
 */
const priced = (offer: StoreOffer): Upgrade[] =>
  costs(offer).map((cost) => ({ ...shown(offer), cost, payType: cost.payType }));

/**
 * Leaves out cost and payType on purpose: their absence is what prevents a purchase.
 */
const locked = (offer: StoreOffer): Upgrade => ({ ...shown(offer), unavailable: string('labelLocked') });
