import { now } from '../../core/clock.ts';
import { guid } from '../../core/digest.ts';
import { type ApiError, isResponseLost, mayHaveWorked, type RequestHandle } from '../../core/http.ts';
import { Utils } from '../../core/language.ts';
import { hasAllSegments, path } from '../../core/path.ts';
import { signInBackground } from '../../core/signature.ts';
import { parseUrl, withQuery } from '../../core/url.ts';
import { sameOrigin } from '../../platform/address.ts';
import type { Reliable } from '../../platform/latest.ts';
import { settle } from '../../platform/promises.ts';
import { settings } from '../../platform/settings.ts';
import { http, JsonHttp } from '../../vod/http.ts';
import { isRecord } from '../../vod/merge.ts';
import { forThisPlayer } from '../../vod/users.ts';
import { account } from './endpoints/account.ts';
import { auctions } from './endpoints/auctions.ts';
import { barn } from './endpoints/barn.ts';
import { boards } from './endpoints/boards.ts';
import { events } from './endpoints/events.ts';
import { farm } from './endpoints/farm.ts';
import { gifts } from './endpoints/gifts.ts';
import { goals } from './endpoints/goals.ts';
import { older } from './endpoints/older.ts';
import { payments } from './endpoints/payments.ts';
import { plots } from './endpoints/plots.ts';
import { social } from './endpoints/social.ts';
import { store } from './endpoints/store.ts';
import { teams } from './endpoints/teams.ts';
import { normalizeResponse } from './normalizeResponse.ts';
import type { Payment } from './payment.ts';
import type { PaymentMethod } from './pendingPayments.ts';
import { RETRY_WINDOW, type RequestEnded } from './pendingPurchases.ts';
import type { GameError, GamesId, Milliseconds } from './records.ts';
import { changesData, free, type Request } from './request.ts';
import { sendUnlessPending } from './sendUnlessPending.ts';

const ENDPOINTS = {
  ...farm,
  ...plots,
  ...gifts,
  ...barn,
  ...goals,
  ...store,
  ...payments,
  ...social,
  ...account,
  ...events,
  ...auctions,
  ...boards,
  ...teams,
  ...older,
};

type Failed = (error: GameError) => void;
type Call<E> = E extends (...args: infer A) => Request<infer T> & { cost: unknown }
  ? (...args: [...A, success: Reliable<(response: T) => void>, fail: Reliable<Failed>]) => void
  : E extends (...args: infer A) => Request<infer T>
    ? (...args: [...A, success: (response: T) => void, fail: Failed]) => void
    : never;
/** One method per endpoint: the endpoint's own arguments, followed by the success and failure callbacks. */
type Calls = { [K in keyof typeof ENDPOINTS]: Call<(typeof ENDPOINTS)[K]> };

/** Trace record of a request. It is reported when the request is sent, and again with `response` when it has ended. */
export interface RequestTrace {
  id: string;
  url: string;
  /** The latest sequence number when the request was sent, or "null". */
  numberBefore: string;
  response?: {
    status: number;
    /** The sequence number of the response. */
    number: string | null;
    duration: Milliseconds;
    /** Type of the response body or error, as given by `typeof`. */
    bodyType: string;
  };
}

/** Hooks around all calls. The shell sets them. */
export const apiHooks = {
  /** Receives every request and its outcome, for debugging. */
  trace: (_request: RequestTrace): void => {},
};

/** Callbacks and state of one call. */
interface Caller<T> {
  success: (response: T) => void;
  fail: Failed;
  /** Called instead of `fail` when the service rejects the player's API key. */
  onApiKeyRejected: Failed;
  /** True if this is already the second attempt. */
  isRetry?: boolean;
  /** Sequence number to use instead of the latest one. */
  sequenceNumber?: SequenceNumber;
}

/** A sequence number and its signature, as request headers. */
interface SequenceNumber {
  headers: Record<string, string>;
  /** The request that was sent with these headers and got no response. */
  lost?: { change: string; since: Milliseconds };
}

/** Limit for stored sequence numbers: more than a player can have requests pending. */
const MOST_AVAILABLE = 50;

/**
 * Client of the game's own service. Every response carries a sequence number. Later requests send the latest one,
 * together with a signature of its successor. Each sign-in creates a new client, so read `fyn.api` when you need it.
 *
 * A request that changes data uses a sequence number of its own, as an idempotency key: browsers silently retry
 * requests that got no response, and the service recognizes such a retry by its number.
 */
export class GameClient {
  private latestNumber: string | null = null;
  /** Resolves to the latest sequence number as soon as it is signed. */
  private latestSigned: Promise<SequenceNumber> = Promise.resolve({ headers: {} });
  /** Sequence numbers available for changes, latest last. Those of requests without a response are kept for a retry. */
  private availableNumbers: SequenceNumber[] = [];
  /** Responses whose sequence number has been read. Identical simultaneous requests share one response. */
  private readonly readResponses = new WeakSet<RequestHandle>();
  private isSessionOver = false;
  /** Called when the service no longer accepts the player's API key: once, however many calls fail. */
  onSignedOut = (): void => {};

  /** Returns the latest sequence number, for debugging. */
  seq(): string {
    return String(this.latestNumber);
  }

  send<T>(request: Request<T>, success: (response: T) => void, fail: Failed): void {
    if (request.invalid) fail(request.invalid);
    else if (!hasAllSegments(request.url)) fail({ status: 404 });
    else {
      const method = paymentMethodOf(request);
      if (method) this.sendPayment(method, request, success, fail);
      else if (request.cost === 'goods') this.buy(request, success, fail);
      else {
        const failed = request.cost === 'rising' ? warnIfUnknown(fail) : fail;
        this.sendRequest(request, { success, fail: failed, onApiKeyRejected: nothing });
      }
    }
  }

  private buy<T>(request: Request<T>, success: Caller<T>['success'], fail: Failed): void {
    sendUnlessPending(
      request,
      () => this.takeSequenceNumber(request)?.headers,
      (headers, isRetry, onEnd) =>
        this.sendRequest(request, {
          ...withEndCallback(onEnd, success, warnIfUnknown(fail)),
          sequenceNumber: headers && { headers },
          isRetry,
        }),
      fail,
    );
  }

  /** Loads the payment code only when the player pays. */
  private sendPayment<T>(
    method: PaymentMethod,
    request: Request<T>,
    success: Caller<T>['success'],
    fail: Failed,
  ): void {
    settle(
      import('./payment.ts'),
      ({ startPayment }) =>
        startPayment(method, (payment) => this.sendOrder(payment, request, success, fail), fail),
      () => fail({ status: 503, unreachable: true, unsent: true }),
    );
  }

  /** Sends an order for real money. The callbacks do not run if another player has signed in meanwhile. */
  private sendOrder<T>(
    payment: Payment,
    request: Request<T>,
    success: Caller<T>['success'],
    fail: Failed,
  ): void {
    this.sendRequest(request, {
      success: forThisPlayer((response: T) => payment.onResponse(response, success, fail)),
      fail: forThisPlayer((error: GameError) =>
        payment.onFailure(error, (entry) => success(read(request, entry)), fail),
      ),
      onApiKeyRejected: () => payment.end(),
    });
  }

  private sendRequest<T>(request: Request<T>, caller: Caller<T>): void {
    const { method, url, body, acts } = request;
    const address = withQuery(url, { lang: Utils.languageId() });
    const traced = this.trace(url, address);
    const take = (): SequenceNumber | undefined => this.takeSequenceNumber(request);
    const own = caller.sequenceNumber ?? take();
    // A request with its own number does not wait for a newer one to be signed: the player may close the game right
    // after the tap.
    const numbered = own ? Promise.resolve(own) : this.latestSigned.then((latest) => take() ?? latest);
    numbered.then((numbers) => {
      // The address of a PATCH request contains its own key, so the player's API key is not sent.
      const isOpen = method === 'PATCH';
      const client = isOpen ? new JsonHttp() : http;
      client.request<T>(
        method,
        address,
        isOpen || !sameOrigin(url) ? {} : { ...numbers.headers, ...(acts && { acts: 1 }) },
        body,
        (response, handle) => {
          traced(200, response, handle);
          this.readSequenceNumber(url, handle);
          caller.success(read(request, response));
        },
        (status, reason, handle) => {
          traced(status, reason, handle);
          const error = errorOf(status, reason);
          if (isResponseLost(error)) {
            // The service may have processed the request. It recognizes a retry by the same number. Pending purchases
            // store their own number. A payment is repeated only if the transaction list shows that it was not charged.
            const change = caller.sequenceNumber || paymentMethodOf(request) ? '' : numberedChange(request);
            if (change)
              this.availableNumbers.push({ headers: numbers.headers, lost: { change, since: now() } });
            return caller.fail(error);
          }
          this.readSequenceNumber(url, handle);
          // This service sends an empty body when there is no data.
          const isEmpty = error.status === 200 && error.detail === '';
          if (isEmpty || (error.status === 404 && request.emptyIfNotFound)) caller.success(read(request, {}));
          else if (handle && isOurs(url)) this.onRefusal(request, caller, error, numbers);
          else caller.fail(error);
        },
      );
    });
  }

  /**
   * Takes a sequence number for a change. A retry soon after a lost response gets the same number, so the service
   * applies the change only once.
   */
  private takeSequenceNumber(request: Request<unknown>): SequenceNumber | undefined {
    const change = numberedChange(request);
    if (!change) return undefined;
    const taken =
      this.availableNumbers.findLast(
        ({ lost }) => lost?.change === change && now() - lost.since < RETRY_WINDOW,
      ) ?? this.availableNumbers.findLast(({ lost }) => !lost);
    this.availableNumbers = this.availableNumbers.filter((numbers) => numbers !== taken);
    return taken;
  }

  private onRefusal<T>(
    request: Request<T>,
    caller: Caller<T>,
    error: GameError,
    numbers: SequenceNumber,
  ): void {
    if (error.status === 401) {
      caller.onApiKeyRejected(error);
      return this.endSession();
    }
    if (error.status !== 409 || error.name === 'Outstanding') return caller.fail(error);
    // The refusal contained the number that the service expects, so one retry is enough.
    const again = (): void =>
      caller.isRetry
        ? caller.fail(error)
        : this.sendRequest(request, { ...caller, isRetry: true, sequenceNumber: undefined });
    if (!changesData(request) || request.repeatable || error.stringKey) return again();
    // If the service still knows the number, it has processed the request: the response was lost, and the browser has
    // retried by itself. Only the player can decide whether to do it again.
    const stop = (): void => caller.fail({ ...error, stringKey: 'bodyMayHaveWorked', unreachable: true });
    // Payments are never retried on a guess: the service's transaction list shows whether they went through. The retry of
    // a purchase is not, either: after a restart, the service no longer knows the number of the first attempt.
    if (paymentMethodOf(request) || caller.isRetry) return stop();
    const check = (onUnknown: () => void): void =>
      this.sendRequest(account.getSession(), {
        success: stop,
        fail: ({ status }) => (status === 409 ? onUnknown() : stop()),
        onApiKeyRejected: caller.onApiKeyRejected,
        isRetry: true,
        sequenceNumber: numbers,
      });
    // The browser may have retried this check as well, and the service refuses it for that reason. So check twice.
    check(() => check(again));
  }

  private trace(url: string, address: string) {
    const [id, numberBefore, startTime] = [guid(), this.seq(), Date.now()];
    apiHooks.trace({ id, url, numberBefore });
    return (status: number, body: unknown, handle?: RequestHandle): void => {
      const number = handle?.header('seq') ?? null;
      const response = { status, number, duration: Date.now() - startTime, bodyType: typeof body };
      apiHooks.trace({ id, url: address, numberBefore, response });
    };
  }

  /** Sends an error report to the service, unless it is empty. */
  dump(userId: GamesId, context: string, data: object): void {
    if (!Object.keys(data).length) return;
    this.send(free.post(path`/fynapi/1/dump`, { ...data, userId, context }), nothing, nothing);
  }

  /** Reads the sequence number of a response and signs it asynchronously. Later requests wait for the signature. */
  private readSequenceNumber(url: string, handle?: RequestHandle): void {
    if (!handle || !isOurs(url) || this.readResponses.has(handle)) return;
    const number = handle.header('seq');
    if (!number || number === '0') return;
    this.readResponses.add(handle);
    this.latestNumber = number;
    const before = this.latestSigned;
    const signature = signInBackground(settings.clientCredential, String(Number.parseInt(number, 10) + 1));
    // Requests that wait for an earlier signature go out first.
    this.latestSigned = Promise.all([signature, before]).then(
      ([seq]) => {
        const numbers = { headers: { useq: number, seq } };
        this.availableNumbers = [...this.availableNumbers.slice(1 - MOST_AVAILABLE), numbers];
        return numbers;
      },
      (error) => {
        // Sending the previous number is better than sending nothing: the service responds with the one it expects.
        console.warn(error);
        return before;
      },
    );
  }

  private endSession(): void {
    if (this.isSessionOver) return;
    this.isSessionOver = true;
    this.onSignedOut();
  }
}

/** The client, with one method for each endpoint. */
export type fynAPI = GameClient & Calls;

export function createApi(): fynAPI {
  const client = new GameClient();
  const calls = Object.entries(ENDPOINTS).map(([name, endpoint]) => [
    name,
    (...args: unknown[]) => {
      const [success, fail] = args.splice(-2) as [(response: unknown) => void, Failed];
      const request = (endpoint as (...args: unknown[]) => Request<unknown>)(...args);
      client.send(request, success, fail);
    },
  ]);
  // `Calls` is derived from the same table.
  return Object.assign(client, Object.fromEntries(calls) as Calls);
}

const BUSY = 'Brask is busy playing clash royale. Please try again later...';
const nothing = (): void => {};

/** Prepares a response for the caller. Without data, the service sends nothing, null or an empty object. */
function read<T>({ convert }: Request<T>, response: unknown): T {
  if (typeof response === 'object' && response !== null) normalizeResponse(response);
  const content = response ?? {};
  return convert ? convert(content) : (content as T);
}

/** Wraps the caller's callbacks so that `over` runs first. */
const withEndCallback = <T>(over: RequestEnded, success: Caller<T>['success'], fail: Failed): Caller<T> => ({
  success: (response) => {
    over();
    success(response);
  },
  fail: (error) => {
    over(error);
    fail(error);
  },
  onApiKeyRejected: over,
});

/**
 * Warns the player if a purchase may have worked despite an error. The service recognizes a retry only for a while, and
 * not at a rising price, where the next purchase is a different one.
 */
const warnIfUnknown =
  (fail: Failed): Failed =>
  (error) =>
    fail(
      mayHaveWorked(error) && !isResponseLost(error) && !error.stringKey && error.name !== 'Maintenance'
        ? { ...error, stringKey: 'bodyMayHaveWorked', unreachable: true }
        : error,
    );

/** Returns how the player pays real money for the request, or undefined if it costs none. */
function paymentMethodOf({ cost, url, body }: Request<unknown>): PaymentMethod | undefined {
  const { payType } = isRecord(body) ? body : parseUrl(url).query;
  if (payType === 'pp') return 'item';
  return cost === 'goods' || cost === 'rising' || cost === 'nothing' ? undefined : cost;
}

/** Identifies a change to which the service responds only once for each sequence number. Empty for other requests. */
const numberedChange = (request: Request<unknown>): string =>
  isOurs(request.url) && changesData(request)
    ? JSON.stringify([request.method, request.url, request.body])
    : '';

const isOurs = (url: string): boolean => url.startsWith('/fynapi');

/** Builds the error for the caller, from the service's own error if there is one. */
function errorOf(status: number, reason: ApiError | undefined): GameError {
  if (typeof reason !== 'object' || reason === null) return { status, message: `${BUSY} Error: ${status}` };
  normalizeResponse(reason);
  return Object.assign(reason, { status });
}
