import { found, network } from '../ground/router.ts';
import { DAY } from '../ground/values.ts';
import type { World } from '../ground/world.ts';
import { itemNamed } from '../items/catalogue.ts';
import { BOARD, leaders } from './boards.ts';

/** Who was best in each week, as one file a week. */

const WEEKS = 3;

/** The Mondays of the last weeks, the latest first. */
function weeks(world: World): string[] {
  const today = Math.floor(world.now() / DAY);
  // The first of all days was a Thursday.
  const monday = today - ((today + 3) % 7);
  return Array.from({ length: WEEKS }, (_, i) =>
    new Date((monday - 7 * i) * DAY).toISOString().slice(0, 10).replaceAll('-', ''),
  );
}

const players = (world: World, board: number) =>
  leaders(world, board, 3).map(({ u, s }) => ({ gamesId: u, score: s }));
const teams = (world: World, board: number) =>
  leaders(world, board, 3).map(({ u, s }) => ({ guildId: u, score: s }));

network.on('GET', '/sa/FYN/news/master.json', ({ world }) => weeks(world).map((week) => `${week}.json`));
network.on('GET', '/sa/FYN/news/:week', ({ world, params }) => {
  found(weeks(world).find((week) => `${week}.json` === params.week));
  return {
    top3FishingTeams: teams(world, BOARD.teamFishing),
    top3TopFishers: players(world, BOARD.fisher),
    top3TopCatchers: players(world, BOARD.catch),
    top3Levels: players(world, BOARD.level),
    top3FarmingTeams: teams(world, BOARD.team),
    top5AuctionTrades: ['GoldenCorn', 'MagicWand'].map((key) => ({
      itemId: itemNamed(key).itemId,
      avgPriceVC: 4,
      avgPriceBBS: 60,
    })),
  };
});
