import { toPromise } from '../../core/flow.ts';
import { GC } from '../../core/gc.ts';
import { numeral } from '../../core/language.ts';
import { serverText } from '../../core/strings.ts';
import { theUser } from '../../vod/users.ts';
import type {
  PreApproval,
  PricePoint,
  SubscriptionOffers,
  SubscriptionRecord,
  VipBenefit,
} from '../api/endpoints/store.ts';
import type { GamesId, ItemId } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { type FriendlyDisplay, getFriendlyDisplays } from '../models/blocks.ts';
import { type Stack, theInventory } from '../models/inventory.ts';
import { type Item, theItem } from '../models/items.ts';
import { thePricePoint } from '../models/prices.ts';
import { getAssetImage } from '../pictures.ts';
import { latest, type Price, pricesWith } from './subscriptions.ts';

/** A benefit or reward for VIP players. */
export interface Perk {
  itemId?: ItemId;
  itemImgUrl: string;
  text: string;
}

/** A period of VIP time that is bought once, or is in the barn. */
export interface Months {
  item: Item;
  length: string;
  price?: string;
  slot?: string;
}

export interface VipOffers {
  /** The relevant subscription, if there is one. */
  current?: SubscriptionRecord;
  prices: Price[];
  months: Months[];
  perks: Perk[];
  /** Credits and items that the player gets with each payment. */
  reward?: { credits: number; items: Perk[] };
  /** Subscriptions that the player pays for others. */
  gifts: SubscriptionRecord[];
  /** Names of the players who pay or are paid for. */
  names: Record<GamesId, FriendlyDisplay>;
}

/** The payment provider for subscriptions on this device. */
export const platform = (): string => (GC.native.ready && GC.android ? 'google' : 'PayPal');

/** Loads the offers for the player, to be shown with other offers. Undefined if they fail to load. */
export async function readVipOffers(): Promise<VipOffers | undefined> {
  const offers = await toPromise<SubscriptionOffers>((...callbacks) =>
    fyn.api.getSubscription(platform(), 'vip', undefined, ...callbacks),
  );
  return offers && completeOffers({ ...offers, gifts: [] });
}

/** Adds items, prices and names to the server's offers. Parts that fail to load are omitted. */
export async function completeOffers(offers: SubscriptionOffers): Promise<VipOffers> {
  const { subscriptions, pricelist = [], giftItems = [], benefits = [], rewards, gifts = [] } = offers;
  const current = latest(subscriptions);
  const perks = [...benefits, ...(rewards?.items ?? [])];
  const ids = [...giftItems, ...perks].flatMap(({ itemId }) => itemId ?? []);
  const people = [current?.payerId, ...gifts.map(({ userId }) => userId)].flatMap((id) => id ?? []);
  const [items = [], stacks = [], points = [], mayCharge, names = {}] = await Promise.all([
    toPromise<Item[]>((...callbacks) => theItem.all([...new Set(ids)], ...callbacks)),
    toPromise<Stack[]>((...callbacks) =>
      theInventory.search(({ itemId }) => ids.includes(itemId), ...callbacks),
    ),
    toPromise<PricePoint[]>((...callbacks) => thePricePoint.get('paypal', ...callbacks)),
    canCharge(),
    toPromise<VipOffers['names']>((found) => getFriendlyDisplays(people, found)),
  ]);
  const months = giftItems.flatMap(({ key, itemId, subscriptionDuration }): Months[] => {
    const item = items.find((one) => one.itemId === itemId);
    const slot = stacks.find((stack) => stack.itemId === itemId)?.id;
    const price = mayCharge ? points.find(({ purchaseKey }) => purchaseKey === key)?.exactPrice : undefined;
    if (!item || !(slot || price)) return [];
    return [{ item, length: numeral(subscriptionDuration, 'labelMonths'), price, slot }];
  });
  return {
    current,
    prices: pricesWith(pricelist, current),
    months,
    perks: perks.flatMap((perk) => perkOf(perk, items)),
    reward: rewards && {
      credits: rewards.vc ?? 0,
      items: (rewards.items ?? []).flatMap((reward) => perkOf(reward, items)),
    },
    gifts,
    names,
  };
}

/** In the phone app, single months can only be paid through an agreement that was made on the web. */
async function canCharge(): Promise<boolean> {
  if (!GC.native.ready) return true;
  const agreements = await toPromise<PreApproval[]>((...callbacks) =>
    fyn.api.getUserPreApproval(theUser.userId, ...callbacks),
  );
  return !agreements || agreements[0]?.status === 'ACTIVE';
}

function perkOf({ itemId, count = 1, stringKey, imageKey }: VipBenefit, items: Item[]): Perk[] {
  const item = items.find((one) => one.itemId === itemId);
  const itemImgUrl = item?.itemImgUrl ?? getAssetImage(imageKey ?? '');
  if (!itemImgUrl) return [];
  const name = item && `${item.itemDisplayName}${count > 1 ? ` ×${count}` : ''}`;
  return [{ itemId, itemImgUrl, text: stringKey ? serverText(stringKey) : (name ?? '') }];
}
