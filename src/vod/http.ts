import { adjustClock, clockOrigin } from '../core/clock.ts';
import { reportNoResponse, reportResponse, retryAfterOutage } from '../core/connection.ts';
import { Core } from '../core/core.ts';
import { GC } from '../core/gc.ts';
import {
  type ApiError,
  type Fail,
  type Headers,
  Http,
  type Method,
  type Ok,
  type RequestHandle,
} from '../core/http.ts';
import { below, type Path, path } from '../core/path.ts';
import { sameOrigin } from '../platform/address.ts';
import { settle } from '../platform/promises.ts';
import { Signal } from '../platform/signal.ts';
import { sessions } from './deviceOwner.ts';
import { type ResponseRunner, trackRequest } from './responseOrder.ts';

/** URL prefixes of the social network's API and of its billing API. */
export const API_VERSION = path`/1`;
export const BILLING_VERSION = path`/2`;
export const api = below(API_VERSION);
export const billing = below(BILLING_VERSION);

/** Milliseconds. */
const TIMEOUT = 30_000;
const isOffline = (): boolean => globalThis.navigator?.onLine === false;
/** Some devices always report that they are offline, even while the page loads. Their reports are ignored. */
const knowsConnection = !isOffline();
/** Characters. Browsers limit the total size of the requests that may outlive a page. */
const KEEPALIVE_LIMIT = 4000;
/** Whether a request should outlive the page, since a hidden page may be closed at any moment. */
const shouldOutlivePage = (body = ''): boolean =>
  Boolean(globalThis.document?.hidden) && body.length < KEEPALIVE_LIMIT;
const BUSY = 'Server is currently busy. Please try again shortly.';
let lastStamp = 0;

/**
 * JSON client for the game's services. Status 202 and 304 count as failures. If the connection fails, a read-only
 * request is sent once more when the connection is back within some seconds. A request that may change data is never
 * sent twice.
 */
export class JsonHttp extends Http {
  /**
   * Fires for every request, with a text such as "GET /1/languages". Polls of the message channel are left out: they
   * never end.
   */
  readonly requestSent = new Signal<string>();
  /** Prefetched responses, by request. */
  private readonly prefetchedResponses = new Map<string, Exchange>();
  private isPrefetching = false;
  /** Requests that were sent a moment ago, by URL and headers. See `share`. */
  private readonly shared = new Map<string, Exchange>();

  /**
   * Prefetches what will soon be needed, so that a slow connection does not have to wait for each response in turn. The
   * next identical request gets the response, or the failure.
   */
  prefetch(ask: () => void): void {
    this.isPrefetching = true;
    try {
      ask();
    } finally {
      this.isPrefetching = false;
    }
  }

  override request<T>(
    method: Method,
    url: Path,
    headers: Headers | undefined,
    body: unknown,
    success: Ok<T>,
    fail: Fail,
  ): RequestHandle {
    const { sync, acts, lost: isRetry, ...sent } = headers ?? {};
    const isChannel = url.includes('/tubes/');
    // Identifies a read-only request. Empty for all others.
    const readKey = method === 'GET' && !acts ? JSON.stringify([url, sent]) : '';
    // This request may change data, so earlier responses may be outdated.
    if (!readKey) {
      this.prefetchedResponses.clear();
      this.endSharing();
    }
    const prefetched = this.takePrefetched(readKey);
    const reused = prefetched ?? this.shared.get(readKey);
    const content = encode(sent, body);
    const handle =
      reused ??
      new Exchange(
        this._normalizeUrl(unique(method, url, readKey ? {} : sent)),
        {
          method,
          ...content,
          keepalive: Boolean(sync) || (!readKey && shouldOutlivePage(content.body)),
          signal: isChannel ? undefined : AbortSignal.timeout(TIMEOUT),
        },
        // The message channel delivers push messages, which answer no request.
        isChannel ? (listen) => listen() : trackRequest(!readKey),
      );
    const sentAt = performance.now();
    if (!reused)
      settle(
        handle.reply,
        () => reportResponse(sentAt),
        () => handle.isAborted || reportNoResponse(),
      );
    if (!reused) settle(handle.reply, this.endSharing, this.endSharing);
    if (!reused && !isChannel) this.requestSent.publish(`${method} ${url}`);
    if (this.isPrefetching && readKey) this.prefetchedResponses.set(readKey, handle);
    else if (readKey && !isChannel) this.share(readKey, handle);
    const failAsLost = (): void =>
      fail(
        503,
        { ...fallbackError(503, ''), unreachable: true, ...(handle.unsent && { unsent: true }) },
        handle,
      );
    const retry = (): void => void this.request(method, url, { ...headers, lost: 1 }, body, success, fail);
    // The message channel has its own retry.
    const mayRetry = readKey && !isChannel && !isRetry;
    settle(
      handle.reply,
      (reply) =>
        handle.runHandlers(() => {
          if (handle !== prefetched) adjustClock(handle.header('date'), handle.sentAt, handle.begun);
          // An empty response is a failure, except on the message channel, where it means that there is no news.
          const isNothing = method === 'GET' && !isChannel && reply.status === 200 && !reply.text;
          if (isNothing) fail(200, fallbackError(200, ''), handle);
          else receive(reply, handle, success, fail);
        }),
      () =>
        handle.runHandlers(
          mayRetry && !handle.isAborted ? () => retryAfterOutage(retry, failAsLost) : failAsLost,
        ),
    );
    return handle;
  }

  /**
   * Lets identical requests of the same moment share one response. When a player comes back, many messages arrive at
   * once, and each of them requests the farm.
   */
  private share(readKey: string, handle: Exchange): void {
    if (!this.shared.size) setTimeout(this.endSharing);
    this.shared.set(readKey, handle);
  }

  private readonly endSharing = (): void => this.shared.clear();

  /** Returns the prefetched response to a request, unless it is too old. */
  private takePrefetched(readKey: string): Exchange | undefined {
    const prefetched = this.prefetchedResponses.get(readKey);
    this.prefetchedResponses.delete(readKey);
    return prefetched && Date.now() - prefetched.sentAt < TIMEOUT ? prefetched : undefined;
  }

  /** Adds the loader's prefix to an address. */
  _normalizeUrl(url: string): string {
    return Core._prefix ? Core._prefix + url.replace(/^\//, '') : url;
  }

  /** Loads a text file, without sending the API key. */
  fetch(
    url: string,
    headers: Headers,
    success: (content: string) => void,
    fail: (kind: string, error: { msg: string }) => void,
  ): void {
    const address = url.endsWith('.html') ? unique('GET', url) : url;
    settle(
      new Exchange(this._normalizeUrl(address), { headers: text(headers), cache: 'default' }).reply,
      (reply) => (reply.ok ? success(reply.text) : fail('error', { msg: reply.text })),
      () => fail('error', { msg: '' }),
    );
  }
}

/** Adds the signed-in player's API key to requests to the game's own services. */
export class VodHttp extends JsonHttp {
  apiKey: string | null = null;
  /** Adopts a newer API key of the same player, and returns whether there was one. `User` sets this function. */
  renewKey = (): boolean => false;

  override request<T>(
    method: Method,
    url: Path,
    headers: Headers | undefined,
    body: unknown,
    success: Ok<T>,
    fail: Fail,
  ): RequestHandle {
    const key = sameOrigin(url) && !headers?.['api-key'] ? this.apiKey : null;
    const session = sessions.count;
    const send = (refused: Fail): RequestHandle => {
      const own: Headers = key && this.apiKey ? { 'api-key': this.apiKey } : {};
      return super.request(method, url, { ...own, ...headers }, body, success, refused);
    };
    let latest = send((status, error, handle) => {
      // Another tab may have renewed the key meanwhile. Then the player is still signed in, and the server has not
      // processed the request yet.
      const mayBeRenewed = status === 401 && key && session === sessions.count;
      const renewed = mayBeRenewed && (key !== this.apiKey || this.renewKey());
      if (renewed && this.apiKey) latest = send(fail);
      else fail(status, error, handle);
    });
    return { abort: () => latest.abort(), header: (name) => latest.header(name) };
  }
}

/** The HTTP client of the whole page. */
export const http = new VodHttp();

interface Reply {
  status: number;
  ok: boolean;
  text: string;
}

/** One request and its response. */
class Exchange implements RequestHandle {
  readonly sentAt = Date.now();
  readonly begun = clockOrigin();
  readonly unsent = knowsConnection && isOffline();
  readonly reply: Promise<Reply>;
  private readonly ending = new AbortController();
  private headers: globalThis.Headers | undefined;
  readonly runHandlers: ResponseRunner;

  constructor(url: string, request: RequestInit, runHandlers: ResponseRunner = trackRequest(false)) {
    this.runHandlers = runHandlers;
    this.reply = this.send(url, request);
  }

  private async send(url: string, { signal, ...request }: RequestInit): Promise<Reply> {
    signal?.addEventListener('abort', () => this.abort());
    const response = await fetch(url, { cache: 'no-store', ...request, signal: this.ending.signal });
    this.headers = response.headers;
    return { status: response.status, ok: response.ok, text: await response.text() };
  }

  abort(): void {
    this.ending.abort();
  }

  get isAborted(): boolean {
    return this.ending.signal.aborted;
  }

  header(name: string): string | null {
    return this.headers?.get(name) ?? null;
  }
}

function receive<T>(reply: Reply, handle: RequestHandle, success: Ok<T>, fail: Fail): void {
  const decoded = decode(reply.text);
  const { status } = reply;
  const readable = decoded || !reply.text;
  if (readable && (status === 202 || status === 304)) return fail(status, (decoded?.value ?? {}) as ApiError);
  if (readable && reply.ok) return success(decoded?.value as T, handle);
  if (decoded?.value) return fail(status, decoded.value as ApiError, handle);
  // The services send JSON with every error. A 404 without it comes from a proxy in front of them. Callers treat it like
  // a busy server.
  fail(status === 404 ? 503 : status, fallbackError(status, reply.text), handle);
}

function decode(content: string): { value: unknown } | undefined {
  try {
    return { value: JSON.parse(content) };
  } catch {
    return undefined;
  }
}

const fallbackError = (status: number, detail: string): ApiError => ({ status, code: -1, msg: BUSY, detail });

/** Encodes headers and body. A caller that sets the content type has already encoded the body. */
function encode(headers: Headers, body: unknown): { headers: Record<string, string>; body?: string } {
  if (!body) return { headers: text(headers) };
  if ('content-type' in headers) return { headers: text(headers), body: String(body) };
  return {
    headers: { ...text(headers), 'content-type': 'application/json; charset=UTF-8' },
    body: typeof body === 'string' ? body : JSON.stringify(body),
  };
}

/**
 * Adds a unique parameter, so that no HTTP cache answers the request. Apple devices need it for other methods than GET,
 * too. A change and its retry have the same sequence number (`useq`), and so the same URL: the service recognizes a
 * retry by both.
 */
function unique(method: string, url: string, { useq }: Headers = {}): string {
  const isRead = method === 'GET';
  if (!isRead && !GC.apple) return url;
  lastStamp = Math.max(lastStamp + 1, Date.now());
  return `${url}${url.includes('?') ? '&' : '?'}_${isRead ? '=' : ''}${useq ?? lastStamp}`;
}

const text = (headers: Headers): Record<string, string> =>
  Object.fromEntries(Object.entries(headers).map(([name, value]) => [name, String(value)]));
