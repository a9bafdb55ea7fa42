/*
 * Answers with the champions of four contests, taken from the top three rows of their
 * leaderboards. The first row is shown as the current champion and the next two as former ones.
 * What a score consists of is not stored but worked out from the score itself, so repeated
 * requests agree while the boards and teams stay the same.
 */
import type { Champion } from '../../src/fyn/api/endpoints/boards.ts';
import type { ItemId } from '../../src/fyn/api/records.ts';
import { game } from '../game/service.ts';
import { itemNamed } from '../items/catalogue.ts';
import { players } from '../people/player.ts';
import type { World } from '../server/world.ts';
import { BOARD, leaders } from './boards.ts';

/** The current and former champions of the contests. */

const CONTESTS = {
  teamFarming: BOARD.team,
  teamFishing: BOARD.teamFishing,
  topFisher: BOARD.fisher,
  topCatch: BOARD.catch,
};
/** For how many weeks the current champion and the former ones have held the title. */
const WEEKS = [1, 3, 2];

/** Returns how much each member has contributed to the team's score. For fishing, it also returns their catches. */
function shares(world: World, teamId: string, score: number, name: string): Champion['popupDetails'] {
  const members = [...players(world).values()].filter(({ profile }) => profile.guildId === teamId);
  // The sum 1 + 2 + … + n, so that shares fall evenly: with three members it is 6, and a score of
  // 600 splits into 300, 200 and 100. Rounding can make the total differ slightly.
  const parts = (members.length * (members.length + 1)) / 2;
  return members.map(({ userId }, i) => {
    const share = Math.round((score * (members.length - i)) / parts);
    return { id: userId, score: share, catches: name === 'teamFishing' ? haul(share) : undefined };
  });
}

function catches(name: string, score: number): Champion['display'] {
  if (name === 'topCatch') return { itemId: itemNamed('Shark').itemId };
  if (name !== 'topFisher') return undefined;
  return haul(score);
}

function haul(total: number): { itemId: ItemId; weight: number }[] {
  // Only the first half is rounded and the second is the rest, so both add up to the total: 7
  // gives 4 and 3.
  const weight = Math.round(total / 2);
  return [
    { itemId: itemNamed('Shark').itemId, weight },
    { itemId: itemNamed('Squid').itemId, weight: total - weight },
  ];
}

game.on('GET', '/1/hof', ({ world }) =>
  Object.fromEntries(
    Object.entries(CONTESTS).map(([name, board]) => {
      const isTeam = name.startsWith('team');
      const champions = leaders(world, board, WEEKS.length).map(
        ({ u, s }, i): Champion => ({
          id: u,
          score: s,
          numWeeks: WEEKS[i] ?? 1,
          display: catches(name, s),
          popupDetails: isTeam ? shares(world, u, s, name) : undefined,
        }),
      );
      // Both are lists, and both are empty if the board has no scores.
      return [name, { cur: champions.slice(0, 1), prev: champions.slice(1) }];
    }),
  ),
);
