/*
 * Turns loaded VIP offers into markup for the VIP panel, the list of benefits and the pack in the
 * wallet. Nothing is loaded or changed here, and no listeners are attached: buttons carry their
 * ids in data attributes and are told apart by class. The panel builds its rows from small
 * helpers, which get the whole offers object where they need the current subscription or the names
 * of other players.
 */
import { serverText, string } from '../../core/strings.ts';
import { type Html, html } from '../../platform/markup.ts';
import { theUser } from '../../vod/users.ts';
import type { SubscriptionRecord } from '../api/endpoints/store.ts';
import type { GamesId } from '../api/records.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { coin } from '../ui/money/price.ts';
import { realPrice } from '../ui/money/realPrice.ts';
import { localTime } from '../ui/words/durations.ts';
import { numberWithCommas } from '../ui/words/formats.ts';
import { canSubscribe, mayCancel, type Price, statusOf } from './subscriptions.ts';
import type { Months, Perk, VipOffers } from './vipOffers.ts';

/**
 * Renders the VIP offers. `subscribes` is true if subscriptions can be ordered here. `isVip` is true if the receiver
 * already has VIP time, however it was paid for.
 */
export function vipPanel(offers: VipOffers, subscribes: boolean, isVip = false): Html {
  const { current, prices, months, perks, gifts } = offers;
  // Holds the start date only while the subscription is active, so a pending or cancelled one
  // shows no "VIP since" line.
  const since = current?.status === 'ACTIVE' && current.createdAt;
  const open = subscribes && canSubscribe(current);
  // Where nothing can be ordered, only the price that the player already has remains. With prices
  // 5 and 200 and a current price of 200, that is the single row for 200; without a subscription,
  // no price is listed.
  const shown = prices.filter(({ price }) => subscribes || price === current?.price);
  return html`
    <h3 class="title"><i class="fi-crown"></i> ${string(since || isVip ? 'titleFYNVIP' : 'labelVip')}</h3>
    ${since && html`<p>${string('subscribedSince', localTime(since))}</p>`}
    <div class="benefits">${perks.map(perk)}</div>
    <ul class="priceList">${shown.map((one) => priceRow(one, offers, open))}${months.map(monthsRow)}</ul>
    ${gifts.length > 0 && html`<h3 class="title">${string('labelYouPayFor')}</h3><ul class="giftsList">${gifts.map((gift) => giftRow(gift, offers))}</ul>`}`;
}

/** Renders a detailed list of the VIP benefits. */
export const benefits = (perks: readonly Perk[]): Html => html`
  <div class="modalContainer">
    <h2 class="title">${string('titleVipBenefits')}</h2>
    <ul class="fwbInfo">${perks.map(
      ({ itemId, itemImgUrl, text }) => html`
        <li class="fwbPerk">
          ${itemId ? html`<button class="imageWrap" data-itemid="${itemId}" aria-label="${text}">${itemImage({ itemImgUrl })}</button>` : itemImage({ itemImgUrl })}
          <b>${text}</b>
        </li>`,
    )}</ul>
  </div>`;

/** Shows the VIP subscription as one of the credit packs in the wallet. */
export function vipPack({ current, prices: [first], reward }: VipOffers): Html | undefined {
  // Even a cancelled subscription counts as current, so the pack appears only for players who have
  // no subscription on record.
  if (current || !first || !reward) return undefined;
  const { id, price, billPeriod } = first;
  return html`
    <b class="creditCount">${coin('icon_credits', '')}${numberWithCommas(reward.credits)}</b>
    <span class="packageOffer">${reward.items.map(perk)}${serverText(`labelPer_${billPeriod}`)}</span>
    <button class="button btnSetup" data-id="${id}">${realPrice(price)}</button>
    <small class="renewsOn">${string('vipNonItemPerks')}</small>`;
}

const perk = ({ itemId, itemImgUrl, text }: Perk): Html =>
  html`<button class="imageWrap" data-itemid="${itemId}">${itemImage({ itemImgUrl })}<span>${text}</span></button>`;

function priceRow({ id, price, billPeriod, withdrawn }: Price, offers: VipOffers, open: boolean): Html {
  const { current } = offers;
  // Matched by price because the ids differ in kind: an offered row has the id of the price, the
  // subscription its own. pricesWith adds a withdrawn price to the list, so that the player's
  // subscription still finds a row.
  const mine = current?.price === price ? current : undefined;
  // Set only if the current player receives the subscription and somebody else pays; the row then
  // names that player.
  const payer = mine?.userId === theUser.userId && mine.payerId !== theUser.userId && mine.payerId;
  return html`
    <li class="row" id="${id}">
      <b class="price">${realPrice(price)}</b><span class="packageDetail">${serverText(`labelPer_${billPeriod}`)}</span>
      ${open && !withdrawn && html`<button class="button btnSetup" data-id="${id}">${string('buttonSubscribe')}</button>`}
      ${mine && endButton(mine)}
      ${mine && html`<small class="renewsOn">${statusOf(mine)}</small>`}
      ${payer && html`<small class="renewsOn">${string('labelPaidBy', nameOf(payer, offers))}</small>`}
    </li>`;
}

/** Renders a single period of VIP time. If it is in the barn, the player uses it instead of paying. */
const monthsRow = ({ item, length, price, slot }: Months): Html => html`
  <li class="row">
    ${slot ? html`<span class="imageWrap">${itemImage(item)}</span>` : html`<b class="price">${realPrice(price)}</b>`}<span class="packageDetail">${length}</span>
    ${slot && html`<button class="button btnUseFromZedo" data-slot="${slot}" data-itemid="${item.itemId}">${string('buttonUse')}</button>`}
    ${!slot && html`<button class="button quiet btnBuy" data-itemid="${item.itemId}">${string('buttonBuy')}</button>`}
  </li>`;

/**
 * The player is the payer here, so the row names the receiver.
 */
const giftRow = (gift: SubscriptionRecord, offers: VipOffers): Html => html`
  <li class="row">
    <b class="price">${realPrice(gift.price)}</b><span class="packageDetail">${nameOf(gift.userId, offers)}</span>
    ${endButton(gift)}<small class="renewsOn">${statusOf(gift)}</small>
  </li>`;

/**
 * Gives an empty text if there is no id, or if the name was not loaded.
 */
const nameOf = (userId: GamesId | undefined, { names }: VipOffers): string =>
  names[userId ?? '']?.display ?? '';

/**
 * False unless the current player may cancel, which leaves the button out. Its data-id is the id
 * of the subscription, whereas the subscribe button carries the id of a price.
 */
const endButton = (subscription: SubscriptionRecord): Html | false =>
  mayCancel(subscription) &&
  html`<button class="button quiet btnCancel" data-id="${subscription.id}">${string('buttonEndSubscription')}</button>`;
