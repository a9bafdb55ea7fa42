/*
 * Keeps a count per player and quest, and works out from it which trophies are complete.
 * Completion itself is not stored: completed, levelOf and the routes derive it anew from the
 * counts whenever they are asked. After a player's counts are first made, countForTrophies moves
 * them on; it compares the completed trophies before and after, then pays and notifies the player
 * if there are more. The routes here read the counts without changing them.
 */
import type { ItemId } from '../../src/fyn/api/records.ts';
import { game } from '../game/service.ts';
import { itemById } from '../items/catalogue.ts';
import { nameOf } from '../items/names.ts';
import {
  type CountedAction,
  categoryId,
  questIds,
  questKey,
  TROPHIES,
  type TrophyQuest,
  trophyId,
} from '../items/trophies.ts';
import { changeBalance } from '../money/purse.ts';
import { isSeeded } from '../people/initialPlayers.ts';
import { findPlayer, type Player, players } from '../people/player.ts';
import { send } from '../people/sessions.ts';
import { villager } from '../people/villagers.ts';
import { zelvIdOf } from '../people/zelv.ts';
import { type Call, currentPlayer, found, ids } from '../server/router.ts';
import { stateOf, type World } from '../server/world.ts';

/** Trophies and their quests. A player's level is the number of their trophies. */

const REWARD = 50;

/** The progress of a player with each quest. */
const counts = stateOf(({ userId }: Player) => {
  // Seeded players begin with the first trophy done, and villagers with as many as their level. A
  // villager of level 3 gets the quests of the first three trophies, anyone else none.
  const won = isSeeded(userId) ? 1 : (villager(userId)?.level ?? 0);
  const quests = TROPHIES.slice(0, won).flatMap(({ quests }) => quests);
  // These quests start at their full count, so that isComplete holds for their trophies at once.
  // The keys are the quest objects of TROPHIES themselves, so a copy of a quest would find no
  // progress.
  return new Map<TrophyQuest, number>(quests.map((quest) => [quest, quest.count]));
});

type Trophy = (typeof TROPHIES)[number];

/**
 * A quest that was never counted has no entry and stands at 0.
 */
const progress = (player: Player, quest: TrophyQuest): number => counts(player).get(quest) ?? 0;
const finished = (player: Player, { quests }: Trophy): TrophyQuest[] =>
  quests.filter((quest) => progress(player, quest) >= quest.count);
/**
 * IDs and quests are paired by position, so questIds must follow the order of the trophy's quests.
 * An ID without a quest at its place is dropped.
 */
const finishedIds = (player: Player, { key, quests }: Trophy): ItemId[] =>
  questIds(key).filter((_, i) => quests[i] && progress(player, quests[i]) >= quests[i].count);
const isComplete = (player: Player, trophy: Trophy): boolean =>
  finished(player, trophy).length === trophy.quests.length;

export const completed = (player: Player): ItemId[] =>
  TROPHIES.filter((trophy) => isComplete(player, trophy)).map(({ key }) => trophyId(key));
export const levelOf = (player: Player): number => completed(player).length;

/** Counts an action for the quests that are still open. A new trophy is a new level. */
export function countForTrophies(player: Player, { action, itemId, count }: CountedAction): void {
  // This has to be read before the loop changes the counts, or no trophy would ever look new.
  const before = completed(player);
  const item = itemById(itemId)?.itemStringKey ?? '';
  for (const quest of TROPHIES.flatMap(({ quests }) => quests)) {
    // A quest without a list of items counts the action for any item, even one that the catalogue
    // does not know.
    const counted = quest.action === action && (!quest.items || quest.items.includes(item));
    // Progress stops at the quest's count: at 8 of 10, an action that counts 5 gives 10, not 13. A
    // finished quest therefore stays as it is.
    if (counted) counts(player).set(quest, Math.min(progress(player, quest) + count, quest.count));
  }
  const now = completed(player);
  if (now.length === before.length) return;
  changeBalance(player, 'bb', REWARD);
  const system = {
    flushTrophyCache: 1,
    newlyCompletedTrophyIds: now.filter((id) => !before.includes(id)),
    numTrophiesCompleted: now.length,
    newCreditLevelRewards: { levels: now.length, bbs: REWARD },
  };
  send(player, { userId: player.userId, targetId: player.userId, system });
}

/** Finds a player by the ID of their portal account or by their user ID. */
function findByAnyId(world: World, id: string): Player {
  // The user ID is tried first, and the search by portal account runs only if that finds nobody.
  return found(players(world).get(id) ?? findPlayer(world, (player) => zelvIdOf(player) === id));
}

game.on('GET', '/1/bling/categories', () =>
  Object.fromEntries(TROPHIES.map(({ category, key }) => [categoryId(category), trophyId(key)])),
);
/** Returns the trophies of a category, each with its completed quests. */
game.on('GET', '/1/user/:id/bling/cat/:category', ({ world, params }) => {
  const player = findByAnyId(world, params.id);
  // The path gives text, so the IDs are compared as text. An unknown category gives an empty
  // record.
  const inCategory = TROPHIES.filter(({ category }) => String(categoryId(category)) === params.category);
  return Object.fromEntries(inCategory.map((trophy) => [trophyId(trophy.key), finishedIds(player, trophy)]));
});
game.on('GET', '/1/user/:id/bling/completedTrophies', ({ world, params }) =>
  completed(findByAnyId(world, params.id)),
);
game.on('GET', '/1/user/:id/bling/tInProgress', ({ world, params }) => {
  const player = findByAnyId(world, params.id);
  // One started quest is enough. A trophy whose only progress is 3 of 10 on one quest is listed
  // with 0, because the value counts finished quests.
  const begun = TROPHIES.filter(
    (trophy) => !isComplete(player, trophy) && trophy.quests.some((quest) => progress(player, quest) > 0),
  );
  return Object.fromEntries(begun.map((trophy) => [trophyId(trophy.key), finished(player, trophy).length]));
});
game.on('GET', '/1/user/:id/bling/trophy/:trophy', (call) => trophyRecord(call));
game.on('GET', '/1/user/:id/bling/hidden/:ids', ({ world, params }) => {
  const player = findByAnyId(world, params.id);
  // IDs that match no trophy are left out of the answer.
  const asked = TROPHIES.filter(({ key }) => ids(params.ids).includes(String(trophyId(key))));
  return Object.fromEntries(
    asked.map((trophy) => [
      trophyId(trophy.key),
      { numQuests: trophy.quests.length, numCompletedQuests: finished(player, trophy).length },
    ]),
  );
});
// With 4 trophies, the answer names level 5 and the same REWARD of 50 that countForTrophies pays.
game.on('GET', '/1/user/:id/getNextLevelRewards', (call) => [
  { level: levelOf(currentPlayer(call)) + 1, type: 'bbs', count: REWARD },
]);

/** Returns the items that are needed for one of the player's open quests. */
game.on('GET', '/1/item/:ids/required', (call) => {
  const player = currentPlayer(call);
  const open = TROPHIES.flatMap(({ quests }) => quests).filter(
    (quest) => progress(player, quest) < quest.count,
  );
  // Quests without a list of items make no item needed, since they name none.
  const needed = ids(call.params.ids).filter((id) =>
    open.some(({ items }) => items?.includes(itemById(id)?.itemStringKey ?? '')),
  );
  return Object.fromEntries(needed.map((id) => [id, 1]));
});

function trophyRecord({ world, params, query }: Call<{ id: string; trophy: string }>): object {
  const player = findByAnyId(world, params.id);
  const trophy = found(TROPHIES.find(({ key }) => String(trophyId(key)) === params.trophy));
  const { key, quests, category, hidden } = trophy;
  const catId = categoryId(category);
  const lines = quests.map((quest, i) => ({
    prog: progress(player, quest),
    req: quest.count,
    desc: nameOf(questKey(key, i), query.get('lang') ?? undefined),
  }));
  // A hidden trophy shows its quests as a plain list with totals, without their IDs. Other
  // trophies have them keyed by ID.
  if (hidden) {
    const numbers = { numQuests: quests.length, numCompletedQuests: finished(player, trophy).length };
    return { isHiddenTrophy: 1, questsProg: lines, ...numbers, catId };
  }
  // lines has the order of quests, so each ID takes the line at its own position.
  const numbered = questIds(key);
  return {
    quests: Object.fromEntries(numbered.map((id, i) => [id, lines[i]])),
    completedQuests: finishedIds(player, trophy),
    catId,
  };
}
