/*
 * Turns the points of a team into levels and lets the lead spend these on perks. teamLevel works
 * out the level anew from the points, and the upgrades made so far are summed from the stored
 * progress, so an upgrade deducts no points. It needs a level that is not yet spent and a perk
 * below its maximum.
 */
import type { TeamRecord } from '../../src/vod/records.ts';
import { game } from '../game/service.ts';
import { bodyFields, currentPlayer, found, HttpError, text } from '../server/router.ts';
import { stateOf } from '../server/world.ts';
import { teamOf } from './teams.ts';

/** The perks of a team. Each level of the team allows one more upgrade. */

const PERKS: Record<string, { maxLevel: number; reward: { opBy: number } }> = {
  farming: { maxLevel: 10, reward: { opBy: 1 } },
  fishing: { maxLevel: 10, reward: { opBy: 1 } },
  growing: { maxLevel: 5, reward: { opBy: 2 } },
};
const POINTS_FOR_GIFTS = 50;

const progress = stateOf((_: TeamRecord): Record<string, { level: number }> => ({}));

/** The cost of the levels: the first 10 cost 10 points each, the next 10 cost 25 points each, and so on. */
const STEPS: [count: number, points: number][] = [
  [10, 10],
  [10, 25],
  [30, 50],
  [50, 100],
];
function teamLevel(points: number): number {
  let level = 0;
  let left = points;
  // With 200 points, the first step takes 100 for 10 levels and the second takes 100 for 4, which
  // gives level 14.
  for (const [count, step] of STEPS) {
    const taken = Math.min(Math.floor(left / step), count);
    level += taken;
    left -= taken * step;
    if (taken < count) return level;
  }
  // Reached with 6850 points or more, at level 60. From there each level costs 200, so 7250 points
  // give level 62.
  return level + Math.floor(left / 200);
}

game.on('GET', '/1/team/perqs', () => ({ OnTeamLevelUp: PERKS }));
game.on('GET', '/1/team/profile', (call) => {
  const team = found(teamOf(currentPlayer(call)));
  const points = team.points ?? 0;
  // 130 points give level 2, with 30 points towards the next.
  const gift = { level: Math.floor(points / POINTS_FOR_GIFTS), points: points % POINTS_FOR_GIFTS };
  return { gift: { ...gift, ptsReq: POINTS_FOR_GIFTS, lvlUp: 1 }, progress: progress(team) };
});
game.on('POST', '/1/team/perqs', (call) => {
  const player = currentPlayer(call);
  const team = found(teamOf(player));
  const perk = text(bodyFields(call).perqId);
  if (!team.members[player.userId]?.admin) throw new HttpError(403, 'Only the lead can do this.');
  if (!Object.hasOwn(PERKS, perk)) throw new HttpError(404, 'Not found');
  const mine = progress(team);
  const spent = Object.values(mine).reduce((sum, { level }) => sum + level, 0);
  const level = mine[perk]?.level ?? 0;
  if (spent >= teamLevel(team.points ?? 0) || level >= (PERKS[perk]?.maxLevel ?? 0)) {
    throw new HttpError(406, 'The level of the team is too low.', { stringKey: 'labelLocked' });
  }
  mine[perk] = { level: level + 1 };
  return { progress: mine };
});
