import { now } from '../../core/clock.ts';
import { guid } from '../../core/digest.ts';
import { type ApiError, isUnanswered, type RequestHandle } from '../../core/http.ts';
import { Utils } from '../../core/language.ts';
import { isWhole, path } from '../../core/path.ts';
import { signBeside } from '../../core/rsa.ts';
import { parseUrl, withQuery } from '../../core/url.ts';
import { sameOrigin } from '../../platform/address.ts';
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
import { once } from './once.ts';
import type { Payment } from './payment.ts';
import type { Way } from './paymentNotes.ts';
import type { Over } from './purchases.ts';
import type { GameError, GamesId, Milliseconds } from './records.ts';
import { changesThings, free, type Request } from './request.ts';
import { tidy } from './tidy.ts';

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
type Call<E> = E extends (...args: infer A) => Request<infer T>
  ? (...args: [...A, success: (answer: T) => void, fail: Failed]) => void
  : never;
/** Everything that the game's servers can be asked: the table's arguments, then what hears the answer. */
type Calls = { [K in keyof typeof ENDPOINTS]: Call<(typeof ENDPOINTS)[K]> };

/** One request, when it leaves and again when it has been answered. */
export interface Attempt {
  id: string;
  url: string;
  /** The latest number from the service, or "null". */
  known: string;
  answer?: {
    status: number;
    number: string | null;
    took: Milliseconds;
    /** What kind of value came with a failure. */
    said: string;
  };
}

/** What happens around the calls. The shell sets it. */
export const calls = {
  /** Follows each call, for who looks for a fault. */
  trace: (_attempt: Attempt): void => {},
};

/** What a call brings along besides its request. */
interface Caller<T> {
  success: (answer: T) => void;
  fail: Failed;
  /** Hears in place of `fail` that the service does not know the player's key. */
  signedOut: Failed;
  /** It has been sent a second time already. */
  again?: boolean;
  /** In place of the latest. */
  numbers?: Numbers;
}

/** What goes out with each request. */
interface Numbers {
  headers: Record<string, string>;
  /** The request that has left with them and has got no answer. */
  lost?: { deed: string; since: Milliseconds };
}

/** More than a player can have under way. */
const MOST_UNUSED = 50;

/** In milliseconds: the same deed after this time is meant as another one. */
const SOON = 60_000;

/**
 * The client of the game's own service. Each answer of that service carries a number; the next requests bring the latest
 * one, and a signature of the one that follows it. A new client is made at each sign-in: read `fyn.api` when you need it.
 *
 * What acts has a number to itself, as an idempotency key: browsers retry by themselves what has got no answer, and the
 * service knows such a request by its number.
 */
export class GameClient {
  private number: string | null = null;
  /** As soon as the latest has been signed. */
  private numbers: Promise<Numbers> = Promise.resolve({ headers: {} });
  /** With these, nothing has acted yet. The latest come last. */
  private unused: Numbers[] = [];
  /** Answers whose number is known: whoever asks the same in the same moment shares one. */
  private readonly followed = new WeakSet<RequestHandle>();
  private signedOut = false;
  /** The service no longer knows the player's key. It comes once, however many calls have failed. */
  onSignedOut = (): void => {};

  /** The latest number from the service, for who looks for a fault. */
  seq(): string {
    return String(this.number);
  }

  send<T>(request: Request<T>, success: (answer: T) => void, fail: Failed): void {
    if (request.refusal) fail(request.refusal);
    else if (!isWhole(request.url)) fail({ status: 404 });
    else {
      const way = wayToPay(request);
      if (way) this.pay(way, request, success, fail);
      else if (request.takes === 'goods')
        once(request, (over) => this.ask(request, tellingFirst(over, success, fail)), fail);
      else this.ask(request, { success, fail, signedOut: nothing });
    }
  }

  /** Only who pays needs the code for it. */
  private pay<T>(way: Way, request: Request<T>, success: Caller<T>['success'], fail: Failed): void {
    settle(
      import('./payment.ts'),
      ({ pay }) => pay(way, (payment) => this.order(payment, request, success, fail), fail),
      () => fail({ status: 503, unreachable: true, unsent: true }),
    );
  }

  /** Orders something for real money. The next player on the device hears nothing of it. */
  private order<T>(payment: Payment, request: Request<T>, success: Caller<T>['success'], fail: Failed): void {
    this.ask(request, {
      success: forThisPlayer((answer: T) => payment.answered(answer, success, fail)),
      fail: forThisPlayer((error: GameError) =>
        payment.failed(error, (entry) => success(read(request, entry)), fail),
      ),
      signedOut: () => payment.end(),
    });
  }

  private ask<T>(request: Request<T>, caller: Caller<T>): void {
    const { method, url, body, acts } = request;
    const address = withQuery(url, { lang: Utils.languageId() });
    const traced = this.trace(url, address);
    const deed = isOurs(url) && changesThings(request) ? JSON.stringify([method, url, body]) : '';
    const take = (): Numbers | undefined => (deed ? this.take(deed) : undefined);
    const own = caller.numbers ?? take();
    // Who has a number waits for no other one to be signed: the player may close the game right after their tap.
    const numbered = own ? Promise.resolve(own) : this.numbers.then((latest) => take() ?? latest);
    numbered.then((numbers) => {
      // What is changed in part holds a key of its own in its address. The player's stays here.
      const isOpen = method === 'PATCH';
      const client = isOpen ? new JsonHttp() : http;
      client.request<T>(
        method,
        address,
        isOpen || !sameOrigin(url) ? {} : { ...numbers.headers, ...(acts && { acts: 1 }) },
        body,
        (answer, handle) => {
          traced(200, answer, handle);
          this.follow(url, handle);
          caller.success(read(request, answer));
        },
        (status, reason, handle) => {
          traced(status, reason, handle);
          const error = errorOf(status, reason);
          if (isUnanswered(error)) {
            // The service may have acted all the same. It knows by the number who tries again.
            if (deed) this.unused.push({ headers: numbers.headers, lost: { deed, since: now() } });
            return caller.fail(error);
          }
          this.follow(url, handle);
          // Where there is nothing to say, this service says nothing.
          const isEmpty = error.status === 200 && error.detail === '';
          if (isEmpty || (error.status === 404 && request.mayLack)) caller.success(read(request, {}));
          else if (handle && isOurs(url)) this.refused(request, caller, error, numbers);
          else caller.fail(error);
        },
      );
    });
  }

  /** Who tries again soon what was lost brings the same number: whatever the service has made of the first one, it acts once. */
  private take(deed: string): Numbers | undefined {
    const taken =
      this.unused.findLast(({ lost }) => lost?.deed === deed && now() - lost.since < SOON) ??
      this.unused.findLast(({ lost }) => !lost);
    this.unused = this.unused.filter((numbers) => numbers !== taken);
    return taken;
  }

  private refused<T>(request: Request<T>, caller: Caller<T>, error: GameError, numbers: Numbers): void {
    if (error.status === 401) {
      caller.signedOut(error);
      return this.endSession();
    }
    if (error.status !== 409 || error.name === 'Outstanding') return caller.fail(error);
    // The answer has brought the number that the service expects.
    const again = (): void =>
      caller.again ? caller.fail(error) : this.ask(request, { ...caller, again: true });
    if (!changesThings(request) || request.repeatable || error.stringKey) return again();
    // Where the service still knows the number, it has acted: the answer was lost, and the browser has asked again by
    // itself. Only the player can tell whether once is enough.
    const stop = (): void => caller.fail({ ...error, stringKey: 'bodyMayHaveWorked', unreachable: true });
    // Real money is never sent twice on a guess: the service's list of payments tells more.
    if (wayToPay(request)) return stop();
    const look = (forgotten: () => void): void =>
      this.ask(account.getSession(), {
        success: stop,
        fail: ({ status }) => (status === 409 ? forgotten() : stop()),
        signedOut: caller.signedOut,
        again: true,
        numbers,
      });
    // The browser may have repeated this question, too, and then the service refuses it for that.
    look(() => look(again));
  }

  private trace(url: string, address: string) {
    const [id, known, began] = [guid(), this.seq(), Date.now()];
    calls.trace({ id, url, known });
    return (status: number, said: unknown, handle?: RequestHandle): void => {
      const number = handle?.header('seq') ?? null;
      const answer = { status, number, took: Date.now() - began, said: typeof said };
      calls.trace({ id, url: address, known, answer });
    };
  }

  /** Hands a record of a fault to the service, if there is anything in it. */
  dump(userId: GamesId, context: string, data: object): void {
    if (!Object.keys(data).length) return;
    this.send(free.post(path`/fynapi/1/dump`, { ...data, userId, context }), nothing, nothing);
  }

  /** Takes up the number of an answer. Signing goes on beside the page, and later requests wait for it. */
  private follow(url: string, handle?: RequestHandle): void {
    if (!handle || !isOurs(url) || this.followed.has(handle)) return;
    const number = handle.header('seq');
    if (!number || number === '0') return;
    this.followed.add(handle);
    this.number = number;
    const before = this.numbers;
    const signature = signBeside(settings.clientCredential, String(Number.parseInt(number, 10) + 1));
    // Requests that wait for an earlier signature go out first.
    this.numbers = Promise.all([signature, before]).then(
      ([seq]) => {
        const numbers = { headers: { useq: number, seq } };
        this.unused = [...this.unused.slice(1 - MOST_UNUSED), numbers];
        return numbers;
      },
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
    this.onSignedOut();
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
      const request = (endpoint as (...args: unknown[]) => Request<unknown>)(...args);
      client.send(request, success, fail);
    },
  ]);
  // `Calls` is read off the same table.
  return Object.assign(client, Object.fromEntries(made) as Calls);
}

const BUSY = 'Brask is busy playing clash royale. Please try again later...';
const nothing = (): void => {};

/** An answer as callers know it. Where the service has nothing to say, it says nothing, null, or an empty record. */
function read<T>({ shape }: Request<T>, answer: unknown): T {
  if (typeof answer === 'object' && answer !== null) tidy(answer);
  const said = answer ?? {};
  return shape ? shape(said) : (said as T);
}

/** A caller before whom somebody else hears how the request has ended. */
const tellingFirst = <T>(over: Over, success: Caller<T>['success'], fail: Failed): Caller<T> => ({
  success: (answer) => {
    over();
    success(answer);
  },
  fail: (error) => {
    over(error);
    fail(error);
  },
  signedOut: over,
});

/** How the player pays real money for it, if they do. */
function wayToPay({ takes, url, body }: Request<unknown>): Way | undefined {
  const { payType } = isRecord(body) ? body : parseUrl(url).query;
  if (payType === 'pp') return 'item';
  return takes === 'goods' || takes === 'rising' || takes === 'nothing' ? undefined : takes;
}

const isOurs = (url: string): boolean => url.startsWith('/fynapi');

/** What callers hear of a failure: the service's own words, where it had any. */
function errorOf(status: number, reason: ApiError | undefined): GameError {
  if (typeof reason !== 'object' || reason === null) return { status, message: `${BUSY} Error: ${status}` };
  tidy(reason);
  return Object.assign(reason, { status });
}
