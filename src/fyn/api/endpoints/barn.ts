/*
 * Builds the requests for a player's barn and for the item catalogue. Each method fills ids and
 * amounts into a path, adds a query or body where needed, and hands both to a helper from
 * `request.ts`. Most actions on a single stack name its slot in the path, several through the
 * shared `slot` prefix. Several reads supply defaults, so that callers find an empty list rather
 * than a missing field. No state is kept here.
 */
import { below, path } from '../../../core/path.ts';
import type { QueryValues } from '../../../core/url.ts';
import type {
  ActionReply,
  BarnStack,
  GamesId,
  InventoryReply,
  ItemId,
  ItemRecord,
  PayType,
  Seconds,
  StoreOffer,
} from '../records.ts';
import { bought, emptyIfNotFound, free, get, list, rising, withDefaults } from '../request.ts';

/** The id of a barn slot, which identifies one stack. */
type Slot = string;

/**
 * Returns a template tag, not a finished path: the caller appends the action, as in `/sell/5`
 * after the type and slot.
 */
const slot = (type: string, id: Slot) => below(path`/fynapi/1/inventory/${type}/slot/${id}`);

/** Stacks that the player has sold recently, and when they can next undo a sale. */
export interface SoldStacks {
  list: { _id: string; data: BarnStack }[];
  /**
   * Stays optional because `getUndoSellList` supplies a default for `list` only, so callers must
   * handle a missing time.
   */
  nextUndo?: Seconds;
  lastUndo?: Seconds;
}

/** The player's barn, and the catalogue of items. */
export const barn = {
  getInventory: (userId: GamesId) =>
    emptyIfNotFound(
      withDefaults(get<InventoryReply>(path`/fynapi/1/user/${userId}/inventory`), {
        zedo: { itemHash: {}, idList: [], maxSize: 0 },
      }),
    ),
  // The quantity is part of the path, and no body is sent.
  doSellItem: (type: string, id: Slot, quantity: number) =>
    bought.post<ActionReply>(slot(type, id)`/sell/${quantity}`),
  doUseItem: (type: string, id: Slot, quantity: number) =>
    bought.post<ActionReply>(slot(type, id)`/use/${quantity}`),
  /** Without a target, the player uses the gift themselves. */
  useVIPGift: (id: Slot, targetUserId?: GamesId) =>
    bought.post<{ stringKey: string }>(slot('zedo', id)`/use/1`, { targetUserId }),
  positionZedoItem: (id: Slot, position: number) =>
    free.post<ActionReply>(path`/fynapi/1/inventory/slot/${id}/position/${position}`),
  // The flag travels as a number: true is sent as 1 and false as 0.
  setZedoPublicDisplay: (id: Slot, isPublic: boolean) =>
    free.post(path`/fynapi/1/inventory/slot/${id}/public`, { isPublic: isPublic ? 1 : 0 }),
  requestPublicZedoItem: (userId: GamesId, id: Slot) =>
    free.post<ActionReply>(path`/fynapi/1/user/${userId}/inventory/slot/${id}/request`),
  // The token's slot goes into the path, and the slot it is applied to goes into the body as
  // `source`.
  useCraftToken: (token: Slot, source: Slot) =>
    bought.post<ActionReply>(path`/fynapi/1/craft/token/${token}`, { source }),
  useReGiftToken: (token: Slot, source: Slot, rewardId: ItemId) =>
    bought.post<ActionReply>(path`/fynapi/1/regift/token/${token}`, { source, rewardId }),
  getInventoryUpgrades: (type: string) =>
    withDefaults(get<{ upgrades: StoreOffer[] }>(path`/fynapi/inventory/${type}/upgradeList`), {
      upgrades: [],
    }),
  // Although it goes through a `get` method, this changes the barn, so it must not be called like
  // the plain reads around it.
  doInventoryUpgrade: (type: string, options: { payType: PayType; size: number }) =>
    rising.get<ActionReply>(path`/fynapi/inventory/${type}/upgrade`, options),
  getZedoStyleList: () => list<StoreOffer>(path`/fynapi/zedo/styleList`),
  doZedoStyleChange: (options: { payType?: PayType; itemId: ItemId }) =>
    bought.get<ActionReply>(path`/fynapi/zedo/changeStyle`, options),
  getUndoSellList: () => withDefaults(get<SoldStacks>(path`/fynapi/1/undoSell`), { list: [] }),
  undoSell: (id: Slot) => bought.post<ActionReply>(path`/fynapi/1/undoSell/slot/${id}`),

  /** Accepts ids or string keys. The first one determines the kind of all. */
  getItems: (idsOrKeys: readonly (ItemId | string)[]) => {
    // Only the first entry is tested: 12 or "12" gives "id", a name gives "key". Mixed lists
    // therefore go out under one kind, and an empty list counts as "key", since
    // `Number(undefined)` is NaN.
    const kind = Number.isNaN(Number(idsOrKeys[0])) ? 'key' : 'id';
    return list<ItemRecord>(path`/fynapi/2/item/${kind}/${idsOrKeys}`, { client: 'fyn5' });
  },
  // Takes a single type, unlike `getItems`, which puts its whole list into the path.
  getItemsByType: (type: string) => list<ItemRecord>(path`/fynapi/2/item/type/${type}`),
  getItemsBySearchKeyword: (keyword: string, options: QueryValues) =>
    list<ItemRecord>(path`/fynapi/2/item/search/${keyword}`, options),
  /** Returns the items that a quest of the player requires. */
  getQuestsRequiredByItemIds: (itemIds: readonly ItemId[]) =>
    get<Record<string, 1>>(path`/fynapi/1/item/${itemIds}/required`),
};
