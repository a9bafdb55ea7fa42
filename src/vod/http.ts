import { beginning, followClock } from '../core/clock.ts';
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
import { heard, tryAgainSoon, unheard } from '../core/line.ts';
import { below, type Path, path } from '../core/path.ts';
import { sameOrigin } from '../platform/address.ts';
import { settle } from '../platform/promises.ts';
import { Signal } from '../platform/signal.ts';
import { depart, type Hear } from './order.ts';
import { sessions } from './owner.ts';

/** What the paths of the social-network service and of its billing begin with. */
export const API_VERSION = path`/1`;
export const BILLING_VERSION = path`/2`;
export const api = below(API_VERSION);
export const billing = below(BILLING_VERSION);

const TIMEOUT = 30_000;
const isOffline = (): boolean => globalThis.navigator?.onLine === false;
/** Some devices say so at all times, also while the page arrives. */
const knowsConnection = !isOffline();
/** In characters: browsers let little outlive a page, for all its requests together. */
const SHORT = 4000;
/** Out of sight, the page may go at any moment. */
const mayBeLast = (body = ''): boolean => Boolean(globalThis.document?.hidden) && body.length < SHORT;
const BUSY = 'Server is currently busy. Please try again shortly.';
let lastStamp = 0;

/**
 * Speaks JSON with the game's services. Answers 202 and 304 count as failures. A question that is lost with the line is
 * asked once more when that is back within some seconds; what acts is never sent twice.
 */
export class JsonHttp extends Http {
  /** A request leaves, such as "GET /1/languages". Those of the channel are left out: they come without end. */
  readonly asked = new Signal<string>();
  /** What was asked for ahead of its time, by the question. */
  private readonly early = new Map<string, Exchange>();
  private isAhead = false;
  /** What has been asked for in this moment, by the question. */
  private readonly shared = new Map<string, Exchange>();

  /**
   * Asks for what will soon be asked for, so that a slow connection does not wait for each answer in turn. The next to
   * ask for the same thing gets the answer, or the failure.
   */
  ahead(ask: () => void): void {
    this.isAhead = true;
    try {
      ask();
    } finally {
      this.isAhead = false;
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
    const { sync, acts, lost: isSecond, ...sent } = headers ?? {};
    const isChannel = url.includes('/tubes/');
    const question = method === 'GET' && !acts ? JSON.stringify([url, sent]) : '';
    // What the service does now may change the answers.
    if (!question) {
      this.early.clear();
      this.endMoment();
    }
    const early = this.takeEarly(question);
    const known = early ?? this.shared.get(question);
    const content = encode(sent, body);
    const handle =
      known ??
      new Exchange(
        this._normalizeUrl(unique(method, url)),
        {
          method,
          ...content,
          keepalive: Boolean(sync) || (!question && mayBeLast(content.body)),
          signal: isChannel ? undefined : AbortSignal.timeout(TIMEOUT),
        },
        // What the channel brings, nobody has asked for.
        isChannel ? (listen) => listen() : depart(!question),
      );
    const asked = performance.now();
    if (!known)
      settle(
        handle.reply,
        () => heard(asked),
        () => handle.isGivenUp || unheard(),
      );
    if (!known) settle(handle.reply, this.endMoment, this.endMoment);
    if (!known && !isChannel) this.asked.tell(`${method} ${url}`);
    if (this.isAhead && question) this.early.set(question, handle);
    else if (question && !isChannel) this.share(question, handle);
    const lost = (): void =>
      fail(503, { ...busy(503, ''), unreachable: true, ...(handle.unsent && { unsent: true }) }, handle);
    const again = (): void => void this.request(method, url, { ...headers, lost: 1 }, body, success, fail);
    // The channel is opened anew by who listens.
    const waits = question && !isChannel && !isSecond;
    settle(
      handle.reply,
      (reply) =>
        handle.hear(() => {
          if (handle !== early) followClock(handle.header('date'), handle.asked, handle.begun);
          // Whoever asks cannot go on without content, but for the channel, which may have no news.
          const isNothing = method === 'GET' && !isChannel && reply.status === 200 && !reply.text;
          if (isNothing) fail(200, busy(200, ''), handle);
          else receive(reply, handle, success, fail);
        }),
      () => handle.hear(waits && !handle.isGivenUp ? () => tryAgainSoon(again, lost) : lost),
    );
    return handle;
  }

  /**
   * Whoever asks the same in the same moment gets the same answer: a player who comes back has many messages at once, and
   * each of them asks for the farm.
   */
  private share(question: string, handle: Exchange): void {
    if (!this.shared.size) setTimeout(this.endMoment);
    this.shared.set(question, handle);
  }

  private readonly endMoment = (): void => this.shared.clear();

  /** What nobody has come for in time is no answer to a later question. */
  private takeEarly(question: string): Exchange | undefined {
    const early = this.early.get(question);
    this.early.delete(question);
    return early && Date.now() - early.asked < TIMEOUT ? early : undefined;
  }

  /** Puts the loader's prefix in front of an address. */
  _normalizeUrl(url: string): string {
    return Core._prefix ? Core._prefix + url.replace(/^\//, '') : url;
  }

  /** Reads a file as text, without the player's key. */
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

/** Adds the key of the signed-in player to what goes to the game's own services. */
export class VodHttp extends JsonHttp {
  apiKey: string | null = null;
  /** Looks for a newer key of the same player, and takes it up. The session says how. */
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
      // Another page may have renewed the key meanwhile: then nobody is signed out, and the service has not acted yet.
      const mayBeRenewed = status === 401 && key && session === sessions.count;
      const renewed = mayBeRenewed && (key !== this.apiKey || this.renewKey());
      if (renewed && this.apiKey) latest = send(fail);
      else fail(status, error, handle);
    });
    return { abort: () => latest.abort(), header: (name) => latest.header(name) };
  }
}

/** The one client of the whole page. */
export const http = new VodHttp();

interface Reply {
  status: number;
  ok: boolean;
  text: string;
}

/** One request on its way, and its reply. */
class Exchange implements RequestHandle {
  readonly asked = Date.now();
  readonly begun = beginning();
  readonly unsent = knowsConnection && isOffline();
  readonly reply: Promise<Reply>;
  private readonly ending = new AbortController();
  private headers: globalThis.Headers | undefined;
  readonly hear: Hear;

  constructor(url: string, request: RequestInit, hear: Hear = depart(false)) {
    this.hear = hear;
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

  get isGivenUp(): boolean {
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
  // A missing page is a server's stand-in at work: callers treat it like a busy server.
  fail(status === 404 ? 503 : status, busy(status, reply.text), handle);
}

function decode(content: string): { value: unknown } | undefined {
  try {
    return { value: JSON.parse(content) };
  } catch {
    return undefined;
  }
}

const busy = (status: number, detail: string): ApiError => ({ status, code: -1, msg: BUSY, detail });

/** Headers and body as they travel. A caller that names the content type has encoded its body already. */
function encode(headers: Headers, body: unknown): { headers: Record<string, string>; body?: string } {
  if (!body) return { headers: text(headers) };
  if ('content-type' in headers) return { headers: text(headers), body: String(body) };
  return {
    headers: { ...text(headers), 'content-type': 'application/json; charset=UTF-8' },
    body: typeof body === 'string' ? body : JSON.stringify(body),
  };
}

/** Keeps caches on the way from answering: Apple's need it for other requests than GET, too. */
function unique(method: string, url: string): string {
  if (method !== 'GET' && !GC.apple) return url;
  lastStamp = Math.max(lastStamp + 1, Date.now());
  return `${url}${url.includes('?') ? '&' : '?'}_${method === 'GET' ? '=' : ''}${lastStamp}`;
}

const text = (headers: Headers): Record<string, string> =>
  Object.fromEntries(Object.entries(headers).map(([name, value]) => [name, String(value)]));
