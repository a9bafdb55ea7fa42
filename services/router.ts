import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Player } from './player.ts';
import type { World } from './world.ts';

/** One request, with all that a handler may want to know of it. */
export interface Call {
  world: World;
  /** The parts of the path that the route names, in order. */
  parts: string[];
  query: URLSearchParams;
  body: unknown;
  /** The player to whom the request's key belongs, if any. */
  player: Player | undefined;
  apiKey: string | undefined;
  request: IncomingMessage;
  response: ServerResponse;
}

export type Handler = (call: Call) => unknown;

/** Ends a request with a status other than 200. */
export class Refusal extends Error {
  readonly status: number;
  readonly body: object;

  constructor(status: number, msg: string, more: object = {}) {
    super(msg);
    this.status = status;
    this.body = { status, msg, ...more };
  }
}

/** Sends the browser on to another address. */
export class Moved {
  readonly location: string;

  constructor(location: string) {
    this.location = location;
  }
}

/** A reply that is not JSON, such as a page or a picture. */
export class Raw {
  readonly type: string;
  readonly content: string | Buffer;

  constructor(type: string, content: string | Buffer) {
    this.type = type;
    this.content = content;
  }
}

interface Route {
  method: string;
  pattern: RegExp;
  handler: Handler;
}

const routes: Route[] = [];

/** Answers requests of a method and a path, in which "*" stands for any one part. */
export function on(method: string, path: string, handler: Handler): void {
  const pattern = new RegExp(`^${path.replace(/[.+]/g, '\\$&').replaceAll('*', '([^/]*)')}$`);
  routes.push({ method, pattern, handler });
}

/** Finds who answers, and with which parts of the path. */
export function find(method: string, path: string): { handler: Handler; parts: string[] } | undefined {
  for (const route of routes) {
    const match = route.method === method && route.pattern.exec(path);
    if (match) return { handler: route.handler, parts: match.slice(1).map(decode) };
  }
  return undefined;
}

/** The player who asks. A request without a good key goes no further. */
export function me({ player }: Call): Player {
  if (!player) throw new Refusal(401, 'Please sign in.');
  return player;
}

/** The player whom a path names first, when that is who asks. */
export function own(call: Call): Player {
  const player = me(call);
  if (call.parts[0] !== player.userId) throw new Refusal(403, 'This belongs to somebody else.');
  return player;
}

export function found<T>(value: T | undefined): T {
  if (value === undefined) throw new Refusal(404, 'Not found');
  return value;
}

/** The fields of a record from outside; all else has none. */
export const fields = (value: unknown): Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? { ...value } : {};

/** The record in a request's body. */
export const record = ({ body }: Call): Record<string, unknown> => fields(body);

/** A text from a request's body or one of its fields; all else counts as none. */
export const text = (value: unknown): string => (typeof value === 'string' ? value : '');

/** The ids of a list that ends in a comma. */
export const ids = (list: string | undefined): string[] => (list ?? '').split(',').filter(Boolean);

function decode(part: string): string {
  try {
    return decodeURIComponent(part);
  } catch {
    throw new Refusal(400, 'This address cannot be read.');
  }
}
