/*
 * Attaches a socket.io server to the page server and carries the derby traffic. A connection is
 * first put to `acceptConnection` as an HTTP request, then registered for its world, and joins a
 * derby once its `auth` event names a session and a derby. From then on each `func` event is one
 * attempt to play a card, and its result goes back under the same id. Other derby messages reach
 * the client through the connection object that the derby holds.
 */
import type { IncomingMessage, Server as WebServer } from 'node:http';
import type { Http2SecureServer } from 'node:http2';
import { Server, type Socket } from 'socket.io';
import type { DerbyError, DerbyMessage } from '../../src/fyn/api/derbyRecords.ts';
import { sessionOf } from '../people/sessions.ts';
import { acceptConnection, cutIfOrdered } from '../server/connections.ts';
import { fields, text } from '../server/router.ts';
import { stateOf, type World } from '../server/world.ts';
import { play } from './cards.ts';
import { type Derby, type DerbyConnection, derbies, fisherOf, roundFor } from './derby.ts';
import { SOCKET_SERVER } from './waitingRoom.ts';

/** The socket server of the derbies. Each connection belongs to one player and one derby. */

/** The open sockets of a world. */
const sockets = stateOf((_: World) => new Set<Socket>());

const PATH = `/derby/${SOCKET_SERVER.port}/socket.io`;

export function serveDerbies(
  server: WebServer | Http2SecureServer,
  worldOf: (request: IncomingMessage) => World,
): Server {
  // The page server has sockets of its own, which must stay open.
  const io = new Server(server as WebServer, {
    path: PATH,
    // The first argument of `decide` is an error and the second the verdict, so a refusal is
    // expressed by the result of `acceptConnection` alone.
    allowRequest: (request, decide) => decide(null, acceptConnection(worldOf(request), request)),
    destroyUpgrade: false,
    serveClient: false,
  });
  // A client can switch from HTTP requests to a WebSocket, which is a new connection.
  server.prependListener('upgrade', (request: IncomingMessage) =>
    acceptConnection(worldOf(request), request),
  );
  io.on('connection', (socket) => {
    const world = worldOf(socket.request);
    sockets(world).add(socket);
    socket.on('disconnect', () => sockets(world).delete(socket));
    // With `once`, a socket has a single attempt: after a refusal it stays open, but a second
    // `auth` is ignored and the client must connect again.
    socket.once('auth', (given: unknown) => admit(world, socket, fields(given)));
  });
  return io;
}

export function closeSockets(world: World): void {
  // Disconnecting removes the socket from this same set during the loop, which a JavaScript `Set`
  // allows. The argument `true` closes the underlying connection and not just the namespace.
  for (const socket of sockets(world)) socket.disconnect(true);
}

function admit(world: World, socket: Socket, { apiKey, derbyId }: Record<string, unknown>): void {
  // Due events come first, so the session and the derby are looked up in their state at this
  // moment.
  world.runDueEvents();
  const player = sessionOf(world, text(apiKey))?.player;
  const derby = derbies(world).get(text(derbyId));
  const refuse = (error: DerbyError) => socket.emit('err', error);
  if (!player) {
    return void refuse({
      name: 'NotAuthorized',
      status: 401,
      stringKey: 'errorNotAuthorized',
      message: 'Please sign in.',
    });
  }
  // An unknown id and a derby without a round get the same answer.
  if (!derby?.round) {
    return void refuse({
      name: 'GameClosed',
      status: 531,
      stringKey: 'errorDerbyClosed',
      message: 'This derby is over.',
    });
  }
  // Nothing here requires the player to take part, so spectators get a connection too, and
  // `answer` turns their cards down.
  const connection: DerbyConnection = {
    player,
    send: (message: DerbyMessage) => socket.emit('msg', message),
  };
  derby.connections.add(connection);
  socket.on('disconnect', () => derby.connections.delete(connection));
  socket.on('func', (request: unknown) => {
    world.runDueEvents();
    const { id, body } = fields(request);
    const result = answer(derby, connection, fields(body));
    cutIfOrdered(world, PATH);
    socket.emit('func', { id, body: result });
  });
  socket.emit('authenticated');
  connection.send({ derbyRoundUpdate: 1, data: roundFor(derby, player) });
}

function answer(
  derby: Derby,
  { player }: DerbyConnection,
  { cardId, targets }: Record<string, unknown>,
): DerbyMessage {
  const fisher = fisherOf(derby, player);
  // Only the first target counts. Without an array, `target` is undefined.
  const [target] = Array.isArray(targets) ? targets : [];
  const card = Number(cardId);
  const data = fisher
    ? play(derby, fisher, card, text(target))
    : { error: { stringKey: 'bodyInvalidSelection', message: 'You are only watching.' }, cardId: card };
  return { derbyAction: 1, data };
}
