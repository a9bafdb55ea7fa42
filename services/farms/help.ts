import { addToBarn, hasRoom } from '../barn/barn.ts';
import { BOARD, score } from '../boards/boards.ts';
import type { Answer } from '../game/answer.ts';
import { countAction } from '../goals/countAction.ts';
import { itemNamed } from '../items/catalogue.ts';
import { changeBalance } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { send } from '../people/sessions.ts';
import { seconds } from '../server/values.ts';
import { farmOf } from './farm.ts';

/** Help between friends: the helper gets a reward, and the owner is notified. */

const REMEMBERED = 50;
const THANKS = 2;
const BOARDS: Record<string, number> = { water: BOARD.watering, killsBugs: BOARD.bugs, input: BOARD.feeding };
/** Each time a helper has helped this often, they find an item. */
const HELPS_PER_FIND = 3;

export function rewardHelper(
  answer: Answer,
  owner: Player,
  helper: Player,
  crd: string,
  action: string,
): void {
  const { helpers } = farmOf(owner);
  const time = seconds(owner.world.now());
  helpers.unshift({ sourceGamesId: helper.userId, action, time });
  helpers.splice(REMEMBERED);
  changeBalance(helper, 'bb', THANKS);
  score(owner.world, BOARD.helpful, helper.userId, 1);
  const board = BOARDS[action];
  if (board) score(owner.world, board, helper.userId, 1);
  countAction(answer, helper, { action: 'help', itemId: 0, count: 1 });
  const times = helpers.filter(({ sourceGamesId }) => sourceGamesId === helper.userId).length;
  const { itemId } = itemNamed('Fertilizer');
  if (times % HELPS_PER_FIND === 0 && hasRoom(helper, itemId)) {
    addToBarn(helper, itemId, 1);
    answer.received('rewardInfo', itemId, 1);
  }
  notifyOwner(owner, helper, crd, action);
}

/** Returns the players who appear in a list, by how recently and by how often. */
export function countHelpers(
  who: string[],
  size: number,
): Record<'recent' | 'top', { gamesId: string; count: number }[]> {
  const counts = new Map<string, number>();
  for (const id of who) counts.set(id, (counts.get(id) ?? 0) + 1);
  const counted = [...counts].map(([gamesId, count]) => ({ gamesId, count }));
  return {
    recent: counted.slice(0, size),
    top: counted.toSorted((a, b) => b.count - a.count).slice(0, size),
  };
}

/** Notifies the owner, so that the plot is updated on their screen. */
export function notifyOwner(owner: Player, visitor: Player, crd: string, action: string): void {
  const data = { userId: owner.userId, crd, action };
  send(owner, { userId: visitor.userId, targetId: owner.userId, system: { fynUpdate: 'plot', data } });
}
