import { now } from '../../core/clock.ts';
import { DAY } from '../../core/dates.ts';
import type { Fail } from '../../core/http.ts';
import { raise } from '../../platform/events.ts';
import { Store } from '../../vod/cache.ts';
import { same } from '../../vod/merge.ts';
import { Words } from '../../vod/order.ts';
import { theUser } from '../../vod/users.ts';
import type { BarnStack, GameError, InventoryReply, ItemId } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { getImageUrlNoAnimate } from '../pictures.ts';
import { statusFirst } from './answers.ts';

/** A stack of the barn, in its slot. */
export interface Stack extends BarnStack {
  itemImgUrl: string;
  /** It may be listed at the auction house now; where only members may list it, `canListVipOnly` holds as well. */
  canList: boolean;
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
class Inventory extends Store<Entry> {
  private tells = false;
  private readonly words = new Words(() => this.expireAll());

  constructor() {
    super('inventory', 'page');
  }

  get(success: (barn: Barn) => void, fail: Failed): void {
    this.find(theUser.userId, success, (_, error) => fail(error));
  }

  /** The barn as far as it is known. */
  mine(): Barn | undefined {
    return this.getFromCache(theUser.userId, true) ?? undefined;
  }

  /** The next to ask reads the barn anew; a screen that shows it does so now. */
  override expireAll(): void {
    this.words.note(theUser.userId);
    super.expireAll();
    this.tellSoon();
  }

  override forget(): this {
    super.forget();
    this.tellSoon();
    return this;
  }

  /**
   * Who hears it asks at once: by then, the next player's session has begun, and all letters of a long absence have been
   * opened.
   */
  private tellSoon(): void {
    if (this.tells) return;
    this.tells = true;
    queueMicrotask(() => {
      this.tells = false;
      raise(window, 'fyn.barn');
    });
  }

  /** Takes up the barn that an answer brings. */
  update(reply: InventoryReply): void {
    const barn = construct(reply);
    // One that is to be read anew may lack anything.
    const known = this.getFromCache(theUser.userId);
    const differs = (): boolean => !same({ ...barn, _expire: 0 }, { ...known, _expire: 0 });
    if (!this.words.counts(theUser.userId, differs)) return;
    this.set(theUser.userId, barn);
    raise(window, 'fyn.barn');
  }

  /** Changes a stack whose change the service has confirmed without telling the whole barn. */
  change(id: string, changes: Partial<Stack>): void {
    this.arrange((stacks) => stacks.map((stack) => (stack.id === id ? { ...stack, ...changes } : stack)));
  }

  /** Takes out what an answer has sold without telling the whole barn. */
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
    if (!barn || !this.words.counts(theUser.userId, () => true)) return;
    this.set(theUser.userId, { ...barn, stacks: edit(barn.stacks) });
    raise(window, 'fyn.barn');
  }

  /** The stacks of the barn by item, those that a test accepts. A barn that cannot be read is no empty one. */
  search(accepts: (stack: Stack) => boolean, callback: (stacks: Stack[]) => void, fail: Failed): void {
    this.get(({ stacks }) => callback(byItem(stacks.filter(accepts))), fail);
  }

  protected override fetch(userId: string, success: (entry: Entry) => void, fail: Fail): void {
    fyn.api.getInventory(
      userId,
      (reply) => {
        this.words.note(userId);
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

/** One stack for each item, in the slot of its first, with the count of all. */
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

/** The strong feeds come last: nobody shall spend them by haste. */
export const strongLast = (stacks: readonly Stack[]): Stack[] =>
  stacks.toSorted(
    (a, b) => Number(STRONG.includes(a.itemStringKey)) - Number(STRONG.includes(b.itemStringKey)),
  );
