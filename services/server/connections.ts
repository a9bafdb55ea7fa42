import type { IncomingMessage } from 'node:http';
import type { Socket } from 'node:net';
import { stateOf, type World } from './world.ts';

/** Simulates connection failures between a world and its players. */

interface Cut {
  /**
   * The method and path of a request, or a part of them, such as "PUT /fynapi/1/user". The cut follows the next
   * matching request.
   */
  path: string;
  /** Duration in milliseconds. */
  span: number;
}

const lines = stateOf((_: World) => ({ cuts: [] as Cut[], downUntil: 0 }));
/** All open connections, with the world that each one last accessed. */
const open = new Map<Socket, World | undefined>();

/** Accepts a connection. While the line is down, closes it without a response and returns false. */
export function acceptConnection(world: World, { socket }: IncomingMessage): boolean {
  if (Date.now() < lines(world).downUntil) {
    socket.destroy();
    return false;
  }
  if (!open.has(socket)) socket.once('close', () => open.delete(socket));
  open.set(socket, world);
  return true;
}

/** Exempts a connection from cuts. Used for the requests with which tests control the services. */
export function exemptFromCuts({ socket }: IncomingMessage): void {
  if (open.has(socket)) open.set(socket, undefined);
}

/** Closes all connections immediately, including those with pending requests, and refuses new ones for a while. */
export function cut(world: World, span: number): void {
  lines(world).downUntil = Date.now() + span;
  for (const [socket, other] of open) if (other === world) socket.destroy();
}

export const cutAfter = (world: World, next: Cut): unknown => lines(world).cuts.push(next);

/**
 * Cuts the connections if a cut was set up for this request. Called after it was processed, before its response is
 * sent.
 */
export function cutIfOrdered(world: World, request: string): void {
  const { cuts } = lines(world);
  const due = cuts.findIndex(({ path }) => request.includes(path));
  for (const { span } of due < 0 ? [] : cuts.splice(due, 1)) cut(world, span);
}
