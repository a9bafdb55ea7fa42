import type { ItemRecord, StoreCategory, StoreOffer } from '../../src/fyn/api/records.ts';
import { isMember, isVip } from '../farms/farm.ts';
import { ITEMS, itemNamed } from '../items/catalogue.ts';
import { isForPortal } from '../items/lands.ts';
import { type Bill, type Currency, chargeFor } from '../money/purse.ts';
import { gameConfig } from '../outside/configs.ts';
import type { Player } from '../people/player.ts';
import { HttpError } from '../server/router.ts';
import { HOUR, seconds } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';

/** The store's offers, their prices, and the available quantities. */

/** Discounts in percent, by the quantity that is bought at once. */
const BUNDLES = {
  reg: { 1: { discount: 0 }, 5: { discount: 5 }, 10: { discount: 10 } },
  vip: { 1: { discount: 5 }, 5: { discount: 10 }, 10: { discount: 20 } },
};

const SHELVES: Record<string, StoreCategory> = {
  crop: 1,
  tree: 2,
  livestock: 3,
  babyLivestock: 3,
  machine: 4,
  feed: 4,
  tool: 4,
  fertilizer: 4,
  wand: 4,
  clock: 4,
  munchies: 4,
  token: 4,
  emotes: 4,
  planting: 4,
  collector: 4,
  cupid: 4,
  antidote: 4,
  contest: 4,
  derbyTicket: 4,
  petTest: 4,
  petMask: 4,
  petHat: 4,
  fwbPackage: 8,
  PlotRental: 8,
};

/** The items that can be on sale, with the fraction of the price that remains. */
const SALES: [key: string, part: number][] = [
  ['Pumpkin', 0.5],
  ['Cow', 0.7],
  ['BugSpray', 0.6],
  ['Mango', 0.6],
  ['SuperFeed', 0.5],
  ['Pineapple', 0.5],
  ['Sheep', 0.7],
  ['Fertilizer', 0.5],
];
/** The number of simultaneous sales. One of them is marked as special. */
const SALE_COUNT = 5;

/** Items that can be bought only `limit` times in `window` seconds. */
const CAPS: Record<string, NonNullable<StoreOffer['rateLimit']>> = {
  UberFeed: { limit: 20, window: 86_400 },
  MagicWand: { limit: 10, window: 86_400 },
};
const bought = stateOf((_: Player) => [] as { itemId: number; count: number; time: number }[]);

/** Items that only members of the farm club can buy. */
const PREMIUM = ['Coconut'];

type Shelf = Partial<Record<StoreCategory, StoreOffer[]>>;

const always: Shelf = {};
for (const item of ITEMS) {
  const category = SHELVES[item.itemTypeName];
  // Items without a price can only be grown or won.
  if (category && (item.buyPrice || item.vcPrice))
    always[category] = [...(always[category] ?? []), offerOf(item)];
}

/** Items that were designed for a player. They can be bought only with credits. */
const CUSTOMS: [key: string, vcPrice: number][] = [
  ['PurpleCarrot', 5],
  ['GoldenCorn', 12],
  ['GiantPumpkin', 18],
  ['SilverApple', 25],
];
always[13] = CUSTOMS.map(([key, vcPrice]) => ({
  ...offerOf(itemNamed(key)),
  prices: undefined,
  payType: 'vc',
  vcPrice,
}));

interface Sales {
  offers: StoreOffer[];
  until: number;
}

const sales = stateOf((world: World): Sales => {
  const running: Sales = { offers: [], until: world.now() };
  const change = (): void => {
    const hour = Math.floor(running.until / HOUR);
    running.until = (hour + 1) * HOUR;
    running.offers = Array.from({ length: SALE_COUNT }, (_, i) =>
      sale((hour * SALE_COUNT + i) % SALES.length, running.until, i === 0),
    );
    world.scheduleAt(running.until, change);
  };
  change();
  return running;
});

export const nextSales = (world: World): number => sales(world).until;
function shelf(world: World, category: StoreCategory): StoreOffer[] | undefined {
  if (category === 5) return sales(world).offers;
  const { me } = gameConfig(world);
  return always[category]?.filter(({ landRequiredIds }) => me || !isForPortal(landRequiredIds));
}

/** Finds an offer by its own ID or by the ID of its item, with or without the prefix before the first "_". */
export function findOffer(world: World, id: string): StoreOffer {
  const all = [...sales(world).offers, ...Object.values(always).flat()];
  const found =
    all.find(({ specialId }) => specialId === id || specialId?.split('_')[1] === id) ??
    all.find(({ itemId, specialId }) => !specialId && String(itemId) === id);
  if (!found) throw new HttpError(404, 'The store does not sell this.', { stringKey: 'bodyMissingItems' });
  return found;
}

/** The categories in which the field with the item's ID has a different name. */
const NAMES: Partial<Record<StoreCategory, string>> = { 2: '_id', 3: 'id' };

/** Converts an offer to the format of the response. */
export const offerRecord = ({ itemId, ...offer }: StoreOffer, name = 'itemId'): object => ({
  [name]: itemId,
  ...offer,
});
export const sentShelf = (world: World, category: StoreCategory): object[] =>
  (shelf(world, category) ?? []).map((offer) => offerRecord(offer, NAMES[category]));

export interface Purchase {
  offer: StoreOffer;
  currency: Currency;
  count: number;
  /** An extra fee. */
  fee?: Bill;
}

/** Sells an offer of the store. If `handOver` throws, nothing is charged. */
export function buy<T>(player: Player, purchase: Purchase, handOver: () => T): T {
  const { offer, currency, count, fee = {} } = purchase;
  if (!(Number.isInteger(count) && count > 0))
    throw new HttpError(400, 'The quantity is missing or invalid.');
  if (offer.isPremium && !isMember(player)) {
    throw new HttpError(403, 'Only members can buy this.', { stringKey: 'errorItemIsPremium' });
  }
  const left = offer.unlimitedQty ? count : (offer.qtyAvailable ?? 0);
  if (left < count) throw new HttpError(406, 'This is sold out.', { stringKey: 'labelSoldOut' });
  const now = player.world.now();
  const { limit = Infinity, window = 0 } = offer.rateLimit ?? {};
  const lately = bought(player).filter(
    ({ itemId, time }) => itemId === offer.itemId && time > now - window * 1000,
  );
  if (lately.reduce((sum, one) => sum + one.count, count) > limit) {
    throw new HttpError(406, 'You have reached the limit for this item.', { stringKey: 'labelSoldOut' });
  }
  const price = priceOf(player, purchase);
  const memo = { type: 'fyn', itemId: offer.itemId, quantity: count } as const;
  const bill = { ...fee, [currency]: (fee[currency] ?? 0) + price, memo };
  const goods = chargeFor(player, bill, handOver);
  if (offer.rateLimit) bought(player).push({ itemId: offer.itemId, count, time: now });
  if (!offer.unlimitedQty) offer.qtyAvailable = left - count;
  return goods;
}

/** Returns the price of a purchase. There is no discount on purchases with an extra fee. */
function priceOf(player: Player, { offer, currency, count, fee }: Purchase): number {
  const { prices, bundles, buyPrice, vcPrice } = offer;
  const single = prices ? prices[currency] : currency === 'bb' ? buyPrice : vcPrice;
  if (!single)
    throw new HttpError(406, 'This cannot be bought in this currency.', {
      stringKey: 'bodyInvalidSelection',
    });
  const discount = fee ? 0 : bundles?.[isVip(player) ? 'vip' : 'reg']?.[count]?.discount;
  const whole = single * count;
  return Math.round(whole - whole * ((discount ?? 0) / 100));
}

export function offerOf(item: ItemRecord): StoreOffer {
  const { buyPrice, vcPrice } = item;
  const { itemId, itemDisplayName, itemStringKey, itemTypeName, icon, isFriend } = item;
  const common = {
    itemId,
    itemDisplayName,
    itemStringKey,
    itemTypeName,
    icon,
    isFriend,
    unlimitedQty: 1 as const,
    ...(PREMIUM.includes(itemStringKey) && { isPremium: 1 as const }),
  };
  const { landRequiredIds, sellPrice, inventorySize, subscriptionDuration, produces } = item;
  const described = { ...common, landRequiredIds, sellPrice, inventorySize, subscriptionDuration, produces };
  // Animals and packages use the older format, as some records of the services do.
  if (SHELVES[itemTypeName] === 3) return { ...described, payType: 'bbs', buyPrice };
  if (SHELVES[itemTypeName] === 8) return { ...described, specialId: `8_${itemId}`, vcPrice };
  const prices = { ...(buyPrice && { bb: buyPrice }), ...(vcPrice && { vc: vcPrice, fc: vcPrice }) };
  const contestType = itemTypeName === 'contest' && landRequiredIds ? 'cockerel' : undefined;
  return { ...described, contestType, prices, bundles: BUNDLES, rateLimit: CAPS[itemStringKey] };
}

function sale(place: number, until: number, isSpecial: boolean): StoreOffer {
  const [key, part] = SALES[place] ?? ['Pumpkin', 0.5];
  const item = itemNamed(key);
  return {
    ...offerOf(item),
    specialId: `5_s${place}`,
    payType: undefined,
    buyPrice: undefined,
    prices: { bb: Math.ceil((item.buyPrice ?? 1) * part) },
    bundles: BUNDLES,
    unlimitedQty: 0,
    qtyAvailable: 10,
    activeEnd: seconds(until),
    ...(isSpecial && { isSuperSpecial: 1 }),
  };
}
