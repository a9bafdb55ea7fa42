/*
 * Keeps a list of boxes for each player, from the moment a box is given until it is opened.
 * giveBox adds a box and notifies the receiver, giveTeamBoxes does so for a whole team, and the
 * two routes list and open what is there. A box can be opened for one day. An expired box stays in
 * the list, so each reader of the list must compare et with the current time.
 */
import type { ItemId } from '../../src/fyn/api/records.ts';
import { forceIntoBarn } from '../barn/barn.ts';
import { game } from '../game/service.ts';
import { itemNamed } from '../items/catalogue.ts';
import type { Player } from '../people/player.ts';
import { send } from '../people/sessions.ts';
import { bodyFields, currentPlayer, found, HttpError } from '../server/router.ts';
import { DAY, newId } from '../server/values.ts';
import { stateOf } from '../server/world.ts';
import { membersOf, teamOf } from './teams.ts';

/** Boxes that players get from others: from the team when a member buys credits, and as rewards of a derby. */

type Contents = { itemId: ItemId; count: number }[];

interface Box {
  id: string;
  type: 'walletGift' | 'derbyReward';
  /** When the box expires. */
  et: number;
  /**
   * The giver, not the player who owns the list.
   */
  userId: string;
  items: Contents;
  /** If set, the player chooses `count` of these items instead of getting `items`. */
  choose?: { itemSelect: ItemId[]; count: number };
}

const boxes = stateOf((_: Player) => ({ list: [] as Box[] }));

export function giveBox(receiver: Player, giver: Player, box: Pick<Box, 'type' | 'items' | 'choose'>): void {
  const made = { id: newId(), et: receiver.world.now() + DAY, userId: giver.userId, ...box };
  boxes(receiver).list.push(made);
  const system = { fynUpdate: 'charity', data: { type: box.type } };
  send(receiver, { userId: giver.userId, targetId: receiver.userId, system });
}

/** When a player buys credits, all other members of the team receive a box. */
export function giveTeamBoxes(giver: Player): void {
  // The boxes of all members share this one array, so the items of a box must not be changed in
  // place.
  const items = [
    { itemId: itemNamed('TeamPoints').itemId, count: 5 },
    { itemId: itemNamed('SuperFeed').itemId, count: 1 },
  ];
  const team = teamOf(giver);
  for (const member of team ? membersOf(giver.world, team) : []) {
    if (member !== giver) giveBox(member, giver, { type: 'walletGift', items });
  }
}

game.on('GET', '/1/charity', (call) => {
  const type = call.query.get('type');
  const open = boxes(currentPlayer(call)).list.filter(({ et }) => et > call.world.now());
  return open.filter((box) => !type || box.type === type);
});

game.on('POST', '/1/charity/:box', (call) => {
  const player = currentPlayer(call);
  const mine = boxes(player);
  const box = found(mine.list.find(({ id, et }) => id === call.params.box && et > call.world.now()));
  // A wrong choice throws here, before the box leaves the list, so the player can try again.
  const items = box.choose ? chosen(box.choose, bodyFields(call).items) : box.items;
  mine.list = mine.list.filter((one) => one !== box);
  const points = itemNamed('TeamPoints').itemId;
  const team = teamOf(player);
  for (const { itemId, count } of items) {
    // Team points do not enter the barn: they go to the team, and without a team nobody gets them.
    if (itemId !== points) forceIntoBarn(player, itemId, count);
    else if (team) team.points = (team.points ?? 0) + count;
  }
  return { data: { items } };
});

function chosen({ itemSelect, count }: NonNullable<Box['choose']>, picked: unknown): Contents {
  // A body without a list counts as no choice at all, and an entry without an itemId becomes NaN,
  // which matches no item.
  const ids = (Array.isArray(picked) ? picked : []).map((one: { itemId?: unknown }) => Number(one?.itemId));
  const fits = new Set(ids).size === count && ids.every((id) => itemSelect.includes(id));
  if (!fits) throw new HttpError(400, `Choose ${count}.`, { stringKey: 'bodyInvalidSelection' });
  return ids.map((itemId) => ({ itemId, count: 1 }));
}
