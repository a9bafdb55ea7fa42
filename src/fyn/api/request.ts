import type { ApiError } from '../../core/http.ts';
import { type Path, path } from '../../core/path.ts';
import { type QueryValues, withQuery } from '../../core/url.ts';
import { isRecord } from '../../vod/merge.ts';

export type Method = 'GET' | 'POST' | 'PUT' | 'DELETE' | 'PATCH';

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
  /** It charges the player, or leads to where they pay. */
  pays?: true;
  /** The page to pay at comes later than the answer. */
  opensLater?: true;
  /** It takes what the player owns in the game, and does not say which money. */
  costs?: true;
  /** Why there is nothing to ask: the caller hears it at once. */
  refusal?: ApiError;
}

export const get = <T>(url: Path, query: QueryValues = {}): Request<T> => ({
  method: 'GET',
  url: withQuery(url, query),
});

/** What only looks like a question: the service does something. */
export const acting = <T>(request: Request<T>): Request<T> => ({ ...request, acts: true });

/** For what costs nothing: where the service may have done it already, it is done again, and its answer tells more. */
export const repeatable = <T>(request: Request<T>): Request<T> => ({ ...request, repeatable: true });

/** For what takes money, or goods, without a pay type. The same does not leave again before its answer. */
export const costing = <T>(request: Request<T>): Request<T> => ({ ...request, costs: true });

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

export const del = <T>(url: Path, query: QueryValues = {}): Request<T> => ({
  method: 'DELETE',
  url: withQuery(url, query),
});

/** Where there is nothing to say, an empty record is sent. */
export const post = <T>(url: Path, body: unknown = {}): Request<T> => ({ method: 'POST', url, body });
export const put = <T>(url: Path, body: unknown = {}): Request<T> => ({ method: 'PUT', url, body });
export const patch = <T>(url: Path): Request<T> => ({ method: 'PATCH', url });
