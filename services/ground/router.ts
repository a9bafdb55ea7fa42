import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Player } from '../people/player.ts';
import type { Session } from '../people/sessions.ts';
import type { World } from './world.ts';

/** The parts of a path that begin with a colon, by name. */
type Params<Path extends string> = Path extends `${string}:${infer Name}/${infer Rest}`
  ? Record<Name, string> & Params<`/${Rest}`>
  : Path extends `${string}:${infer Name}`
    ? Record<Name, string>
    : unknown;

/** One request, with all that a handler may want to know of it. */
export interface Call<P = unknown> {
  world: World;
  params: P;
  query: URLSearchParams;
  body: unknown;
  /** What the request's key opens, if anything. */
  session: Session | undefined;
  request: IncomingMessage;
  response: ServerResponse;
}

export type Method = 'GET' | 'POST' | 'PUT' | 'DELETE' | 'PATCH';

interface Route {
  method: string;
  /** The path's parts; a colon alone stands for any one. */
  shape: string[];
  answer: (call: Call, values: string[]) => unknown;
}

/** Ends a request with a status other than 200. */
export class Refusal extends Error {
  readonly status: number;
  readonly more: object;

  constructor(status: number, message: string, more: object = {}) {
    super(message);
    this.status = status;
    this.more = more;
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

/** One of the game's servers: what it answers, and how one gets in. */
export class Service {
  readonly prefix: string;
  private readonly routes: Route[] = [];

  constructor(prefix: string) {
    this.prefix = prefix;
  }

  /** Answers requests of a method and a path. What a path spells out goes before what it only names, as in ":id". */
  on<Path extends string>(method: Method, path: Path, handler: (call: Call<Params<Path>>) => unknown): void {
    const parts = (this.prefix + path).split('/');
    const shape = parts.map((part) => (part.startsWith(':') ? ':' : part));
    const key = shape.join('/');
    if (this.routes.some((other) => other.method === method && other.shape.join('/') === key)) {
      throw new Error(`There are two answers to ${method} ${path}.`);
    }
    const names = parts.filter((part) => part.startsWith(':')).map((part) => part.slice(1));
    const answer = (call: Call, values: string[]): unknown => {
      const params = Object.fromEntries(names.map((name, i) => [name, values[i]]));
      // The names are those of the path, which the type has been read from.
      return handler({ ...call, params: params as Params<Path> });
    };
    this.routes.push({ method, shape, answer });
    this.routes.sort((a, b) => (rank(a) < rank(b) ? -1 : 1));
  }

  /** Looks at a request before anything else happens. A service that lets only some of them in refuses here. */
  admit(_call: Call): void {}

  answer(call: Call, method: string, path: string): unknown {
    const parts = path.split('/');
    const route = this.routes.find((other) => other.method === method && fits(other.shape, parts));
    if (!route) throw new Refusal(404, `There is no ${method} ${path} here.`);
    return route.answer(call, parts.filter((_, i) => route.shape[i] === ':').map(decode));
  }

  /** What the client learns of a refusal. */
  explain({ status, message, more }: Refusal): object {
    return { status, msg: message, ...more };
  }
}

/** The players' accounts, friends, letters and forums, and whatever belongs to no other service. */
export const network = new Service('');
/** What the games of the family share. */
export const social = new Service('/gc/kp/1');

/** Sorts patterns behind all words. */
const rank = ({ shape }: Route): string => shape.map((part) => (part === ':' ? '\uffff' : part)).join('/');

const fits = (shape: string[], parts: string[]): boolean =>
  shape.length === parts.length && shape.every((part, i) => part === ':' || part === parts[i]);

function decode(part: string): string {
  try {
    return decodeURIComponent(part);
  } catch {
    throw new Refusal(400, 'This address cannot be read.');
  }
}

/** The session that asks. A request without a good key goes no further. */
export function device({ session }: Call): Session {
  if (!session) throw new Refusal(401, 'Please sign in.');
  return session;
}

/** The player who asks. */
export const me = (call: Call): Player => device(call).player;

/** The player whom a path names, when that is who asks. */
export function own(call: Call<{ owner: string }>): Player {
  const player = me(call);
  if (call.params.owner !== player.userId) throw new Refusal(403, 'This belongs to somebody else.');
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
export const ids = (list: string): string[] => list.split(',').filter(Boolean);

/** The part of a list that a request asks for. */
export function page<T>({ query }: Call, list: T[]): T[] {
  const offset = Number(query.get('offset') ?? 0);
  return list.slice(offset, offset + Number(query.get('size') ?? 10));
}
