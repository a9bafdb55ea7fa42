/*
 * Gives players daily quests, counts their actions towards them and hands out rewards. The state
 * is one Progress per player, and the functions reach it through today, which first replaces the
 * quests if the day has changed. countForQuests raises the counts and closes finished quests,
 * questsOf turns the state into the reply for the client, and a skip swaps one open quest for the
 * next in the rotation.
 */
import type { ItemId, QuestRecord, QuestsRecord } from '../../src/fyn/api/records.ts';
import { addToBarn, hasRoom } from '../barn/barn.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { itemById, itemNamed } from '../items/catalogue.ts';
import type { Action, CountedAction } from '../items/trophies.ts';
import { addMoney, currencyOf, sellTo } from '../money/purse.ts';
import { type Player, players } from '../people/player.ts';
import { currentPlayer, found, HttpError } from '../server/router.ts';
import { stateOf } from '../server/world.ts';

/** Three daily quests for each player, each with a reward. */

interface Quest {
  action: Action;
  /**
   * The target to reach, unlike the count inside reward.
   */
  count: number;
  /** The string keys of the items that count. */
  items: string[];
  reward: [item: string, count: number];
}

/**
 * The order is the rotation: a new player gets the first three, and without skips the next day
 * brings the fourth, the fifth and the first again.
 */
const QUESTS: Quest[] = [
  { action: 'harvest', count: 6, items: ['Carrot', 'Lettuce'], reward: ['Fertilizer', 1] },
  { action: 'harvest', count: 10, items: ['Corn', 'Wheat', 'Potato'], reward: ['SuperFeed', 2] },
  { action: 'water', count: 10, items: ['Corn', 'Tomato', 'Carrot', 'Potato'], reward: ['BugSpray', 2] },
  { action: 'sell', count: 10, items: ['Corn', 'Carrot', 'Egg'], reward: ['Hay', 10] },
  { action: 'feed', count: 5, items: ['Chicken', 'Cow', 'Sheep'], reward: ['Milk', 2] },
];
/**
 * One quest is added per entry, so this list also sets how many a day brings. The difficulty
 * belongs to the place, not to the quest.
 */
const DIFFICULTIES = ['easy', 'medium', 'hard'] as const;
type Difficulty = (typeof DIFFICULTIES)[number];
/**
 * In seconds, while the world's clock runs in milliseconds.
 */
const SKIP_PAUSE = 600;
const SKIP_FEE = 1;

interface Progress {
  day: number;
  open: { id: string; quest: Quest; class: Difficulty; done: number }[];
  completed: number;
  /** When the next quest can be skipped for free. */
  skip: number;
  /**
   * Counts all quests ever given to the player. It picks the next quest and makes the ids.
   */
  next: number;
}

const progress = stateOf((_: Player): Progress => ({ day: 0, open: [], completed: 0, skip: 0, next: 0 }));

/** Returns the player's quests, which are replaced every day. */
function today(player: Player): Progress {
  const mine = progress(player);
  const day = player.world.day();
  if (mine.day === day) return mine;
  // The pause and the rotation are left alone, so a new day neither shortens the pause nor starts
  // the quests from the beginning.
  Object.assign(mine, { day, open: [], completed: 0 });
  for (const difficulty of DIFFICULTIES) add(mine, difficulty);
  return mine;
}

function add(mine: Progress, difficulty: Difficulty): void {
  const quest = QUESTS[mine.next % QUESTS.length];
  // Raised before the id is made, so the first quest is q1. The sixth is q6 and wraps round to the
  // first entry of QUESTS. Ids do not repeat, because the number only grows.
  mine.next++;
  if (quest) mine.open.push({ id: `q${mine.next}`, quest, class: difficulty, done: 0 });
}

export function countForQuests(
  answer: Answer,
  player: Player,
  { action, itemId, count }: CountedAction,
): void {
  const mine = today(player);
  // An unknown item becomes an empty key, which no quest lists.
  const item = itemById(itemId)?.itemStringKey ?? '';
  const counting = mine.open.filter(({ quest }) => quest.action === action && quest.items.includes(item));
  // Stops at the target: 8 of 10 and a further 5 give 10.
  for (const one of counting) one.done = Math.min(one.done + count, one.quest.count);
  if (counting.length) answer.misc({ userQuestsDataUpdated: 1 });
  // The filter makes a new array, so removing quests from mine.open does not disturb the loop. A
  // full quest that found no room for its reward is tried again at the next action that matches
  // it.
  for (const one of counting.filter(({ quest, done }) => done >= quest.count)) {
    const [key, amount] = one.quest.reward;
    const reward = itemNamed(key);
    // The quest stays open until there is room for the reward.
    if (!hasRoom(player, reward.itemId)) continue;
    addToBarn(player, reward.itemId, amount);
    // A completed quest is not replaced, so the list shrinks until the day's limit is reached.
    mine.open.splice(mine.open.indexOf(one), 1);
    mine.completed++;
    const input = { rewardItems: [{ count: amount, item: reward }] };
    answer.Notification.push({ type: 'info', stringKey: { value: 'newlyCompletedUserQuest', input } });
  }
}

/**
 * The remaining pause is rounded up to whole seconds, so 1200 milliseconds show as 2, and 0
 * appears only when the pause is over. The skip route relies on this value too.
 */
export function questsOf(player: Player): QuestsRecord {
  const { open, completed, skip } = today(player);
  const now = player.world.now();
  return {
    userQuests: Object.fromEntries(
      open.map(({ id, quest, class: hard, done }) => [id, questRecord(quest, hard, done)]),
    ),
    dailyLimitReached: open.length ? 0 : 1,
    numCompletedToday: completed,
    timeRemaining: player.world.restOfDay(),
    timeUntilSkip: Math.max(Math.ceil((skip - now) / 1000), 0),
    skipFee: { vcPrice: SKIP_FEE },
  };
}

function questRecord(
  { action, count, items, reward: [key, amount] }: Quest,
  difficulty: Difficulty,
  done: number,
): QuestRecord {
  const itemId: ItemId[] = items.map((item) => itemNamed(item).itemId);
  // The progress towards the target travels inside the reward. For the first quest the outer count
  // is 6, the reward's count is 1, and progress runs from 0 to 6.
  const reward = { itemId: itemNamed(key).itemId, count: amount, progress: done };
  return { class: difficulty, action, count, itemId, reward };
}

game.on('GET', '/1/user/:id/quests', ({ world, params }) => questsOf(found(players(world).get(params.id))));

/** Skips a quest: for free every ten minutes, or for credits at any time. Another one replaces it. */
game.on('DELETE', '/1/quests/:quest', (call) => {
  const player = currentPlayer(call);
  const mine = today(player);
  // Quests that are completed or from an earlier day are no longer open and cannot be skipped.
  const skipped = found(mine.open.find(({ id }) => id === call.params.quest));
  // Handed to sellTo for a paid skip and called directly for a free one. The new quest takes over
  // the difficulty but goes to the end of the list.
  const replace = (): void => {
    mine.open.splice(mine.open.indexOf(skipped), 1);
    add(mine, skipped.class);
  };
  const payType = call.query.get('payType');
  const { timeUntilSkip } = questsOf(player);
  // A paid skip leaves mine.skip as it is, so it does not restart the pause.
  if (payType) sellTo(player, currencyOf(payType), SKIP_FEE, replace);
  else if (timeUntilSkip) {
    const more = { name: 'CantSkip', stringKey: 'bodyCantSkipQuest', data: { timeUntilSkip } };
    throw new HttpError(406, 'You cannot skip another quest yet.', more);
  } else {
    replace();
    mine.skip = call.world.now() + SKIP_PAUSE * 1000;
  }
  return addMoney(new Answer().misc({ userQuestsDataUpdated: 1 }), player);
});
