import type { BarnStack, InventoryReply, ItemId } from '../../src/fyn/api/records.ts';
import { harvestsOf } from '../farms/harvestCounts.ts';
import type { Answer } from '../game/answer.ts';
import { itemById, itemNamed } from '../items/catalogue.ts';
import { isToken, isUsable } from '../items/uses.ts';
import { gameConfig } from '../outside/configs.ts';
import type { Player } from '../people/player.ts';
import { found, HttpError } from '../server/router.ts';
import { newId } from '../server/values.ts';
import { stateOf } from '../server/world.ts';

/** Who can auction an item: nobody (1) or only VIPs (2). These items are stacked separately. */
export type Reserve = 1 | 2 | undefined;

/** The items in one slot of a barn. */
export interface Stack {
  id: string;
  itemId: ItemId;
  count: number;
  isPublic: boolean;
  isPromo?: Reserve;
  /** The IDs of friends who have requested the item. */
  requests: string[];
}

interface Barn {
  size: number;
  /** How often it has been enlarged. */
  upgrades: number;
  /** The string keys of the styles that the player owns, and of the current one. */
  styles: string[];
  style: string;
  /** In the order of the slots. */
  stacks: Stack[];
}

const STARTER: Record<string, number> = { Carrot: 5, Hay: 10, BugSpray: 2, Fertilizer: 2 };
/** The first items if players come from the maker's portal, where they raise animals first. */
const PORTAL_STARTER: Record<string, number> = { WhiteCalf: 1, BabyBrownChicken: 1, Fertilizer: 2 };
const SMALLEST = 20;

export const barn = stateOf(({ world }: Player): Barn => {
  const starter = gameConfig(world).me ? PORTAL_STARTER : STARTER;
  const stacks = Object.entries(starter).map(([key, count]) => newStack(itemNamed(key).itemId, count));
  return { size: SMALLEST, upgrades: 0, styles: ['RedBarn'], style: 'RedBarn', stacks };
});

const newStack = (itemId: ItemId, count: number, isPromo?: Reserve): Stack => ({
  id: newId(),
  itemId,
  count,
  isPublic: false,
  isPromo,
  requests: [],
});

/** Returns how many of an item fit into one slot. */
const slotCapacity = (itemId: ItemId): number =>
  itemById(itemId)?.canStackInventory ?? Number.POSITIVE_INFINITY;

const openStack = (player: Player, itemId: ItemId, isPromo?: Reserve): Stack | undefined =>
  barn(player).stacks.find(
    (stack) => stack.itemId === itemId && stack.isPromo === isPromo && stack.count < slotCapacity(itemId),
  );

export const hasRoom = (player: Player, itemId: ItemId, isPromo?: Reserve): boolean =>
  Boolean(openStack(player, itemId, isPromo)) || barn(player).stacks.length < barn(player).size;

/** Adds items to a barn. Throws before anything changes if the barn is full. */
export function addToBarn(player: Player, itemId: ItemId, count: number, isPromo?: Reserve): void {
  if (!hasRoom(player, itemId, isPromo)) {
    throw new HttpError(406, 'The barn is full.', { stringKey: 'bodyZedoFull' });
  }
  forceIntoBarn(player, itemId, count, isPromo);
}

/** Adds items to a barn even if it is full, for example when they are returned to the player. */
export function forceIntoBarn(player: Player, itemId: ItemId, count: number, isPromo?: Reserve): void {
  const stack = openStack(player, itemId, isPromo) ?? newStack(itemId, 0, isPromo);
  const added = Math.min(count, slotCapacity(itemId) - stack.count);
  if (!stack.count) barn(player).stacks.push(stack);
  stack.count += added;
  if (added < count) forceIntoBarn(player, itemId, count - added, isPromo);
}

export const stackOf = (player: Player, slot: string): Stack =>
  found(barn(player).stacks.find(({ id }) => id === slot));

export const stacksWith = (player: Player, itemId: ItemId): Stack[] =>
  barn(player).stacks.filter((stack) => stack.itemId === itemId);

export const countOf = (stacks: readonly Stack[]): number =>
  stacks.reduce((sum, stack) => sum + stack.count, 0);

/** Uses up items of one or several stacks. If `use` throws, the items stay in the barn. */
export function takeFromBarn<T>(player: Player, stacks: Stack | Stack[], count: number, use: () => T): T {
  const from = [stacks].flat();
  let left = count;
  if (!(Number.isInteger(count) && count > 0 && count <= countOf(from))) {
    throw new HttpError(406, 'There are not enough of these items in the barn.', {
      stringKey: 'bodyNotInZedo',
    });
  }
  const outcome = use();
  for (const stack of from) {
    const taken = Math.min(left, stack.count);
    stack.count -= taken;
    left -= taken;
  }
  const mine = barn(player);
  mine.stacks = mine.stacks.filter((stack) => stack.count > 0);
  return outcome;
}

export function inventory(player: Player): InventoryReply {
  const { size, stacks } = barn(player);
  const itemHash = Object.fromEntries(
    stacks.map((stack) => [stack.id, { ...shown(stack), superGiftProg: harvestsOf(player, stack.itemId) }]),
  );
  return { zedo: { itemHash, idList: stacks.map(({ id }) => id), maxSize: size } };
}

/** Adds the whole barn to the response. The client replaces its copy with it. */
export const addBarn = (answer: Answer, player: Player): Answer =>
  answer.misc({ inventory: inventory(player) });

export function shown({ id, itemId, count, isPublic, isPromo, requests }: Stack): BarnStack {
  const item = found(itemById(itemId));
  return {
    ...item,
    id,
    count,
    allowUse: isUsable(item) || isToken(item) ? 1 : 0,
    isPublic: isPublic ? 1 : 0,
    isPromo: isPromo ?? 0,
    noAH: item.doNotListInAuctionHouse ? 1 : 0,
    requests: requests.map((userId) => ({ userId })),
  };
}
