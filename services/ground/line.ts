import type { IncomingMessage } from 'node:http';
import type { Socket } from 'node:net';
import { stateOf, type World } from './world.ts';

/** The line between a world and its players. A test can cut it. */

interface Cut {
  /** It waits until a request has been carried out that contains this, such as "PUT /fynapi/1/user". */
  path: string;
  /** In milliseconds. */
  span: number;
}

const lines = stateOf((_: World) => ({ cuts: [] as Cut[], downUntil: 0 }));
/** All connections, with the world that each has last led to. */
const open = new Map<Socket, World | undefined>();

/** Lets somebody in, unless the line is down: then they hear nothing at all. */
export function letIn(world: World, { socket }: IncomingMessage): boolean {
  if (Date.now() < lines(world).downUntil) {
    socket.destroy();
    return false;
  }
  if (!open.has(socket)) socket.once('close', () => open.delete(socket));
  open.set(socket, world);
  return true;
}

/** Tests are never cut off from what they order. */
export function keep({ socket }: IncomingMessage): void {
  if (open.has(socket)) open.set(socket, undefined);
}

/** Ends all connections at once, whatever waits for an answer there, and lets nobody in for a while. */
export function cut(world: World, span: number): void {
  lines(world).downUntil = Date.now() + span;
  for (const [socket, other] of open) if (other === world) socket.destroy();
}

export const cutAfter = (world: World, next: Cut): unknown => lines(world).cuts.push(next);

/** A request has been carried out, and is yet to be answered. */
export function carriedOut(world: World, request: string): void {
  const { cuts } = lines(world);
  const due = cuts.findIndex(({ path }) => request.includes(path));
  for (const { span } of due < 0 ? [] : cuts.splice(due, 1)) cut(world, span);
}
