import { dict, string, type TextKey } from '../../core/strings.ts';
import { type Html, html } from '../../platform/markup.ts';
import { sanitizeHtml } from '../../platform/sanitize.ts';
import type { PricePoint } from '../api/endpoints/store.ts';
import { picture } from '../pictures.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { realPrice } from '../ui/money/realPrice.ts';
import { numberWithCommas } from '../ui/words/formats.ts';
import { type Block, covers, type Row, type WalletOffers } from './listing.ts';
import { CREDITS, type Gift } from './offers.ts';
import { nextVideoTime } from './videos.ts';

/** Returns the content of one wallet tab. Elements with a non-empty `data-ends` contain a countdown to that time. */
export const listingMarkup = (listing: WalletOffers, blocks: readonly Block[]): Html => html`
    ${blocks.map((block) => blockMarkup(block, listing))}
    ${!listing.packs.length && html`<p class="emptyList">${string('msgPrices404')}</p>`}
    ${listing.terms && html`<p class="terms toc">${sanitizeHtml(listing.terms)}</p>`}
    <p class="terms">${dict('msgWalletTerms')}</p>`;

const SPECIALS: Record<Block['name'], TextKey> = {
  PPdailySpecial: 'titleDailySpecial',
  PP: 'titleCreditPurchaseSpecial',
  PPAP: 'titleAutoLoadSpecial',
};

function blockMarkup({ name, exclusive, endsAt, rows }: Block, listing: WalletOffers): Html {
  const usual = name === 'PP' ? 'titleCreditPurchase' : 'labelAutoLoad';
  const title = exclusive || name === 'PPdailySpecial' ? SPECIALS[name] : usual;
  const refills = name === 'PPAP' && !exclusive;
  return html`
    <section class="${name} ${exclusive ? 'exclusive' : 'default'}" data-ends="${endsAt}">
      <h3>${dict(title)}</h3>
      ${refills && agreementMarkup(listing)}
      <ul class="priceList">
        ${name === 'PP' && !exclusive && videoMarkup(listing)}
        ${rows.map((row) => rowMarkup(row, listing))}
      </ul>
      ${refills && html`<p class="hint">${string('msgAutoLoadPromo')}</p>`}
    </section>`;
}

function videoMarkup({ videos }: WalletOffers): Html | false {
  const rest = nextVideoTime();
  return (
    videos !== undefined &&
    html`
      <li class="row">
        <span class="packageDetail">${string('bodyFreeCCWatchVideos', videos)}</span>
        <button class="button" id="watchAds" data-action="watchVideo" data-ends="${rest}" ${(rest || !videos) && 'disabled'}>
          ${rest ? html`<span class="endsIn"></span>` : string('buttonWatch')}</button>
      </li>`
  );
}

function rowMarkup(row: Row, listing: WalletOffers): Html {
  const { point, kind, refill, offer, closed, opensAt } = row;
  const credits = point.points + (offer?.bonusCredits ?? 0);
  const gifts = offer?.gifts.flatMap((gift) => giftMarkup(gift, listing)) ?? [];
  const none = !offer?.bonusCredits && listing.promotions && string('labelPromo404');
  return html`
    <li class="row">
      ${creditsMarkup(credits)}
      <span class="packageOffer">${gifts.length ? gifts : none}</span>
      <button class="button ${refill ? 'btnRefillNow' : 'btnBuy'} ${(refill || closed) && 'quiet'} ${closed && 'closed'}" data-key="${point.purchaseKey}" data-kind="${kind}" data-ends="${opensAt}"
        ${!opensAt && html`aria-label="${priceOf(point)}: ${string('labelCredits')} ${numberWithCommas(credits)}"`} ${opensAt && 'disabled'}>${opensAt ? html`<span class="endsIn"></span>` : priceOf(point)}</button>
    </li>`;
}

/** Credits. From these amounts on, the picture shows a bag or a chest instead of a handful. */
const BAG = 100;
const CHEST = 500;

/** Shows an amount of credits with a picture that matches its size. */
export function creditsMarkup(credits: number): Html {
  const heap = credits < BAG ? 'credits_handful' : credits < CHEST ? 'credits_bag' : 'credits_chest';
  return html`<b class="creditCount">${picture(heap, '', string('labelCredits'))}${numberWithCommas(credits)}</b>`;
}

/** The price as the payment provider or the phone company formats it. */
export const priceOf = ({ exactPrice, finalPrice, currency = '' }: PricePoint): string =>
  realPrice(exactPrice ?? finalPrice ?? '', currency);

/** Omits gifts that are missing from the item catalogue. */
function giftMarkup({ itemId, count, afterRefill }: Gift, { items, agreement }: WalletOffers): Html[] {
  const item = items.find((one) => one.itemId === itemId);
  if (!item) return [];
  const waits = afterRefill && !agreement?.cur_payments;
  const image = itemId === CREDITS ? picture('icon_credits') : itemImage(item);
  return [
    html`<button class="imageWrap ${waits && 'waits'}" data-itemid="${itemId}" aria-label="${item.itemDisplayName} ×${count}">
      ${image}×${count}</button>`,
  ];
}

/**
 * Controls of the refill agreement. Once the player has approved it at the payment provider, a refill only needs a confirmation.
 */
function agreementMarkup({ agreement, refills }: WalletOffers): Html {
  const open = refills.some((point) => covers(agreement, point));
  const pending = agreement?.status === 'PENDING';
  const button = (action: string, label: TextKey, quiet = false): Html =>
    html`<button class="button ${quiet && 'quiet'}" data-action="${action}">${string(label)}</button>`;
  return html`
    <div class="preApproval ${pending && 'pending'}">
      <span>${string(open ? 'msgAutoLoadAfterSetup' : 'msgAutoLoadBeforeSetup')}</span>
      ${!agreement && button('setUp', 'buttonSetup')}
      ${pending && button('continue', 'buttonContinue')}
      ${agreement && button('cancel', 'buttonCancel', true)}
    </div>`;
}
