import type { GameRecord, Partner, TubeMessage } from '../src/vod/records.ts';
import type { Player } from './player.ts';
import { type Call, fields, found, ids, me, on, own, Refusal, record, text } from './router.ts';
import { newId, remember } from './values.ts';
import type { World } from './world.ts';

/** Games that players of the family play together: finding one, talking in it, leaving it. */

export type Game = GameRecord & { users: string[] };

on('POST', '/1/games', (call) => {
  const { userId } = me(call);
  const { game, users } = record(call);
  const invited = (Array.isArray(users) ? users : []).filter((id) => call.world.players.has(id));
  return make(call.world, text(game), userId, invited);
});
on('GET', '/1/games/*', ({ world, parts }) =>
  Object.fromEntries(ids(parts[0]).flatMap((id) => (world.games.has(id) ? [[id, world.games.get(id)]] : []))),
);
/** Opens a game to strangers, or closes it. */
on('POST', '/1/games/*', (call) => {
  const { game, player } = playing(call, call.parts[0]);
  game.queue = record(call).queue ? 1 : 0;
  tell(call.world, game, player, { queue: game.queue });
  return game;
});
on('POST', '/1/games/*/messages', talk);
on('POST', '/1/games/*/messages/*', talk);

/** Finds a game that is open. The first to ask waits for the second. */
on('POST', '/gc/kp/1/games/*', (call) => {
  const player = me(call);
  const { world } = call;
  const name = call.parts[0] ?? '';
  const open = [...world.games.values()].find(
    ({ game, queue, users }) => game === name && queue && !users.includes(player.userId),
  );
  if (open) return join(world, open, player);
  const first = world.lounge.get(name);
  if (first && first !== player) {
    world.lounge.delete(name);
    return make(world, name, player.userId, [first.userId]);
  }
  world.lounge.set(name, player);
  throw new Refusal(202, 'Nobody is there to play with yet.');
});
on('DELETE', '/gc/kp/1/games/*/*/users/*', (call) => {
  const { game, player } = playing(call, call.parts[1]);
  const leaving = ids(call.parts[2]);
  const kicked = leaving.filter((id) => id !== player.userId);
  tell(call.world, game, player, { kick: 1 }, kicked);
  game.users = game.users.filter((id) => !leaving.includes(id));
  tell(call.world, game, player, { uninvite: leaving });
  if (!game.users.length) call.world.games.delete(game.gameId);
  return {};
});
on('GET', '/gc/kp/1/icodes/*/*', (call) => {
  const { gameId } = fields(call.world.icodes.get(call.parts[1] ?? '')?.data);
  const game = call.world.games.get(text(gameId));
  if (!game) throw new Refusal(404, 'Sorry, the invite has expired.');
  return join(call.world, game, me(call));
});

on('GET', '/1/gamebuds/*', ({ world, parts: [id = ''] }): Partner[] =>
  [...world.games.values()]
    .filter(({ users }) => users.includes(id))
    .flatMap(({ game, users }) => users.filter((other) => other !== id).map((userId) => ({ userId, game }))),
);
on('POST', '/1/gamesplayed/*', (call) => {
  const { played } = own(call);
  const game = text(record(call).game);
  played.set(game, (played.get(game) ?? 0) + 1);
  return {};
});
on('GET', '/1/gamesplayed/*', ({ world, parts }) =>
  [...found(world.players.get(parts[0] ?? '')).played].map(([game, played]) => ({ game, played })),
);
/** No game here has winners yet. */
on('GET', '/1/gamestats/*/*', ({ world, parts: [game = '', id = ''] }) => ({
  win: 0,
  loss: 0,
  tie: 0,
  played: found(world.players.get(id)).played.get(game) ?? 0,
}));
on('GET', '/1/scores/*/*', (call) => {
  own(call);
  return {};
});
on('GET', '/1/flags/*/enable', ({ parts }) => Object.fromEntries(ids(parts[0]).map((id) => [id, 0])));

function make(world: World, name: string, userId: string, others: string[]): Game {
  const users = [...new Set([userId, ...others])];
  const game: Game = { gameId: newId(), game: name, users, queue: 0, lastAccess: world.date() };
  remember(world.games, game, game.gameId);
  for (const id of users) if (id !== userId) send(world, id, { userId, gameId: game.gameId, game });
  return game;
}

function join(world: World, game: Game, player: Player): Game {
  if (!game.users.includes(player.userId)) {
    game.users.push(player.userId);
    tell(world, game, player, { invite: [player.userId] });
  }
  return game;
}

/** A game, and the player who asks, if still in it. */
function playing(call: Call, gameId: string | undefined): { game: Game; player: Player } {
  const player = me(call);
  const game = call.world.games.get(gameId ?? '');
  if (!game) throw new Refusal(404, 'Sorry, the game has expired and no longer exists.');
  if (!game.users.includes(player.userId)) throw new Refusal(403, 'You have been removed from the game.');
  return { game, player };
}

function talk(call: Call): TubeMessage {
  const { game, player } = playing(call, call.parts[0]);
  const to = call.parts[1] === undefined ? undefined : ids(call.parts[1]);
  return tell(call.world, game, player, record(call), to);
}

/** Says something to the others in a game, or to some of them. */
function tell(world: World, game: Game, { userId }: Player, msg: object, to = game.users): TubeMessage {
  game.lastAccess = world.date();
  const message = { msgId: newId(), userId, gameId: game.gameId, msg: { ...msg } };
  for (const id of to) if (id !== userId && game.users.includes(id)) send(world, id, message);
  return { ...message, created: game.lastAccess };
}

function send(world: World, id: string, message: Partial<TubeMessage>): void {
  const player = world.players.get(id);
  if (player) world.send(player, message);
}
