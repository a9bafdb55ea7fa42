/*
 * Opens the gift list for one plot and sells a gift from it. giveGift asks for the shop's offers,
 * then for a display name, and only then fills the list, with one entry for each currency an offer
 * can be paid in. Choosing an entry opens BuyGift on top of the list. There the quantity and the
 * chosen kind of fee are the only state: the gift's price and the delivery fee are computed from
 * them anew each time they are shown or ordered. The dialog's over signal closes the list
 * underneath.
 */
import { dict, string } from '../../../core/strings.ts';
import { make, setContent } from '../../../platform/dom.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { theUser } from '../../../vod/users.ts';
import { onClick } from '../../../widgets/taps.ts';
import type { GiftShopReply } from '../../api/endpoints/gifts.ts';
import type { PayType, StoreOffer } from '../../api/records.ts';
import { buyMembership } from '../../doors.ts';
import { fyn } from '../../fyn.ts';
import { getFriendlyDisplay } from '../../models/blocks.ts';
import type { Plot } from '../../models/plots.ts';
import { type Cost, costsOf, readyToShow, type StoreItem } from '../../models/store.ts';
import { picture } from '../../pictures.ts';
import { fyn_btnGroup } from '../../ui/controls/buttonGroup.ts';
import { fyn_incrementer } from '../../ui/controls/incrementer.ts';
import type { Choice } from '../../ui/controls/itemGrid.ts';
import { itemImage } from '../../ui/controls/itemImage.ts';
import { chooseItem } from '../../ui/dialogs/chooseItem.ts';
import { type DialogOptions, fyn_dialog } from '../../ui/dialogs/dialog.ts';
import { smokeySimple } from '../../ui/dialogs/toast.ts';
import { offerMarks } from '../../ui/money/offerMarks.ts';
import { price } from '../../ui/money/price.ts';
import { onError } from '../../ui/screen/failures.ts';
import { opening } from '../../ui/screen/opening.ts';
import { sendChange } from '../../ui/screen/sendChange.ts';
import { numberWithCommas } from '../../ui/words/formats.ts';
import '../plots/texts.ts';

const MAX_GIFTS = 50;

interface Present extends Choice {
  /**
   * Sent as the itemId of the order, so an offer with a specialId is ordered by that and not by
   * its itemId. Entries for the same offer in different currencies share this value.
   */
  id: string | number;
  cost: Cost;
  offer: StoreItem;
}

type Fee = NonNullable<GiftShopReply['giftingFee']>;

/** Lets the player put a gift into another player's basket. */
export function giveGift(plot: Plot, done: (given: boolean) => void = () => {}): void {
  const { gamesId, s_crd } = plot;
  const answered = opening();
  const open = answered((reply: GiftShopReply, name: string) => {
    const { store, giftsGiven = 0, giftsReceived = 0, giftingFee } = reply;
    const giver = html`<bdi>${name}</bdi>`;
    const hint = html`
      ${dict('labelNumGiftsGivenToUser', giver, giftsGiven)}<br>
      ${dict('labelNumGiftsReceivedFromUser', giver, giftsReceived)}`;
    const options = {
      id: 'giftShop',
      title: string('titleGiftShop'),
      hint,
      choices: store.toSorted((a, b) => b.itemId - a.itemId).flatMap(presents),
      empty: string('bodyEmptyList'),
    };
    chooseItem(options, (present, layer) => {
      // Without a giftingFee in the reply the list can still be looked at, but choosing a gift
      // does nothing, because BuyGift can't work out a delivery fee.
      if (!giftingFee) return;
      const dialog = BuyGift.on(make('div'), { plot, present, fee: giftingFee, name, done });
      // Closing BuyGift alone doesn't raise this signal, so a player who changes their mind
      // returns to the list and can choose another gift.
      dialog.over.addListener(() => layer.close());
    });
  });
  fyn.api.getGiftShopItems(
    gamesId,
    s_crd,
    (reply) => getFriendlyDisplay(gamesId, ({ display }) => open(reply, display)),
    answered(onError('Plot')),
  );
}

/** Gifts have no quantity discount. */
function presents({ bundles: _, ...sent }: StoreOffer): Present[] {
  const offer = readyToShow(sent, false);
  // An offer with two costs becomes two entries that differ only in cost. The payType of that cost
  // is what the price getter later tries first.
  return costsOf(offer).map((cost) => ({
    ...offerMarks(offer),
    offer,
    itemId: offer.itemId,
    id: offer.specialId ?? offer.itemId,
    itemDisplayName: offer.itemDisplayName,
    itemImgUrl: offer.itemImgUrl,
    isFriend: offer.isFriend,
    unavailable: offer.soldOut ? string('labelSoldOut') : undefined,
    cost,
  }));
}

type FeeKind = 'credits' | 'barnBucks';
const Fees = fyn_btnGroup<FeeKind>;

interface BuyGiftOptions extends DialogOptions {
  plot: Plot;
  present: Present;
  fee: Fee;
  name: string;
  /** Called when the gift has been given. */
  done: (given: boolean) => void;
}

/** Lets the player choose the quantity of a gift, and the currency of the delivery fee. */
class BuyGift extends fyn_dialog<BuyGiftOptions> {
  /** Raised when the shop has to close, because its offers may be outdated. */
  readonly over = new Signal();
  /** 0 while the field contains no number. */
  private quantity = 1;
  /**
   * Stays undefined until the player picks a fee, and onAction refuses to buy until then. It
   * survives a change of quantity, although the buttons are rebuilt.
   */
  private feeIn: FeeKind | undefined;
  private readonly total = make('p', 'total');
  private readonly fees = make('div');
  private readonly cost = make('p', 'cost');

  protected override create(): void {
    super.create();
    const { present, fee, name } = this.options;
    this.element.id = 'farmBuyGift';
    this.setTitle(string('labelBuyGiftFor', name));
    const counter = fyn_incrementer.on(make('div'), { value: 1, minimum: 1, maximum: MAX_GIFTS });
    const member = make('button', 'fwbEnroll', picture('badge_fwbx'));
    member.append(string(fee.discountedPricesFWB ? 'bodyFWBDiscountApplied' : 'bodyGetFWBDiscount'));
    // The button doubles as a label: with the discount applied it only says so and can't be
    // pressed.
    member.disabled = Boolean(fee.discountedPricesFWB);
    onClick(member, () => this.joinClub());
    this.$body.append(
      make('div', 'present', html`${itemImage(present)}<b>${present.itemDisplayName}</b>`),
      counter.element,
      this.cost,
      make('h3', '', string('labelSelectFeeType')),
      this.fees,
      member,
      this.total,
    );
    this.addButton({ id: 'giftBuy', text: string('buttonBuy') });
    counter.updated.addListener((quantity) => this.count(quantity));
    // Draws the fee buttons and prices for the starting quantity, which must match the value given
    // to the counter above.
    this.count(1);
  }

  protected override onAction(): void {
    const { plot, present, done } = this.options;
    if (!this.quantity) return smokeySimple(string('bodyIncorrectSellAmount'));
    if (!this.feeIn) {
      this.fees.scrollIntoView({ block: 'nearest' });
      return smokeySimple(string('bodySelectFeeType'));
    }
    // The order names two currencies but no amounts. They are worked out at this moment from the
    // quantity and the player's coins, and the fee's currency may differ from the gift's.
    const order = {
      itemId: present.id,
      source: 'store' as const,
      payType: this.fee(this.feeIn).payType,
      giftPayType: this.price.payType,
      quantity: this.quantity,
    };
    // Also runs when the response is lost. Then it's unknown whether the gift was given, so both
    // layers close without the success message and without calling done.
    const over = (): void => {
      this.close();
      this.over.publish();
    };
    sendChange(this, (...callbacks) => fyn.api.doGiveGift(plot.gamesId, plot.s_crd, order, ...callbacks), {
      context: 'Plot',
      onSuccess: () => {
        smokeySimple(string('bodyAwesomeGift'));
        over();
        done(true);
      },
      onLostResponse: over,
    });
  }

  private count(quantity = 0): void {
    this.quantity = quantity;
    // With no number in the field, the fee buttons keep their last labels and only the two price
    // lines are redrawn.
    if (!quantity) return this.showTotal();
    const kinds = ['credits', 'barnBucks'] as const;
    // The labels contain amounts that depend on the quantity, so a new group replaces the old one
    // on each change. Passing feeIn keeps the player's choice selected.
    const group = Fees.on(make('div'), {
      btnList: kinds.map((kind) => ({
        label: html`${this.regularFee(kind)} ${price(this.fee(kind))}`,
        btnData: kind,
      })),
      value: this.feeIn,
    });
    group.changed.addListener((kind) => {
      this.feeIn = kind;
      this.showTotal();
    });
    setContent(this.fees, group.element);
    this.showTotal();
  }

  private showTotal(): void {
    // At quantity 0 this is false and makes the fee below false too, so neither price is computed.
    const item = this.quantity > 0 && price(this.price);
    setContent(this.cost, html`${string('labelGiftCost')}: ${item}`);
    const fee = item && this.feeIn && html`+ ${price(this.fee(this.feeIn))}`;
    setContent(this.total, html`${string('labelTotal')}: ${item} ${fee}`);
  }

  /** The price of all gifts together. If the player has too few crop coins for them, it is in credits. */
  private get price(): Cost {
    const { offer, cost } = this.options.present;
    const costs = costsOf(offer, this.quantity);
    const paidIn = (wanted: PayType): Cost | undefined => costs.find(({ payType }) => payType === wanted);
    // The last fallback multiplies the entry's own cost, so there is a result even if costsOf
    // offers neither currency: an amount of 40 and a quantity of 3 give 120.
    return paidIn(cost.payType) ?? paidIn('vc') ?? { ...cost, amount: cost.amount * this.quantity };
  }

  /**
   * The delivery fee. In credits or crop coins it is proportional to the quantity; in barn bucks it doubles with each
   * gift.
   */
  private fee(kind: FeeKind): Cost {
    const { prices } = this.options.fee;
    const cost = this.price;
    // A base fee of 2 for 4 gifts is 2 * 2 ** 3 = 16, and for a single gift it is the base fee
    // itself.
    if (kind === 'barnBucks') return { payType: 'bb', amount: (prices.bb ?? 0) * 2 ** (this.quantity - 1) };
    const inCoins = (prices.fc ?? 0) * this.quantity;
    const gift = cost.payType === 'fc' ? cost.amount : 0;
    // The coins must cover the gift and its fee together. With a coin fee of 10, 3 gifts and a
    // gift price of 500 coins, the player needs 530; with 520 the gift is still paid in coins but
    // the fee switches to credits. A gift paid in another currency counts as 0 here.
    const coinsPay = prices.fc !== undefined && inCoins + gift <= (fyn.user.cropCoins ?? 0);
    const payType: PayType = coinsPay ? 'fc' : 'vc';
    return { payType, amount: coinsPay ? inCoins : (prices.vc ?? 0) * this.quantity };
  }

  /** Shows members the regular fee that others pay. */
  private regularFee(kind: FeeKind): Html | undefined {
    const { prices, discountedPricesFWB } = this.options.fee;
    const { origBB = 0, origVC = 0 } = prices;
    if (!discountedPricesFWB) return undefined;
    // Must grow with the quantity in the same way as fee does, or the two amounts side by side
    // couldn't be compared.
    const amount = kind === 'barnBucks' ? origBB * 2 ** (this.quantity - 1) : origVC * this.quantity;
    return html`<s>${numberWithCommas(amount, true)}</s>`;
  }

  /** Offers a membership, then reopens the shop with the fees for members. */
  private joinClub(): void {
    const { plot, done } = this.options;
    // The list shown now carries the fees for non-members, so it closes first. The new call gets
    // the same plot and done, so the caller still hears about a gift bought afterwards.
    this.over.publish();
    this.close();
    buyMembership(theUser.userId, () => giveGift(plot, done));
  }
}
