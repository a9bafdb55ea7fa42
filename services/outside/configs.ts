import type { GameConfig, ProfileConfig } from '../../src/vod/records.ts';
import { MASCOT } from '../people/initialPlayers.ts';
import { note } from '../server/notes.ts';
import { network } from '../server/router.ts';
import { stateOf, type World } from '../server/world.ts';

/** The configuration of the clients and games. */

/** All screens of the game are enabled. */
const FYN: GameConfig = {
  url: '/fyn5/',
  title: 'Furrowfen',
  wallet: 1,
  disableIab: 0,
  disablePaypal: 0,
  rows: 5,
  cols: 4,
  guild: 1,
  tlb: 1,
  fish: 1,
  fishingLevel: 1,
  perk: 1,
  beta: 1,
  imgServer: '/images',
  nlUrl: '/sa/FYN/news/',
  mhLoginUrl: '/mh/login',
  candyId: MASCOT,
  auctionLevel: {},
  // Pairs: a goal for the team in billions of barn bucks, and its reward in crop coins.
  teamq: [10, 100, 25, 250],
  teamf: [500, 300, 100],
  xp: { teamq: [10, 5], farm: [30, 20, 10], fish: [30, 20, 10] },
};

network.on('GET', '/1/profileconfigs', (): ProfileConfig => ({ rootUrl: '' }));
network.on('GET', '/1/carrierconfigs', () => ({}));
network.on('GET', '/1/carrierconfigs/:carrier', () => ({}));
network.on('GET', '/1/carrierList', () => []);
/** Tests can disable screens. */
export const gameConfig = stateOf((_: World): GameConfig => ({ ...FYN }));

network.on('GET', '/1/gameconfigs', ({ world }) => ({ fyn: gameConfig(world) }));
network.on('GET', '/1/gameconfigs/fyn', ({ world }) => gameConfig(world));

network.on('POST', '/1/bugs', ({ world, body }) => {
  note(world, 'bugs', body);
  return {};
});
network.on('POST', '/1/debug/:id', () => ({}));
