import type { ApiError, RequestHandle } from '../../core/http.ts';
import { Utils } from '../../core/language.ts';
import { signBeside } from '../../core/rsa.ts';
import { string } from '../../core/strings.ts';
import { withQuery } from '../../core/url.ts';
import { settings } from '../../platform/settings.ts';
import { http } from '../../vod/http.ts';
import { account } from './endpoints/account.ts';
import { barn } from './endpoints/barn.ts';
import { events } from './endpoints/events.ts';
import { farm } from './endpoints/farm.ts';
import { gifts } from './endpoints/gifts.ts';
import { goals } from './endpoints/goals.ts';
import { plots } from './endpoints/plots.ts';
import { social } from './endpoints/social.ts';
import { store } from './endpoints/store.ts';
import type { GameError } from './records.ts';
import type { Request } from './request.ts';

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
  private signedOut = false;

  send<T>(request: Request<T>, success: (answer: T) => void, fail: Failed, again = true): void {
    const { method, url, body } = request;
    const began = Date.now();
    calls.trace(request, began);
    const answered = (answer: T, handle?: RequestHandle): void => {
      calls.trace(request, began, 200);
      this.follow(url, handle);
      success(answer);
    };
    const refused = (status: number, reason?: ApiError, handle?: RequestHandle): void => {
      calls.trace(request, began, status);
      this.follow(url, handle);
      const error = errorOf(status, reason);
      const ours = handle && isOurs(url);
      // The number was not the one that the service expects: its answer has brought that one.
      if (ours && status === 409 && again && error.name !== 'Outstanding') {
        this.send(request, success, fail, false);
      } else if (ours && status === 401) this.endSession();
      else fail(error);
    };
    const address = withQuery(url, { lang: Utils.languageId() });
    this.headers.then((headers) => http.request(method, address, { ...headers }, body, answered, refused));
  }

  /** Takes up the number of an answer. Signing goes on beside the page, and later requests wait for it. */
  private follow(url: string, handle?: RequestHandle): void {
    const number = isOurs(url) && handle?.header('seq');
    if (!number || number === '0') return;
    const before = this.headers;
    this.headers = signBeside(settings.clientCredential, String(Number.parseInt(number, 10) + 1)).then(
      (seq) => ({ useq: number, seq }),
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

const isOurs = (url: string): boolean => url.startsWith('/fynapi');

/** What callers hear of a failure: the service's own words, where it had any. */
const errorOf = (status: number, reason: ApiError | undefined): GameError =>
  typeof reason === 'object' && reason !== null
    ? Object.assign(reason, { status })
    : { status, message: string('errorServerTrouble') };
