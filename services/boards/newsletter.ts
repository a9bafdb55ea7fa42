/*
 * Serves the newsletter as JSON: one route lists the file names of recent weeks, the other returns
 * the leaders of five boards and two fixed item prices. The helpers differ only in the ID field
 * that a row gets, for a player or a team.
 */
import { itemNamed } from '../items/catalogue.ts';
import { found, network } from '../server/router.ts';
import type { World } from '../server/world.ts';
import { BOARD, lastWeeks, leaders } from './boards.ts';

/** The best players and teams of each week. Each week has its own file. */

const WEEKS = 3;

const players = (world: World, board: number) =>
  leaders(world, board, 3).map(({ u, s }) => ({ gamesId: u, score: s }));
const teams = (world: World, board: number) =>
  leaders(world, board, 3).map(({ u, s }) => ({ guildId: u, score: s }));

network.on('GET', '/sa/FYN/news/master.json', ({ world }) =>
  lastWeeks(world, WEEKS).map((week) => `${week}.json`),
);
network.on('GET', '/sa/FYN/news/:week', ({ world, params }) => {
  // The list behind master.json also decides which names are valid here. The week selects nothing
  // else: the rankings are read from the world on request.
  found(lastWeeks(world, WEEKS).find((week) => `${week}.json` === params.week));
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
