/*
 * Serves the settings of the game, lists of languages and countries, and the texts, and runs the
 * lobby's games. Settings are constants, and texts are read from JSON files once and then kept in
 * memory. Lobby games live in world.games: one request creates a game and notifies those invited,
 * others read it, change its queue or pass messages among its users. Messages leave through
 * notify, which hands them to send.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { GameConfig } from '../src/vod/records.ts';
import { newId } from './player.ts';
import { ids, me, on, Refusal, record, text } from './router.ts';
import { send } from './tube.ts';
import type { World } from './world.ts';

/** How games and clients are set up, their texts, and the lobby's games. */

/** Every screen of the game is open. */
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
  auctionLevel: {},
  teamq: [10, 100, 25, 250],
  teamf: [500, 300, 100],
  xp: { teamq: [10, 5], farm: [30, 20, 10], fish: [30, 20, 10] },
};

/**
 * Depends on the working directory, so the process has to start in the folder that contains
 * services.
 */
const FOLDER = join(process.cwd(), 'services/dictionaries');

const LANGUAGES = [
  { symbol: 'en', name: 'English' },
  { symbol: 'ar', name: 'العربية' },
];

const COUNTRIES = [
  ['AU', 'Australia', '61'],
  ['AT', 'Austria', '43'],
  ['BR', 'Brazil', '55'],
  ['CA', 'Canada', '1'],
  ['EG', 'Egypt', '20'],
  ['FR', 'France', '33'],
  ['DE', 'Germany', '49'],
  ['IN', 'India', '91'],
  ['JP', 'Japan', '81'],
  ['MX', 'Mexico', '52'],
  ['NL', 'Netherlands', '31'],
  ['ES', 'Spain', '34'],
  ['CH', 'Switzerland', '41'],
  ['GB', 'United Kingdom', '44'],
  ['US', 'United States', '1'],
].map(([countryAbbr, countryName, countryCode]) => ({ countryAbbr, countryName, countryCode }));

on('GET', '/1/profileconfigs', () => ({ rootUrl: '' }));
on('GET', '/1/carrierconfigs', () => ({}));
on('GET', '/1/carrierconfigs/*', () => ({}));
on('GET', '/1/carrierList', () => []);
on('GET', '/1/gameconfigs', () => ({ fyn: FYN }));
on('GET', '/1/gameconfigs/fyn', () => FYN);
on('GET', '/1/languages', () => LANGUAGES);
on('GET', '/1/countries', () => COUNTRIES);

/** Without "merge=0", what a language has no words for comes in English. */
on('GET', '/gc/kp/1/dictionaries/*/*', ({ parts: [game = '', language = ''], query }) => {
  const own = dictionary(game, language);
  // The language's own texts come last and win over the English ones.
  return query.get('merge') === '0' ? own : { ...dictionary(game, 'en'), ...own };
});

on('POST', '/1/bugs', ({ world, body }) => {
  world.bugs.push(body);
  return {};
});

on('GET', '/1/gamestats/*/*', () => ({ win: 0, loss: 0, tie: 0, played: 0 }));
on('GET', '/1/gamesplayed/*', () => []);
on('POST', '/1/gamesplayed/*', () => ({}));
on('GET', '/1/scores/*/*', () => ({}));

on('POST', '/1/games', (call) => {
  const { userId } = me(call);
  const { game, users } = record(call);
  // A missing or malformed list of users makes a game with its creator alone.
  const invited = Array.isArray(users) ? users.map(text) : [];
  const made = { gameId: newId(), game: text(game), users: [userId, ...invited], queue: 0 as const };
  call.world.games.set(made.gameId, made);
  for (const id of invited) notify(call.world, id, { userId, gameId: made.gameId, game: made });
  return made;
});
// The reply maps each id to its game and leaves out unknown ids, so it can be empty.
on('GET', '/1/games/*', ({ world, parts }) =>
  Object.fromEntries(ids(parts[0]).flatMap((id) => (world.games.has(id) ? [[id, world.games.get(id)]] : []))),
);
on('POST', '/1/games/*', ({ world, parts, ...call }) => {
  const game = world.games.get(parts[0] ?? '');
  if (!game) throw new Refusal(404, 'Game does not exist');
  // Changes the stored game in place. Any truthy queue becomes 1, and a missing one becomes 0.
  return Object.assign(game, { queue: record({ world, parts, ...call }).queue ? 1 : 0 });
});
on('POST', '/1/games/*/messages', (call) => tell(call.world, me(call).userId, call.parts, call.body));
on('POST', '/1/games/*/messages/*', (call) => tell(call.world, me(call).userId, call.parts, call.body));

function tell(world: World, userId: string, [gameId = '', to]: string[], msg: unknown): object {
  // Named recipients take precedence over the game's users. Without them an unknown game has no
  // recipients, yet the sender still gets a normal reply.
  const users = to ? ids(to) : (world.games.get(gameId)?.users ?? []);
  // The spread copies the fields of the message, and a missing body gives an empty msg.
  const content = { userId, gameId, msg: { ...(msg as object) } };
  for (const id of users) if (id !== userId) notify(world, id, content);
  return { msgId: newId(), created: world.date(), ...content };
}

function notify(world: World, id: string, content: Parameters<typeof send>[2]): void {
  const player = world.players.get(id);
  // Ids that belong to no player are skipped, so one wrong id does not stop the message to the
  // others.
  if (player) send(world, player, content);
}

/**
 * Filled on first use and not cleared here, so an edited file shows only after a restart. The
 * empty result for a missing file is kept too.
 */
const dictionaries = new Map<string, object>();

/** The texts of a game in a language, from the file that is named after both. */
function dictionary(game: string, language: string): object {
  const name = `${game}.${language}`;
  // Both parts come from the request's path and end up in a file name. A name like "fyn.pt-BR"
  // passes, while one with a slash or a second dot gets no texts and reaches neither the cache nor
  // the disk.
  if (!/^\w+\.[\w-]+$/.test(name)) return {};
  const known = dictionaries.get(name);
  if (known) return known;
  const texts = read(name);
  dictionaries.set(name, texts);
  return texts;
}

function read(name: string): object {
  try {
    return JSON.parse(readFileSync(join(FOLDER, `${name}.json`), 'utf8'));
  } catch (error) {
    // Only a missing file counts as a language without texts. Other errors, such as broken JSON,
    // go to the caller before anything is cached, so the next request reads the file again.
    if (error instanceof Error && 'code' in error && error.code === 'ENOENT') return {};
    throw error;
  }
}
