import { fyn } from '../fyn.ts';
import { amountFor, type Cost, pricesOf, type StoreItem } from '../models/store.ts';

/** One way to buy an offer: a quantity and its price. */
export interface SaleQuantity {
  quantity: number;
  /** In percent. */
  discount: number;
  cost: Cost;
  /** True if the item could not be auctioned later, because the player pays in crop coins and is no VIP. */
  losesAuction: boolean;
}

const ORDER = ['bb', 'vc', 'fc', 'pp'] as const;

/** Returns all ways to buy an offer that the stock and the player's crop coins allow. */
export function saleQuantities(offer: StoreItem): SaleQuantity[] {
  const { bundles, unlimitedQty, qtyAvailable = Number.MAX_VALUE, isPromo, doNotListInAuctionHouse } = offer;
  if (offer.soldOut) return [];
  const { isVIP, cropCoins = 0 } = fyn.user;
  const table = bundles?.[isVIP ? 'vip' : 'reg'] ?? { 1: { discount: 0 } };
  const prices = pricesOf(offer);
  return Object.entries(table)
    .map(([quantity, { discount }]) => ({ quantity: Number(quantity), discount }))
    .filter(({ quantity }) => unlimitedQty || quantity <= qtyAvailable)
    .flatMap(({ quantity, discount }) =>
      ORDER.flatMap((payType) => {
        const price = prices[payType];
        if (!price) return [];
        const amount = amountFor(payType, price, quantity, discount);
        if (payType === 'fc' && amount > cropCoins) return [];
        const saves = amountFor(payType, price, quantity) > amount;
        const losesAuction = payType === 'fc' && !isVIP && !isPromo && !doNotListInAuctionHouse;
        return [{ quantity, discount: saves ? discount : 0, cost: { payType, amount }, losesAuction }];
      }),
    );
}
