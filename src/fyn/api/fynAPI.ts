import type { ApiError, RequestHandle } from '../../core/http.ts';
import { Utils } from '../../core/language.ts';
import { signBeside } from '../../core/rsa.ts';
import { string } from '../../core/strings.ts';
import { withQuery } from '../../core/url.ts';
import { sameOrigin } from '../../platform/address.ts';
import { settings } from '../../platform/settings.ts';
import { http } from '../../vod/http.ts';
import { account } from './endpoints/account.ts';
import { barn } from './endpoints/barn.ts';
import { boards } from './endpoints/boards.ts';
import { events } from './endpoints/events.ts';
import { farm } from './endpoints/farm.ts';
import { gifts } from './endpoints/gifts.ts';
import { goals } from './endpoints/goals.ts';
import { older } from './endpoints/older.ts';
import { plots } from './endpoints/plots.ts';
import { social } from './endpoints/social.ts';
import { store } from './endpoints/store.ts';
import type { GameError, GamesId } from './records.ts';
import { post, type Request } from './request.ts';

const ENDPOINTS = {
  ...farm,
  ...plots,
  ...gifts,
  ...barn,
  ...goals,
  ...store,
  ...social,
  ...account,
  ...events,
  ...boards,
  ...older,
};

type Failed = (error: GameError) => void;
type Call<E> = E extends (...args: infer A) => Request<infer T>
  ? (...args: [...A, success: (answer: T) => void, fail: Failed]) => void
  : never;
/** Everything that the game's servers can be asked: the table's arguments, then what hears the answer. */
type Calls = { [K in keyof typeof ENDPOINTS]: Call<(typeof ENDPOINTS)[K]> };

/** What happens around the calls. The shell sets it. */
export const calls = {
  /** The service no longer knows the player's key. It comes once for each client, however many calls have failed. */
  onSignedOut: (): void => {},
  /** Follows each call, for who looks for a fault. */
  trace: (_request: Request<unknown>, _began: number, _status?: number): void => {},
};

/**
 * The client of the game's own service. Each answer of that service carries a number; the next requests bring the latest
 * one, and a signature of the one that follows it. A new client is made at each sign-in: read `fyn.api` when you need it.
 */
export class GameClient {
  /** The numbers as they travel, as soon as the latest has been signed. */
  private headers: Promise<Record<string, string>> = Promise.resolve({});
  /** What went out with the latest number and was never answered: the service may have acted all the same. */
  private readonly lost = new Set<string>();
  private signedOut = false;

  send<T>(request: Request<T>, success: (answer: T) => void, fail: Failed, again = true): void {
    const { method, url, body, shape, refusal } = request;
    if (refusal) return fail(refusal);
    const began = Date.now();
    calls.trace(request, began);
    const act = method === 'GET' ? '' : JSON.stringify([method, url, body]);
    let repeated = false;
    const answered = (answer: T, handle?: RequestHandle): void => {
      calls.trace(request, began, 200);
      this.follow(url, handle);
      success(shape ? shape(answer) : answer);
    };
    const refused = (status: number, reason?: ApiError, handle?: RequestHandle): void => {
      calls.trace(request, began, status);
      const error = errorOf(status, reason);
      if (error.unreachable) {
        if (act) this.lost.add(act);
        return fail(error);
      }
      this.follow(url, handle);
      if (!handle || !isOurs(url)) return fail(error);
      if (status === 401) return this.endSession();
      if (status !== 409 || error.name === 'Outstanding' || !again) return fail(error);
      // The number was not the one that the service expects: its answer has brought that one. Where the first attempt
      // was lost, that attempt may have used it up, and only the player can tell whether once was enough.
      if (repeated) fail({ ...error, stringKey: 'bodyMayHaveWorked' });
      else this.send(request, success, fail, false);
    };
    const address = withQuery(url, { lang: Utils.languageId() });
    this.headers.then((headers) => {
      repeated = this.lost.has(act);
      http.request(method, address, sameOrigin(url) ? { ...headers } : {}, body, answered, refused);
    });
  }

  /** Hands a record of a fault to the service, if there is anything in it. */
  dump(userId: GamesId, context: string, data: object): void {
    if (!Object.keys(data).length) return;
    this.send(post('/fynapi/1/dump', { ...data, userId, context }), nothing, nothing);
  }

  /** Takes up the number of an answer. Signing goes on beside the page, and later requests wait for it. */
  private follow(url: string, handle?: RequestHandle): void {
    const number = isOurs(url) && handle?.header('seq');
    if (!number || number === '0') return;
    this.lost.clear();
    const before = this.headers;
    const signature = signBeside(settings.clientCredential, String(Number.parseInt(number, 10) + 1));
    // Requests that wait for an earlier signature go out first.
    this.headers = Promise.all([signature, before]).then(
      ([seq]) => ({ useq: number, seq }),
      (error) => {
        // A request without a new signature is better than none: the service then says what it wants.
        console.warn(error);
        return before;
      },
    );
  }

  private endSession(): void {
    if (this.signedOut) return;
    this.signedOut = true;
    calls.onSignedOut();
  }
}

/** All that the game can ask, by name. */
export type fynAPI = GameClient & Calls;

export function createApi(): fynAPI {
  const client = new GameClient();
  const made = Object.entries(ENDPOINTS).map(([name, endpoint]) => [
    name,
    (...args: unknown[]) => {
      const [success, fail] = args.splice(-2) as [(answer: unknown) => void, Failed];
      const request = endpoint as (...args: unknown[]) => Request<unknown>;
      client.send(request(...args), success, fail);
    },
  ]);
  // `Calls` is read off the same table.
  return Object.assign(client, Object.fromEntries(made) as Calls);
}

const nothing = (): void => {};
const isOurs = (url: string): boolean => url.startsWith('/fynapi');

/** What callers hear of a failure: the service's own words, where it had any. */
const errorOf = (status: number, reason: ApiError | undefined): GameError =>
  typeof reason === 'object' && reason !== null
    ? Object.assign(reason, { status })
    : { status, message: string('errorServerTrouble') };
