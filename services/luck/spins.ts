/*
 * Decides how many reels a player may spin and pays out what they win. The GET route announces the
 * number of reels, and the POST route works it out again from the same `row` and `last` before it
 * changes them, so the two rules must stay in step. Each reel is one call of `draw`, which picks a
 * prize and books it if the reel wins.
 */
import { forceIntoBarn } from '../barn/barn.ts';
import { game } from '../game/service.ts';
import { itemNamed } from '../items/catalogue.ts';
import { nameOf } from '../items/names.ts';
import { changeBalance } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { currentPlayer, HttpError } from '../server/router.ts';
import { anyOf } from '../server/values.ts';
import { stateOf } from '../server/world.ts';

/**
 * One spin per day, with another reel for each consecutive day, and super spins with a single reel that always wins.
 */

const REELS = 3;
const CHANCE = 0.5;

/** The possible prizes of each type: the string key of the item, and the quantity. */
const LOOT: Record<string, [item: string, count: number][]> = {
  animals: [
    ['Chicken', 1],
    ['Duck', 1],
    ['Piglet', 1],
  ],
  misc: [
    ['Fertilizer', 2],
    ['BugSpray', 3],
    ['AlarmClock', 1],
  ],
  seeds: [
    ['Corn', 5],
    ['Pumpkin', 2],
    ['Rose', 3],
  ],
  bbs: [['BarnBucks', 50]],
};

/**
 * `last` is the day of the latest daily spin, with -1 for a player who has had none. `row` counts
 * consecutive days.
 */
const spins = stateOf((_: Player) => ({ row: 0, last: -1, super: 1 }));

game.on('GET', '/1/companion/spins', (call) => {
  const player = currentPlayer(call);
  const { row, last, super: left } = spins(player);
  const today = call.world.day();
  const due = last < today;
  // With `row` 2 and a spin yesterday this gives 3, and with `row` 5 still 3. After a gap it gives
  // 1, and after today's spin 0.
  const daily = due ? Math.min(last === today - 1 ? row + 1 : 1, REELS) : 0;
  const next = due ? 0 : call.world.restOfDay();
  return { daily, super: left, next, new: last < 0 ? 1 : 0 };
});

game.on('POST', '/1/companion/spins/:kind', (call) => {
  const player = currentPlayer(call);
  const language = call.query.get('lang') ?? undefined;
  const mine = spins(player);
  if (call.params.kind === 'super') {
    if (!mine.super) throw new HttpError(405, 'There is no super spin left.');
    // Super spins leave `row` and `last` alone, so they neither use up nor extend the daily
    // streak.
    mine.super--;
    return [draw(player, true, language)];
  }
  const today = call.world.day();
  if (mine.last >= today) throw new HttpError(405, 'The next spin comes tomorrow.');
  // This needs the old `last`, so it must come before the next line. `row` may grow beyond
  // `REELS`, as only the number of reels is capped.
  mine.row = mine.last === today - 1 ? mine.row + 1 : 1;
  mine.last = today;
  return Array.from({ length: Math.min(mine.row, REELS) }, () =>
    draw(player, Math.random() < CHANCE, language),
  );
});

/**
 * The prize is picked even for a losing reel, because the answer names it either way. Barn bucks
 * go to the balance instead of the barn, and their entry has no `id`.
 */
function draw(player: Player, win: boolean, language?: string): object {
  const type = anyOf(Object.keys(LOOT)) ?? 'misc';
  const [key, count] = anyOf(LOOT[type] ?? []) ?? ['Fertilizer', 1];
  const { itemId, icon } = itemNamed(key);
  if (win && key === 'BarnBucks') changeBalance(player, 'bb', count);
  else if (win) forceIntoBarn(player, itemId, count);
  return {
    type,
    win: win ? 1 : 0,
    name: nameOf(key, language),
    count,
    url: `/images/fyn/${icon}/200/200/png`,
    ...(type !== 'bbs' && { id: itemId }),
  };
}

game.on('GET', '/1/companion/loots', ({ query }) => {
  const type = query.get('type') ?? '';
  // The own-property check keeps names such as "constructor" from reaching inherited members.
  // Unknown types give an empty list.
  const loot = Object.hasOwn(LOOT, type) ? LOOT[type] : undefined;
  return (loot ?? []).map(([key]) => ({ id: itemNamed(key).itemId }));
});
