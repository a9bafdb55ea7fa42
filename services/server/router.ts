import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Player } from '../people/player.ts';
import type { Session } from '../people/sessions.ts';
import type { World } from './world.ts';

/** The parameters of a path, which are its segments with a colon, by name. */
type Params<Path extends string> = Path extends `${string}:${infer Name}/${infer Rest}`
  ? Record<Name, string> & Params<`/${Rest}`>
  : Path extends `${string}:${infer Name}`
    ? Record<Name, string>
    : unknown;

/** A request, with everything that its handler may need. */
export interface Call<P = unknown> {
  world: World;
  params: P;
  query: URLSearchParams;
  body: unknown;
  /** The session that the request's API key belongs to. */
  session: Session | undefined;
  request: IncomingMessage;
  response: ServerResponse;
}

export type Method = 'GET' | 'POST' | 'PUT' | 'DELETE' | 'PATCH';

interface Route {
  method: string;
  /** The segments of the path. ":" matches any segment. */
  shape: string[];
  answer: (call: Call, values: string[]) => unknown;
}

/** Ends a request with a status other than 200. */
export class HttpError extends Error {
  readonly status: number;
  readonly more: object;

  constructor(status: number, message: string, more: object = {}) {
    super(message);
    this.status = status;
    this.more = more;
  }
}

/** Redirects the browser. */
export class Redirect {
  readonly location: string;

  constructor(location: string) {
    this.location = location;
  }
}

/** A response that is not JSON, such as a page or a picture. */
export class Raw {
  readonly type: string;
  readonly content: string | Buffer;

  constructor(type: string, content: string | Buffer) {
    this.type = type;
    this.content = content;
  }
}

/** One of the game's servers, with its routes. */
export class Service {
  readonly prefix: string;
  private readonly routes: Route[] = [];

  constructor(prefix: string) {
    this.prefix = prefix;
  }

  /** Adds a route. Literal segments take precedence over parameters such as ":id". */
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
      // The names come from the same path that the type is derived from.
      return handler({ ...call, params: params as Params<Path> });
    };
    this.routes.push({ method, shape, answer });
    this.routes.sort((a, b) => (rank(a) < rank(b) ? -1 : 1));
  }

  /** Runs before the handler. Services that accept only certain requests refuse all others here. */
  checkRequest(_call: Call): void {}

  answer(call: Call, method: string, path: string): unknown {
    const parts = path.split('/');
    const route = this.routes.find((other) => other.method === method && fits(other.shape, parts));
    if (!route) throw new HttpError(404, `There is no ${method} ${path} here.`);
    return route.answer(call, parts.filter((_, i) => route.shape[i] === ':').map(decode));
  }

  /** Returns the body of an error response. */
  errorBody({ status, message, more }: HttpError): object {
    return { status, msg: message, ...more };
  }
}

/** Accounts, friends, messages and forums, and everything that belongs to no other service. */
export const network = new Service('');
/** Features that the games of this family share. */
export const social = new Service('/gc/kp/1');

/** Returns a sort key that places parameters after all literal segments. */
const rank = ({ shape }: Route): string => shape.map((part) => (part === ':' ? '\uffff' : part)).join('/');

const fits = (shape: string[], parts: string[]): boolean =>
  shape.length === parts.length && shape.every((part, i) => part === ':' || part === parts[i]);

function decode(part: string): string {
  try {
    return decodeURIComponent(part);
  } catch {
    throw new HttpError(400, 'This address cannot be read.');
  }
}

/** Returns the session of a request. Refuses requests without a valid API key. */
export function currentSession({ session }: Call): Session {
  if (!session) throw new HttpError(401, 'Please sign in.');
  return session;
}

/** Returns the player who sent the request. */
export const currentPlayer = (call: Call): Player => currentSession(call).player;

/** Returns the player named in the path. Refuses requests of other players. */
export function requireOwner(call: Call<{ owner: string }>): Player {
  const player = currentPlayer(call);
  if (call.params.owner !== player.userId) throw new HttpError(403, 'This belongs to another player.');
  return player;
}

export function found<T>(value: T | undefined): T {
  if (value === undefined) throw new HttpError(404, 'Not found');
  return value;
}

export function readCookie({ headers }: IncomingMessage, name: string): string {
  const found = headers.cookie?.split('; ').find((one) => one.startsWith(`${name}=`));
  return found?.slice(name.length + 1) ?? '';
}

/** Returns the fields of an object, or none for any other value. */
export const fields = (value: unknown): Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? { ...value } : {};

/** Returns the fields of the request body. */
export const bodyFields = ({ body }: Call): Record<string, unknown> => fields(body);

/** Returns the value if it is a string, otherwise an empty string. */
export const text = (value: unknown): string => (typeof value === 'string' ? value : '');

/** Splits a comma-separated list of IDs. It may end in a comma. */
export const ids = (list: string): string[] => list.split(',').filter(Boolean);

/** Returns the page of a list that the request asks for. */
export function page<T>({ query }: Call, list: T[]): T[] {
  const offset = Number(query.get('offset') ?? 0);
  return list.slice(offset, offset + Number(query.get('size') ?? 10));
}
