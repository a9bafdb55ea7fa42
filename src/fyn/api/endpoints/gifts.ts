/*
 * Builds the requests for what players give each other, without keeping any state between calls.
 * Except for getSuperGifts, the reads are wrapped in withDefaults, so that screens can loop over
 * lists that the service left out. The actions go through free or bought instead of plain get,
 * even where the HTTP method is GET. A gift on a plot is addressed by userId, crd and a giftId,
 * which comes from the records that getGifts returns.
 */
import { path } from '../../../core/path.ts';
import type {
  ActionReply,
  BarnStack,
  Flag,
  GamesId,
  ItemId,
  PayType,
  PlotCrd,
  Prices,
  Seconds,
  StoreOffer,
} from '../records.ts';
import { bought, free, get, mapResponse, withDefaults } from '../request.ts';
import type { PageOptions } from './farm.ts';
import type { ItemSource } from './plots.ts';

/** Players who have given gifts or helped, and how often. */
export interface Givers {
  recent: { gamesId: GamesId; count: number }[];
  top: { gamesId: GamesId; count: number }[];
}

/**
 * The id for doPeekGift, doUnwrapGift and doMoveGift is giftId. Code that shows a gift has to cope
 * with a missing itemId.
 */
export interface GiftRecord {
  giftId: string;
  gifter: GamesId;
  /** Set once the player knows the content. */
  itemId?: ItemId;
  count?: number;
  canPeek?: Flag;
  canUnwrap?: Flag;
  canMove?: Flag;
}

/**
 * The list is one page, while totalGifts is a separate number from the service, so don't derive
 * one from the other.
 */
export interface GiftPage {
  gifts?: GiftRecord[];
  totalGifts: number;
  timeRemainingTillOpening?: Seconds;
}

/**
 * doGiveGift uses itemId for the path and also sends the whole order as the body.
 */
export interface GiftOrder {
  itemId: ItemId | string;
  source: 'store' | 'inventory';
  /** Currency of the fee, and that of the gift itself. */
  payType: PayType;
  giftPayType?: PayType;
  quantity: number;
}

export interface SuperGift {
  count: number;
  /** Rewards from which the player can choose one. */
  pendingGift?: ItemId[];
}

export interface GiftShop {
  store: StoreOffer[];
  inventory: BarnStack[];
}

export interface GiftShopReply extends GiftShop {
  giftsGiven?: number;
  giftsReceived?: number;
  giftingFee?: {
    prices: Prices & { origVC?: number; origBB?: number };
    /** The prices already include a club member's discount. */
    discountedPricesFWB?: Flag;
  };
}

export interface SanctuaryUpgrades {
  store: StoreOffer[];
  required: StoreOffer[];
  locked: StoreOffer[];
}

/** Gifts on plots, super gifts, and the sanctuary with its helpers. */
export const gifts = {
  getGifters: (userId: GamesId, size: number) =>
    withDefaults(get<Givers>(path`/fynapi/user/${userId}/gifters/${size}`), { recent: [], top: [] }),
  // The defaults cover only the list and the total. A missing timeRemainingTillOpening stays
  // undefined.
  getGifts: (userId: GamesId, crd: PlotCrd, page: PageOptions) =>
    withDefaults(get<GiftPage>(path`/fynapi/user/${userId}/plot/${crd}/gifts`, page), {
      gifts: [],
      totalGifts: 0,
    }),
  // Spreading items last lifts its store and inventory to the top level, where they replace lists
  // of the same name. Without items, the spread adds nothing and the reply keeps its own lists.
  getGiftShopItems: (userId: GamesId, crd: PlotCrd) =>
    withDefaults(
      // For some baskets, the offers are in a separate object.
      mapResponse(
        get<GiftShopReply & { items?: GiftShop }>(path`/fynapi/1/user/${userId}/plot/${crd}/giftItems`),
        ({ items, ...reply }): GiftShopReply => ({ ...reply, ...items }),
      ),
      { store: [], inventory: [] },
    ),
  doGiveGift: (userId: GamesId, crd: PlotCrd, order: GiftOrder) =>
    bought.post<ActionReply>(path`/fynapi/1/user/${userId}/plot/${crd}/gift/${order.itemId}`, order),
  doPeekGift: (userId: GamesId, crd: PlotCrd, giftId: string) =>
    free.get<ActionReply>(path`/fynapi/user/${userId}/plot/${crd}/gift/${giftId}/peek`),
  doUnwrapGift: (userId: GamesId, crd: PlotCrd, giftId: string) =>
    free.get<ActionReply>(path`/fynapi/user/${userId}/plot/${crd}/gift/${giftId}/unwrap`),
  doMoveGift: (userId: GamesId, crd: PlotCrd, giftId: string) =>
    free.get<ActionReply>(path`/fynapi/user/${userId}/plot/${crd}/gift/${giftId}/move`),

  // Shares its path with getSuperGifts; the itemId in the query makes the answer a single record
  // instead of a map.
  getSuperGift: (userId: GamesId, itemId: ItemId) =>
    withDefaults(get<SuperGift>(path`/fynapi/1/sgift/${userId}`, { itemId }), { count: 0 }),
  /** Returns all super gifts, by item. */
  getSuperGifts: (userId: GamesId) => get<Record<string, SuperGift>>(path`/fynapi/1/sgift/${userId}`),
  // The chosen item is meant to be one of the pendingGift entries of that super gift.
  claimSuperGiftReward: (giftItemId: ItemId, chosenItemId: ItemId) =>
    free.post<ActionReply>(path`/fynapi/1/sgift/claim`, { giftItemId, chosenItemId }),

  doSanctuaryDeploy: (userId: GamesId, specialId: ItemId | string, item: ItemSource) =>
    bought.post<ActionReply>(path`/fynapi/1/sanctuary/${userId}/cupid/${specialId}`, item),
  // The path needs item.itemId, although ItemSource declares it optional, so callers have to set
  // it.
  doSanctuaryUpgrade: (userId: GamesId, item: ItemSource) =>
    bought.post<ActionReply>(path`/fynapi/1/sanctuary/${userId}/upgrade/${item.itemId}`, item),
  getSanctuaryDeployer: (userId: GamesId) =>
    withDefaults(get<Givers>(path`/fynapi/sanctuary/${userId}/deployers`), { recent: [], top: [] }),
  getSanctuaryUpgradeItems: (userId: GamesId) =>
    withDefaults(get<SanctuaryUpgrades>(path`/fynapi/1/sanctuary/${userId}/upgrade`), {
      store: [],
      required: [],
      locked: [],
    }),
};
