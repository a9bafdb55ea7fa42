import { read } from '../../core/flow.ts';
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

/** Something that VIP players get. */
export interface Perk {
  itemId?: ItemId;
  itemImgUrl: string;
  text: string;
}

/** VIP time that is bought once, for one price, or lies in the barn. */
export interface Months {
  item: Item;
  length: string;
  price?: string;
  slot?: string;
}

export interface VipOffers {
  /** The subscription that counts. */
  current?: SubscriptionRecord;
  prices: Price[];
  months: Months[];
  perks: Perk[];
  /** What each payment brings, if anything. */
  reward?: { credits: number; items: Perk[] };
  /** Subscriptions that the player pays for others. */
  gifts: SubscriptionRecord[];
  /** Who pays, and who is paid for. */
  names: Record<GamesId, FriendlyDisplay>;
}

/** Who charges for subscriptions here. */
export const platform = (): string => (GC.native.ready && GC.android ? 'google' : 'PayPal');

/** What the player is offered, for who shows it together with other things; nothing where it cannot be read. */
export async function readVipOffers(): Promise<VipOffers | undefined> {
  const offers = await read<SubscriptionOffers>((...heard) =>
    fyn.api.getSubscription(platform(), 'vip', undefined, ...heard),
  );
  return offers && completeOffers({ ...offers, gifts: [] });
}

/** Adds what the game knows of the service's offers. What cannot be read is left out. */
export async function completeOffers(offers: SubscriptionOffers): Promise<VipOffers> {
  const { subscriptions, pricelist = [], giftItems = [], benefits = [], rewards, gifts = [] } = offers;
  const current = latest(subscriptions);
  const perks = [...benefits, ...(rewards?.items ?? [])];
  const ids = [...giftItems, ...perks].flatMap(({ itemId }) => itemId ?? []);
  const people = [current?.payerId, ...gifts.map(({ userId }) => userId)].flatMap((id) => id ?? []);
  const [items = [], stacks = [], points = [], mayCharge, names = {}] = await Promise.all([
    read<Item[]>((...heard) => theItem.all([...new Set(ids)], ...heard)),
    read<Stack[]>((...heard) => theInventory.search(({ itemId }) => ids.includes(itemId), ...heard)),
    read<PricePoint[]>((...heard) => thePricePoint.get('paypal', ...heard)),
    canCharge(),
    read<VipOffers['names']>((found) => getFriendlyDisplays(people, found)),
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

/** In the phone app, only an agreement that was made on the web pays for single months. */
async function canCharge(): Promise<boolean> {
  if (!GC.native.ready) return true;
  const agreements = await read<PreApproval[]>((...heard) =>
    fyn.api.getUserPreApproval(theUser.userId, ...heard),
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
