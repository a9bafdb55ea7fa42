import { now } from '../../core/clock.ts';
import { endOfDay, MINUTE } from '../../core/dates.ts';
import { toPromise } from '../../core/flow.ts';
import { localStorage } from '../../vod/storage.ts';
import { theUser } from '../../vod/users.ts';
import type { DailySpecial, PreApproval, PricePoint, Promotions } from '../api/endpoints/store.ts';
import type { GameError, Milliseconds } from '../api/records.ts';
import type { VipOffers } from '../club/vipOffers.ts';
import { CONFIG } from '../config.ts';
import { readVipPack } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { type Item, theItem } from '../models/items.ts';
import { thePricePoint, thePromos } from '../models/prices.ts';
import { isRefill, type Offer, type Offers, offersOf } from './offers.ts';
import { videosLeft } from './videos.ts';

/** Everything that one wallet tab sells. Parts that failed to load are missing. */
export interface WalletOffers {
  packs: PricePoint[];
  refills: PricePoint[];
  /** Today's special offer and the next one, which unlocks when the player has bought the first. */
  special?: DailySpecial;
  agreement?: PreApproval;
  /** Undefined if packs have no extras on this tab, or if the promotions failed to load. */
  promotions?: Promotions;
  /** The items that promotions contain as gifts. */
  items: Item[];
  /** Subscription offer, listed among the packs. Only for players without a subscription. */
  vip?: VipOffers;
  /** Number of videos that the player can still watch today. Undefined if no videos are available. */
  videos?: number;
  /** Terms of the phone company. */
  terms?: string;
}

/** A button that buys a pack, with or without a special offer. */
export interface Row {
  point: PricePoint;
  kind: keyof Offers;
  refill: boolean;
  offer?: Offer;
  /** Listed, but cannot be bought yet. */
  closed?: boolean;
  /** When the pack can be bought again. */
  opensAt?: Milliseconds;
}

export interface Block {
  name: 'PPdailySpecial' | 'PP' | 'PPAP';
  exclusive?: boolean;
  endsAt?: Milliseconds;
  rows: Row[];
}

type ReadRequest<T> = (success: (value: T) => void, fail: (error: GameError) => void) => void;

/**
 * Loads the offers of a tab and omits those that fail to load. `onOffline` runs for each one that the connection has
 * prevented from loading. In the phone app, credits come from the app store, and refills use the agreement that was
 * made on the web.
 */
export async function readListing(
  channel: 'iab' | 'paypal',
  onOffline = (): void => {},
): Promise<WalletOffers> {
  const inApp = channel === 'iab';
  const read = <T>(request: ReadRequest<T>): Promise<T | undefined> =>
    toPromise((success, fail) =>
      request(success, ({ unreachable }) => {
        if (unreachable) onOffline();
        fail();
      }),
    );
  const points = (from: string): Promise<PricePoint[] | undefined> =>
    read((...callbacks) => thePricePoint.get(from, ...callbacks));
  const [own = [], web = [], specials, agreements, gifts, videos, vip] = await Promise.all([
    inApp && CONFIG.iab ? points('iab') : [],
    points('paypal'),
    read(fyn.api.getDailySpecial),
    read<PreApproval[]>((...callbacks) => fyn.api.getUserPreApproval(theUser.userId, ...callbacks)),
    readGifts(channel, read),
    videosLeft(),
    inApp ? undefined : readVipPack().catch(() => undefined),
  ]);
  const agreement = agreements?.find(({ status }) => status !== 'CANCELED');
  // If the agreements failed to load, refills are hidden: a player with an agreement must not be asked to make another.
  const refills = agreements ? web.filter(({ purchaseKey }) => isRefill(purchaseKey)) : [];
  return {
    ...gifts,
    packs: inApp
      ? own.filter((point) => point.points > 0)
      : web.filter(({ purchaseKey }) => purchaseKey.startsWith('PP_')),
    refills: inApp ? refills.filter((point) => covers(agreement, point)) : refills,
    special: specials?.vip[channel],
    agreement,
    videos,
    vip,
  };
}

async function readGifts(
  channel: 'iab' | 'paypal',
  read: <T>(request: ReadRequest<T>) => Promise<T | undefined>,
): Promise<Pick<WalletOffers, 'promotions' | 'items'>> {
  const promotions = (from: string): Promise<Promotions | undefined> =>
    read((...callbacks) => thePromos.get(from, ...callbacks));
  const [own, web] = await Promise.all([promotions(channel), promotions('paypal')]);
  const all = own && web && { ...web, ...own };
  const items = all && (await toPromise<Item[]>((...callbacks) => theItem.all(giftsOf(all), ...callbacks)));
  return items ? { promotions: all, items } : { items: [] };
}

const giftsOf = (promotions: Promotions): number[] => {
  const offers = Object.keys(promotions).flatMap((key) => Object.values(offersOf(promotions, key)));
  return [...new Set(offers.flatMap(({ gifts }) => gifts.map(({ itemId }) => itemId)))];
};

/** Whether the agreement allows a payment of this amount. */
export const covers = (agreement: PreApproval | undefined, { net = 0 }: PricePoint): boolean =>
  agreement?.status !== 'PENDING' && net <= (agreement?.max_amount_per_payment ?? -1);

/** Groups the offers of a tab into blocks. Special offers come before permanent ones. */
export function blocksOf({ packs, refills, special, agreement, promotions = {} }: WalletOffers): Block[] {
  const rows = (points: PricePoint[], kind: keyof Offers): Row[] =>
    points.map((point) => {
      const refill = isRefill(point.purchaseKey);
      const offer = offersOf(promotions, point.purchaseKey)[kind];
      return { point, kind, refill, offer, closed: refill && !covers(agreement, point) };
    });
  const specials = [special?.cur, special?.next].flatMap((key) =>
    packs.filter(({ purchaseKey }) => purchaseKey === key),
  );
  const today = rows(specials, 'dailyVipSpecial').map((row) => withSpecialLock(row, special));
  const exclusive = (name: Block['name'], points: PricePoint[]): Block => {
    const open = rows(points, 'exclusive').filter(({ offer }) => offer);
    const endsAt = Math.min(...open.map(({ offer }) => offer?.endTime ?? Infinity));
    return { name, exclusive: true, rows: open, endsAt: Number.isFinite(endsAt) ? endsAt : undefined };
  };
  const blocks: Block[] = [
    {
      name: 'PPdailySpecial',
      rows: today.some(({ offer }) => offer) ? today : [],
      endsAt: endOfDay(),
    },
    exclusive('PP', packs),
    { name: 'PP', rows: rows(packs, 'default') },
    exclusive('PPAP', refills),
    { name: 'PPAP', rows: rows(refills, 'default') },
  ];
  return blocks.filter((block) => block.rows.length);
}

/**
 * On the web, the next special stays locked, and a special that was just bought is disabled for a moment. The app store
 * has its own rules.
 */
function withSpecialLock(row: Row, special: DailySpecial | undefined): Row {
  const { purchaseKey } = row.point;
  if (!purchaseKey.startsWith('PP_')) return row;
  return purchaseKey === special?.cur
    ? { ...row, opensAt: specialDisabledUntil(purchaseKey) }
    : { ...row, closed: true };
}

const disabledUntilKey = (purchaseKey: string): string => `dailySpecialUnlockTime${purchaseKey}`;

/**
 * Disables a special for one minute, so that the player does not pay twice while the first payment is being processed.
 */
export const disableSpecial = (purchaseKey: string): void =>
  void localStorage.setItem(disabledUntilKey(purchaseKey), now() + MINUTE);

/**
 * Returns when a special can be bought again. Ignores times more than a minute ahead: they were stored while the clock
 * was wrong.
 */
function specialDisabledUntil(purchaseKey: string): Milliseconds | undefined {
  const until = Number(localStorage.getItem(disabledUntilKey(purchaseKey)));
  return until > now() && until <= now() + MINUTE ? until : undefined;
}
