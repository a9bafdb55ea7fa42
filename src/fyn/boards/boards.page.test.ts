/*
 * Tests the order and the choice of boards, the prizes beside the leaders, and the screens for a
 * list and its own row. The first tests call the functions directly and control them through
 * `CONFIG` and the saved order. The later ones call `visit` first, which sets up a world with a
 * signed-in player and a stage, and then wait for rows to appear.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { string } from '../../core/strings.ts';
import { theDisplays } from '../../vod/caches/profiles.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import { CONFIG } from '../config.ts';
import { theGuilds } from '../models/guilds.ts';
import { boardNamed, boardsInOrder, saveBoardOrder } from './boards.ts';
import { showLeaderboard } from './boardView.ts';
import { leaderRows } from './rows.ts';
import '../texts.ts';

/**
 * Without an argument, the order comes from storage, as in the game.
 */
const ids = (saved?: unknown): number[] => boardsInOrder(saved).map(({ boardId }) => boardId);

beforeEach(() => {
  localStorage.clear();
  Object.assign(CONFIG, { guild: 1, tlb: 1, fish: 1 });
});

test("boards keep the player's order, and new ones come first", () => {
  const all = ids();
  expect(all[0]).toBe(300);
  // Boards that are not saved have index -1 and sort before 14 at 0 and 5 at 1, in their default
  // order. The second 14 has no effect because `indexOf` finds the first, and 999 belongs to no
  // board.
  expect(ids([14, 5, 999, 14])).toEqual([...all.filter((id) => id !== 14 && id !== 5), 14, 5]);
  expect(ids('broken')).toEqual(all);
});

test("the game's settings decide which team boards exist, and a hidden one comes back as the last", () => {
  CONFIG.fish = 0;
  const shown = ids();
  expect(shown).not.toContain(24);
  // While fishing is off, the player cannot sort board 24, so saving appends it to the end.
  // Otherwise it would count as new and come back first.
  saveBoardOrder(shown);
  CONFIG.fish = 1;
  expect(ids().at(-1)).toBe(24);
  expect(boardNamed('22_20200105')?.boardId).toBe(22);
  // Team boards need this setting here, so 22 disappears although it is still a known id, while
  // `corn` never was one.
  CONFIG.tlb = 0;
  expect([boardNamed('22'), boardNamed('corn')]).toEqual([undefined, undefined]);
});

test.each([
  [
    'the first farming teams',
    '22',
    0,
    [
      ['30', '6'],
      ['20', '5'],
      ['10', '4'],
    ],
  ],
  ['the farming teams on the next page', '22', 2, [['10', '4'], [], []]],
  ['the first fishing teams of a past week', '24_20200105', 1, [['20', '2'], ['10', '1'], []]],
])('%s show the prizes for their ranks', (_, boardId, offset, prizes) => {
  // The entries of each list belong to ranks 1 to 3. With offset 2 the ranks are 3, 4 and 5, so
  // only the first row has a prize: 10 and 4.
  Object.assign(CONFIG, { perk: 1, teamf: [30, 20, 10], xp: { farm: [6, 5, 4], fish: [3, 2, 1] } });
  const leaders = [1, 2, 3].map((place) => ({ gamesId: '', team: 'Owls', rank: offset + place, score: 9 }));
  const shown = vi.fn<(rows: HTMLElement[]) => void>();
  leaderRows(boardId, leaders, offset, shown);
  // Read without waiting, so the rows must be delivered before `leaderRows` returns.
  const rows = shown.mock.lastCall?.[0] ?? [];
  const shownPrizes = rows.map((row) => row.querySelector('.contestPrize')?.textContent?.match(/\d+/g) ?? []);
  expect(shownPrizes).toEqual(prizes);
});

async function visit(): Promise<void> {
  await newWorld('boards');
  stage();
  const me = new User();
  me.initUser(await new Promise((done, fail) => theUser.me('fern', done, fail)));
}

test('the board of the teams loads more than its first page', async () => {
  await visit();
  showLeaderboard('22');
  await vi.waitFor(() =>
    expect(document.querySelectorAll('.scrollBox > .playerRow').length).toBeGreaterThan(10),
  );
});

test('the tab for friends lists only the player and their friends', async () => {
  await visit();
  showLeaderboard('1');
  const rows = () => document.querySelectorAll('.scrollBox > .playerRow').length;
  // Waits for the longer list first, so that the three rows below can only be the result of the
  // tab.
  await vi.waitFor(() => expect(rows()).toBeGreaterThan(3));
  const friends = [...document.querySelectorAll('[role=tab]')].find(
    ({ textContent }) => textContent === 'Friends',
  );
  if (friends instanceof HTMLElement) press(friends);
  await vi.waitFor(() => expect(rows()).toBe(3));
});

test("after a reload, the player's team appears above the others", async () => {
  await visit();
  await ask('POST', '/1/guilds', { name: 'Growers' }, 'fern');
  theGuilds.setGuild();
  showLeaderboard('22');
  const own = (): string | null | undefined => document.querySelector('.ownRow')?.textContent;
  // The board has to be drawn without a team first, or the later name would prove nothing.
  await vi.waitFor(() => expect(own()).toContain(string('labelNoGuild')));
  theDisplays.reset();
  theGuilds.findOwn();
  // The board is not opened again, so the name has to arrive through the `fyn.team` event.
  await vi.waitFor(() => expect(own()).toContain('Growers'));
});
