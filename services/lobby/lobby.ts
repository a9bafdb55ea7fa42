/*
 * Holds the games of a world in memory and passes messages between their players. A game comes
 * into being in `make`, either for invited users or for two strangers who asked for the same name,
 * and later players enter through `join`. Requests that act inside a game go through `playing`
 * first, which refuses those who are not members. Notices and chat then run through `sendToGame`,
 * which also renews the game's `lastAccess`, and end in `sendToPlayer`.
 */
import type { GameRecord, Partner, TubeMessage } from '../../src/vod/records.ts';
import { invitations } from '../people/invitations.ts';
import { type Player, players } from '../people/player.ts';
import { send } from '../people/sessions.ts';
import {
  bodyFields,
  type Call,
  currentPlayer,
  fields,
  found,
  HttpError,
  ids,
  network,
  requireOwner,
  social,
  text,
} from '../server/router.ts';
import { newId, remember } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';

/** Multiplayer games of this family of games: finding one, chatting in it, leaving it. */

type Game = GameRecord & { users: string[] };

/**
 * The key is the `gameId`, so a game that is deleted here is gone for lookups, invitations and
 * partner lists alike.
 */
const games = stateOf((_: World) => new Map<string, Game>());
/** The player who is waiting for an opponent, by game. */
const waitingPlayers = stateOf((_: World) => new Map<string, Player>());
/** How often a player has played each game. */
const played = stateOf((_: Player) => new Map<string, number>());

network.on('POST', '/1/games', (call) => {
  const { userId } = currentPlayer(call);
  const { game, users } = bodyFields(call);
  // Ids that belong to no player of this world are dropped, and a missing or malformed list counts
  // as empty. The creator need not be listed, since `make` adds them.
  const invited = (Array.isArray(users) ? users : []).filter((id) => players(call.world).has(id));
  return make(call.world, text(game), userId, invited);
});
// Unknown ids are left out of the answer instead of failing the whole request.
network.on('GET', '/1/games/:ids', ({ world, params }) =>
  Object.fromEntries(
    ids(params.ids).flatMap((id) => (games(world).has(id) ? [[id, games(world).get(id)]] : [])),
  ),
);
/** Opens a game to strangers, or closes it. */
network.on('POST', '/1/games/:id', (call) => {
  const { game, player } = playing(call);
  game.queue = bodyFields(call).queue ? 1 : 0;
  sendToGame(game, player, { queue: game.queue });
  return game;
});
network.on('POST', '/1/games/:id/messages', (call) => sendFromPlayer(call));
network.on('POST', '/1/games/:id/messages/:to', (call) => sendFromPlayer(call, ids(call.params.to)));

/** Joins an open game. Without one, the first player waits for a second. */
social.on('POST', '/games/:name', (call) => {
  const player = currentPlayer(call);
  const { world } = call;
  const { name } = call.params;
  // Games that the player is already in are skipped, so asking again looks for another game
  // instead of returning the current one.
  const open = [...games(world).values()].find(
    ({ game, queue, users }) => game === name && queue && !users.includes(player.userId),
  );
  if (open) return join(open, player);
  const first = waitingPlayers(world).get(name);
  // A player who asks twice stays in the waiting place and gets the 202 again, rather than being
  // paired with themselves.
  if (first && first !== player) {
    // The place is cleared before the game is made. Otherwise a third player would be matched with
    // someone who already has an opponent.
    waitingPlayers(world).delete(name);
    return make(world, name, player.userId, [first.userId]);
  }
  waitingPlayers(world).set(name, player);
  throw new HttpError(202, 'No other player has joined yet.');
});
social.on('DELETE', '/games/:name/:id/users/:users', (call) => {
  const { game, player } = playing(call);
  const leaving = ids(call.params.users);
  const kicked = leaving.filter((id) => id !== player.userId);
  // The kick must go out before the list changes, because `sendToGame` skips ids that are not in
  // `game.users`. With users a, b and c, when a removes b, b gets the kick here, and afterwards
  // only c gets the `uninvite`. Players who remove just themselves cause no kick.
  sendToGame(game, player, { kick: 1 }, kicked);
  game.users = game.users.filter((id) => !leaving.includes(id));
  sendToGame(game, player, { uninvite: leaving });
  // The game is dropped with its last user.
  if (!game.users.length) games(call.world).delete(game.gameId);
  return {};
});
social.on('GET', '/icodes/:name/:code', (call) => {
  const { gameId } = fields(invitations(call.world).get(call.params.code)?.data);
  const game = games(call.world).get(text(gameId));
  if (!game) throw new HttpError(404, 'Sorry, the invite has expired.');
  return join(game, currentPlayer(call));
});

// There is one entry per partner and game, so somebody who shares two games with the player
// appears twice.
network.on('GET', '/1/gamebuds/:id', ({ world, params: { id } }): Partner[] =>
  [...games(world).values()]
    .filter(({ users }) => users.includes(id))
    .flatMap(({ game, users }) => users.filter((other) => other !== id).map((userId) => ({ userId, game }))),
);
network.on('POST', '/1/gamesplayed/:owner', (call) => {
  const mine = played(requireOwner(call));
  const game = text(bodyFields(call).game);
  mine.set(game, (mine.get(game) ?? 0) + 1);
  return {};
});
network.on('GET', '/1/gamesplayed/:id', ({ world, params }) =>
  [...played(found(players(world).get(params.id)))].map(([game, times]) => ({ game, played: times })),
);
/** The local games have no winners. */
network.on('GET', '/1/gamestats/:game/:id', ({ world, params: { game, id } }) => ({
  win: 0,
  loss: 0,
  tie: 0,
  played: played(found(players(world).get(id))).get(game) ?? 0,
}));
network.on('GET', '/1/scores/:owner/:game', (call) => {
  requireOwner(call);
  return {};
});
network.on('GET', '/1/flags/:ids/enable', ({ params }) =>
  Object.fromEntries(ids(params.ids).map((id) => [id, 0])),
);

/**
 * The set removes duplicates, so a creator who is also among the others is entered once, in first
 * place. New games start with `queue` 0 and are closed to strangers. The others are told about the
 * game, while the creator gets it as the return value.
 */
function make(world: World, name: string, userId: string, others: string[]): Game {
  const users = [...new Set([userId, ...others])];
  const game: Game = { gameId: newId(), game: name, users, queue: 0, lastAccess: world.date() };
  remember(games(world), game, game.gameId);
  for (const id of users) if (id !== userId) sendToPlayer(world, id, { userId, gameId: game.gameId, game });
  return game;
}

/**
 * Joining twice is harmless: the second call returns the game without adding the player or sending
 * another notice.
 */
function join(game: Game, player: Player): Game {
  if (!game.users.includes(player.userId)) {
    game.users.push(player.userId);
    sendToGame(game, player, { invite: [player.userId] });
  }
  return game;
}

/** Returns a game and the player who sent the request. Refuses players who are no longer in the game. */
function playing(call: Call<{ id: string }>): { game: Game; player: Player } {
  const player = currentPlayer(call);
  const game = games(call.world).get(call.params.id);
  if (!game) throw new HttpError(404, 'Sorry, the game has expired and no longer exists.');
  if (!game.users.includes(player.userId)) throw new HttpError(403, 'You have been removed from the game.');
  return { game, player };
}

function sendFromPlayer(call: Call<{ id: string }>, to?: string[]): TubeMessage {
  const { game, player } = playing(call);
  return sendToGame(game, player, bodyFields(call), to);
}

/** Sends a message to the other players in a game, or to some of them. */
function sendToGame(game: Game, { world, userId }: Player, msg: object, to = game.users): TubeMessage {
  // This time is renewed even if nobody receives the message, and it is also the `created` time in
  // the answer.
  game.lastAccess = world.date();
  const message = { msgId: newId(), userId, gameId: game.gameId, msg: { ...msg } };
  // Recipients who are not in the game are skipped silently, and senders do not get their own
  // message back. They see it only as the return value.
  for (const id of to) if (id !== userId && game.users.includes(id)) sendToPlayer(world, id, message);
  return { ...message, created: game.lastAccess };
}

/**
 * Ids without a player in this world are ignored.
 */
function sendToPlayer(world: World, id: string, message: Partial<TubeMessage>): void {
  const player = players(world).get(id);
  if (player) send(player, message);
}
