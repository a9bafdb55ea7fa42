import { forceIntoBarn } from '../barn/barn.ts';
import { game } from '../game/service.ts';
import { levelOf } from '../goals/trophies.ts';
import { itemNamed } from '../items/catalogue.ts';
import type { Player } from '../people/player.ts';
import { bodyFields, currentPlayer, found, HttpError } from '../server/router.ts';
import { DAY } from '../server/values.ts';
import { stateOf } from '../server/world.ts';

/**
 * The daily marathon of the sister game, whose prizes are paid out here. Every player has taken part in two earlier
 * ones: third in one, and without a prize in the other.
 */

const LONG_AGO = 1_577_836_800_000;
/** The prizes by the last rank that receives them, counted from 0. */
const REWARDS = { 0: 'UberFeed', 4: 'SuperFeed' } as const;

const prizes = (key: string): object[] => [{ itemId: itemNamed(key).itemId, count: 5 }];

const marathon = stateOf((_: Player) => ({
  prevEvents: [
    { eId: 'first', date: LONG_AGO, rank: 2, total: 40, claimed: 0 },
    { eId: 'second', date: LONG_AGO + DAY, rank: 11, total: 40, claimed: 0 },
  ],
}));

game.on('GET', '/1/mhmarathon/info', () => ({
  rewards: Object.fromEntries(Object.entries(REWARDS).map(([place, key]) => [place, prizes(key)])),
  req: { minFYNLevel: 1, minNumCats: 2 },
}));
game.on('GET', '/1/user/mhmarathon', (call) => {
  const player = currentPlayer(call);
  const { prevEvents } = marathon(player);
  const curEventEndTime = (Math.floor(call.world.now() / DAY) + 1) * DAY;
  return { curEventEndTime, curRank: 6, FYNLvl: levelOf(player), numCats: 3, prevEvents };
});
game.on('POST', '/1/user/mhmarathon', (call) => {
  const player = currentPlayer(call);
  const event = found(marathon(player).prevEvents.find(({ eId }) => eId === bodyFields(call).eid));
  if (event.claimed)
    throw new HttpError(406, 'You have already received this prize.', { stringKey: 'bodyInvalidSelection' });
  forceIntoBarn(player, itemNamed(REWARDS[4]).itemId, 5);
  event.claimed = 1;
  return {};
});
