import type { ApiError } from '../../core/http.ts';
import { type Path, path } from '../../core/path.ts';
import { type QueryValues, withQuery } from '../../core/url.ts';
import { isRecord } from '../../vod/merge.ts';
import type { Way } from './paymentNotes.ts';

export type Method = 'GET' | 'POST' | 'PUT' | 'DELETE' | 'PATCH';

/**
 * What the service takes from the player: real money, in one way or another; money or goods of the game, the next time
 * perhaps more; or nothing.
 */
export type Takes = Way | 'goods' | 'rising' | 'nothing';

/** One question to the services, and by its type what they answer. */
export interface Request<T> {
  method: Method;
  url: Path;
  body?: unknown;
  /** Makes what callers hear of what the service has answered. */
  shape?(answer: unknown): T;
  /** The service does not find what is empty: that is an answer, too. */
  mayLack?: true;
  /** A GET that changes something, as all other methods do. */
  acts?: true;
  /** To do it twice is as good as once. */
  repeatable?: true;
  takes?: Takes;
  /** Why there is nothing to ask: the caller hears it at once. */
  refusal?: ApiError;
}

export const get = <T>(url: Path, query: QueryValues = {}): Request<T> => ({
  method: 'GET',
  url: withQuery(url, query),
});

/** For what costs nothing: where the service may have done it already, it is done again, and its answer tells more. */
export const repeatable = <T>(request: Request<T>): Request<T> => ({ ...request, repeatable: true });

export const changesThings = ({ method, acts }: Request<unknown>): boolean =>
  method !== 'GET' || Boolean(acts);

/** Stands for a question that makes no sense. */
export const refused = (msg: string): Request<never> => ({
  method: 'GET',
  url: path``,
  refusal: { status: 400, msg },
});

/** A question whose answer callers hear in another form. */
export const shaped = <R, T>(request: Request<R>, shape: (answer: R) => T): Request<T> => ({
  ...request,
  shape: (answer) => shape(request.shape ? request.shape(answer) : (answer as R)),
});

/**
 * A question whose answer always has what `blank` names. The services leave out what is empty, or send an empty record
 * where a list belongs:
 *
 *     whole(get<{ comments: FarmComment[]; count: number }>(url), { comments: [], count: 0 });
 */
export const whole = <T extends object>(request: Request<T>, blank: Partial<T>): Request<T> =>
  shaped(request, (answer) => complete(answer, blank) as T);

function complete(answer: unknown, blank: unknown): unknown {
  if (Array.isArray(blank)) return Array.isArray(answer) ? answer : blank;
  if (!isRecord(blank)) return answer ?? blank;
  const given = isRecord(answer) ? answer : {};
  const parts = Object.entries(blank).map(([key, part]) => [key, complete(given[key], part)]);
  return { ...given, ...Object.fromEntries(parts) };
}

/** A question to which "not found" means that there is nothing. */
export const orNothing = <T>(request: Request<T>): Request<T> => ({ ...request, mayLack: true });

/** A question for a list, which may be empty. */
export const list = <T>(url: Path, query?: QueryValues): Request<T[]> => whole(get<T[]>(url, query), []);

type Taking<T, K extends Takes> = Request<T> & { takes: K };

/** All ways to act on the service that take the same from the player. */
export const taking = <const K extends Takes>(takes: K) => ({
  /** For what only looks like a question: the service does something. */
  get: <T>(url: Path, query?: QueryValues): Taking<T, K> => ({ ...get<T>(url, query), acts: true, takes }),
  del: <T>(url: Path, query: QueryValues = {}): Taking<T, K> => ({
    method: 'DELETE',
    url: withQuery(url, query),
    takes,
  }),
  post: <T>(url: Path, body: unknown = {}): Taking<T, K> => ({ method: 'POST', url, body, takes }),
  put: <T>(url: Path, body: unknown = {}): Taking<T, K> => ({ method: 'PUT', url, body, takes }),
  patch: <T>(url: Path): Taking<T, K> => ({ method: 'PATCH', url, takes }),
});

/** For what takes money or goods of the game. The same does not leave again before its answer. */
export const bought = taking('goods');
/** For what costs more each time. `buyAsAsked` sees to it that one leaves after the other. */
export const rising = taking('rising');
/** For what takes nothing that the player would miss if it happened twice. */
export const free = taking('nothing');
