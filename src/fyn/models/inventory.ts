import { now } from '../../core/clock.ts';
import { DAY } from '../../core/dates.ts';
import type { Fail } from '../../core/http.ts';
import { raise } from '../../platform/events.ts';
import { BaseCache } from '../../vod/cache.ts';
import { same } from '../../vod/merge.ts';
import { UpdateOrder } from '../../vod/responseOrder.ts';
import { theUser } from '../../vod/users.ts';
import type { BarnStack, GameError, InventoryReply, ItemId } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { getImageUrlNoAnimate } from '../pictures.ts';
import { statusFirst } from './responseCache.ts';

/** A stack of the barn, in its slot. */
export interface Stack extends BarnStack {
  itemImgUrl: string;
  /** Whether this player can list the stack at the auction house now. */
  canList: boolean;
  /** Whether only VIP players can list it. */
  canListVipOnly: boolean;
  notForAuction: boolean;
}

export interface Barn {
  /** The stacks in the order of the shelves. */
  stacks: Stack[];
  maxSize: number;
}

interface Entry extends Barn {
  _expire: number;
}

type Failed = (error: GameError) => void;

/** The player's own barn. */
class Inventory extends BaseCache<Entry> {
  private isNotifying = false;
  private readonly updateOrder = new UpdateOrder(() => this.expireAll());

  constructor() {
    super('inventory', 'page');
  }

  get(success: (barn: Barn) => void, fail: Failed): void {
    this.find(theUser.userId, success, (_, error) => fail(error));
  }

  /** Returns the barn if it is cached, even if it is outdated. */
  mine(): Barn | undefined {
    return this.getFromCache(theUser.userId, true) ?? undefined;
  }

  /** Marks the barn as outdated. A screen that shows it reads it again at once. */
  override expireAll(): void {
    this.updateOrder.recordComplete(theUser.userId);
    super.expireAll();
    this.notifyScreens();
  }

  override forget(): this {
    super.forget();
    this.notifyScreens();
    return this;
  }

  /**
   * Notifies the screens in a microtask, because they send a request at once. It must belong to the next player after a
   * change of players, and one request is enough for all messages of a long absence.
   */
  private notifyScreens(): void {
    if (this.isNotifying) return;
    this.isNotifying = true;
    queueMicrotask(() => {
      this.isNotifying = false;
      raise(window, 'fyn.barn');
    });
  }

  /** Stores the barn from a response. */
  update(reply: InventoryReply): void {
    const barn = construct(reply);
    // An outdated barn does not count as known.
    const known = this.getFromCache(theUser.userId);
    const differs = (): boolean => !same({ ...barn, _expire: 0 }, { ...known, _expire: 0 });
    if (!this.updateOrder.acceptsUpdate(theUser.userId, differs)) return;
    this.set(theUser.userId, barn);
    raise(window, 'fyn.barn');
  }

  /** Changes a stack after a response that confirms the change without containing the barn. */
  change(id: string, changes: Partial<Stack>): void {
    this.arrange((stacks) => stacks.map((stack) => (stack.id === id ? { ...stack, ...changes } : stack)));
  }

  /** Removes sold items after a response that does not contain the barn. */
  takeOut(id: string, quantity: number): void {
    const rest = (stack: Stack): Stack[] =>
      stack.count > quantity ? [{ ...stack, count: stack.count - quantity }] : [];
    this.arrange((stacks) => stacks.flatMap((stack) => (stack.id === id ? rest(stack) : [stack])));
  }

  moveToTop(id: string): void {
    this.arrange((stacks) => stacks.toSorted((a, b) => Number(b.id === id) - Number(a.id === id)));
  }

  private arrange(edit: (stacks: Stack[]) => Stack[]): void {
    const barn = this.getFromCache(theUser.userId, true);
    if (!barn || !this.updateOrder.acceptsUpdate(theUser.userId, () => true)) return;
    this.set(theUser.userId, { ...barn, stacks: edit(barn.stacks) });
    raise(window, 'fyn.barn');
  }

  /**
   * Returns the accepted stacks, merged by item. If the barn cannot be read, it fails instead of returning an empty
   * list.
   */
  search(accepts: (stack: Stack) => boolean, callback: (stacks: Stack[]) => void, fail: Failed): void {
    this.get(({ stacks }) => callback(byItem(stacks.filter(accepts))), fail);
  }

  protected override fetch(userId: string, success: (entry: Entry) => void, fail: Fail): void {
    fyn.api.getInventory(
      userId,
      (reply) => {
        this.updateOrder.recordComplete(userId);
        success(construct(reply));
      },
      statusFirst(fail),
    );
  }
}
export const theInventory = new Inventory();

function construct({ zedo }: Partial<InventoryReply>): Entry {
  const { itemHash = {}, idList = Object.keys(itemHash), maxSize = 0 } = zedo ?? {};
  const stacks = idList.flatMap((id) => (itemHash[id] ? [prepare(itemHash[id], id)] : []));
  return { stacks, maxSize, _expire: now() + DAY };
}

function prepare(stack: BarnStack, id: string): Stack {
  const canListVipOnly = !stack.noAH && stack.isPromo === 2;
  const canList = !stack.noAH && (canListVipOnly ? Boolean(fyn.user.isVIP) : !stack.isPromo);
  return {
    ...stack,
    id,
    itemImgUrl: getImageUrlNoAnimate(stack),
    canList,
    canListVipOnly,
    notForAuction: !canList,
  };
}

/** Merges the stacks of each item, in the slot of the first one. */
export function byItem<S extends BarnStack>(stacks: readonly S[]): S[] {
  const merged = new Map<ItemId, S>();
  for (const stack of stacks) {
    const first = merged.get(stack.itemId);
    if (first) first.count += stack.count;
    else merged.set(stack.itemId, { ...stack });
  }
  return [...merged.values()];
}

const STRONG = ['SuperFeed', 'UberFeed'];

/** Puts the strong feeds last, so that players do not use them by accident. */
export const strongLast = (stacks: readonly Stack[]): Stack[] =>
  stacks.toSorted(
    (a, b) => Number(STRONG.includes(a.itemStringKey)) - Number(STRONG.includes(b.itemStringKey)),
  );
