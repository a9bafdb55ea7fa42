import type { ApiError } from '../../core/http.ts';
import { type Path, path } from '../../core/path.ts';
import { type QueryValues, withQuery } from '../../core/url.ts';
import { isRecord } from '../../vod/merge.ts';
import type { PaymentMethod } from './pendingPayments.ts';

export type Method = 'GET' | 'POST' | 'PUT' | 'DELETE' | 'PATCH';

/**
 * What a request costs the player: real money, by one of the payment methods; money or goods of the game, at a fixed or
 * a rising price; or nothing.
 */
export type RequestCost = PaymentMethod | 'goods' | 'rising' | 'nothing';

/** A request to the services. `T` is the type of the response. */
export interface Request<T> {
  method: Method;
  url: Path;
  body?: unknown;
  /** Converts the response for the caller. */
  convert?(response: unknown): T;
  /** "Not found" (404) means an empty result, not an error. */
  emptyIfNotFound?: true;
  /** Marks a GET request that changes data, as all other methods do. */
  acts?: true;
  /** Sending it twice has the same effect as sending it once. */
  repeatable?: true;
  cost?: RequestCost;
  /** The request is invalid: it is not sent, and the caller gets this error at once. */
  invalid?: ApiError;
}

type ResponseOf<Q> = Q extends Request<infer T> ? T : never;
/** A request with the same cost and another response. */
type Converted<Q extends Request<unknown>, T> = Request<T> & Pick<Q, 'cost'>;

export const get = <T>(url: Path, query: QueryValues = {}): Request<T> => ({
  method: 'GET',
  url: withQuery(url, query),
});

/**
 * Marks a request that costs nothing. If the service may have processed it already, it is sent again to get a response.
 */
export const repeatable = <Q extends Request<unknown>>(request: Q): Q => ({ ...request, repeatable: true });

export const changesData = ({ method, acts }: Request<unknown>): boolean => method !== 'GET' || Boolean(acts);

/** Creates an invalid request, which fails at once. */
export const invalidRequest = (msg: string): Request<never> => ({
  method: 'GET',
  url: path``,
  invalid: { status: 400, msg },
});

/** Converts the response of a request for the caller. */
export const mapResponse = <Q extends Request<unknown>, T>(
  request: Q,
  convert: (response: ResponseOf<Q>) => T,
): Converted<Q, T> => ({
  ...request,
  convert: (response: unknown) =>
    convert((request.convert ? request.convert(response) : response) as ResponseOf<Q>),
});

/**
 * Completes the response with the default values in `defaults`. The services omit empty values, or send an empty object
 * instead of an empty list:
 *
 *     withDefaults(get<{ comments: FarmComment[]; count: number }>(url), { comments: [], count: 0 });
 */
export const withDefaults = <Q extends Request<object>>(
  request: Q,
  defaults: Partial<ResponseOf<Q>>,
): Converted<Q, ResponseOf<Q>> =>
  mapResponse(request, (response) => complete(response, defaults) as ResponseOf<Q>);

function complete(response: unknown, defaults: unknown): unknown {
  if (Array.isArray(defaults)) return Array.isArray(response) ? response : defaults;
  if (!isRecord(defaults)) return response ?? defaults;
  const fields = isRecord(response) ? response : {};
  const parts = Object.entries(defaults).map(([key, part]) => [key, complete(fields[key], part)]);
  return { ...fields, ...Object.fromEntries(parts) };
}

/** Marks a request for which "not found" means an empty result. */
export const emptyIfNotFound = <Q extends Request<unknown>>(request: Q): Q => ({
  ...request,
  emptyIfNotFound: true,
});

/** Requests a list, which may be empty. */
export const list = <T>(url: Path, query?: QueryValues): Request<T[]> =>
  withDefaults(get<T[]>(url, query), []);

type WithCost<T, K extends RequestCost> = Request<T> & { cost: K };

/** Returns functions that create requests with this cost. All of these requests change data. */
export const requestsWithCost = <const K extends RequestCost>(cost: K) => ({
  /** For GET requests that change data. */
  get: <T>(url: Path, query?: QueryValues): WithCost<T, K> => ({ ...get<T>(url, query), acts: true, cost }),
  del: <T>(url: Path, query: QueryValues = {}): WithCost<T, K> => ({
    method: 'DELETE',
    url: withQuery(url, query),
    cost,
  }),
  post: <T>(url: Path, body: unknown = {}): WithCost<T, K> => ({ method: 'POST', url, body, cost }),
  put: <T>(url: Path, body: unknown = {}): WithCost<T, K> => ({ method: 'PUT', url, body, cost }),
  patch: <T>(url: Path): WithCost<T, K> => ({ method: 'PATCH', url, cost }),
});

/**
 * For purchases with money or goods of the game. The same purchase is not sent again before the response has arrived.
 */
export const bought = requestsWithCost('goods');
/** For purchases whose price rises each time. `buyAtConfirmedPrice` sends them one after the other. */
export const rising = requestsWithCost('rising');
/** For changes that cost nothing. A duplicate costs the player nothing either. */
export const free = requestsWithCost('nothing');
