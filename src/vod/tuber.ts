import { now } from '../core/clock.ts';
import { date } from '../core/dates.ts';
import { guid } from '../core/digest.ts';
import { GC } from '../core/gc.ts';
import type { ApiError, Fail, Ok, RequestHandle } from '../core/http.ts';
import { withQuery } from '../core/url.ts';
import { safely } from '../platform/errors.ts';
import { raise } from '../platform/events.ts';
import { joinTabs, leaveTabs, mayPoll, onTabMessage, sendToTabs } from './browserTabs.ts';
import { batchSaves } from './cache.ts';
import { theLA } from './caches/playerData.ts';
import { sessions } from './deviceOwner.ts';
import { api, http } from './http.ts';
import { messageShape } from './recordShapes.ts';
import type { TubeMessage } from './records.ts';
import { listOf } from './shapes.ts';
import { User } from './user/user.ts';

declare module '../platform/events.ts' {
  interface GcEvents {
    /** All messages that were sent while the player was away have arrived. */
    'vod.caughtUp': undefined;
  }
}

/** Milliseconds between two checks whether the poll is still pending. */
const CHECK_INTERVAL = 2000;
/** Milliseconds before a failed poll is repeated. The server answers sooner if messages are waiting. */
const PAUSE = 1000;
/** Milliseconds. The server answers a poll long before that, even without messages. */
const POLL_TIMEOUT = 120_000;
/** Number of message ids that are remembered. */
const MAX_SEEN = 1000;

/** Receives the messages of the channel. */
export class Handler {
  onError(_status: number, _error: ApiError): void {}

  /** Gets every message first. Returns true to pass it on to `handle`. */
  peek(_message: TubeMessage): boolean {
    return false;
  }

  /** Returns true if the message is done with. All others go to `toast`. */
  handle(_message: TubeMessage): boolean {
    return false;
  }

  toast(_messages: TubeMessage[]): void {}
  beginMsgs(): void {}
  endMsgs(): void {}
}

/**
 * Messages delivered in this session, to ignore duplicates from the server. A sign-out deletes the stored messages, so
 * those that the server sends again afterwards are no duplicates.
 */
const seen = new Set<string>();
/** Id of the player for whom the last poll was sent. */
let listener = '';

/** The player's message channel: a long poll that is repeated as soon as it is answered. */
export const Tuber = {
  _started: false,
  _handler: undefined as Handler | undefined,
  _toast: undefined as Pick<Handler, 'toast'> | undefined,
  _lastPoll: 0,
  _lastXhr: undefined as RequestHandle | undefined,
  _timer: undefined as ReturnType<typeof setInterval> | undefined,
  gameName: '',
  /** True while messages that were sent during the player's absence are still expected. */
  isDue: false,

  register(handler: Handler): void {
    Tuber._handler = handler;
  },

  /** Does nothing: the handler stays until another one is registered. */
  unregister(_handler: Handler): void {},

  toast(hook: Pick<Handler, 'toast'>): void {
    Tuber._toast = hook;
  },

  init(gameName: string): void {
    Tuber.gameName = gameName;
  },

  Xhr: (): RequestHandle => ({ abort: () => {}, header: () => null }),

  start(): void {
    // Without a handler, the messages would be lost.
    if (!User.instance.loggedIn() || !Tuber._handler) return;
    Tuber._timer ??= setInterval(Tuber.keepAlive, CHECK_INTERVAL);
    Tuber._lastPoll = Date.now();
    if (!Tuber._lastXhr) poll();
  },

  stop(): void {
    if (!Tuber._started) return;
    Tuber._started = false;
    abortPoll();
    clearInterval(Tuber._timer);
    Tuber._timer = undefined;
    if (leaveTabs()) unload(User.instance);
  },

  /** Repeats a poll that has failed, has had no response for too long, or belongs to another player. */
  keepAlive(): void {
    // The device's clock may have been set back since.
    const stale = Math.abs(Date.now() - Tuber._lastPoll) > POLL_TIMEOUT || listener !== User.instance.userId;
    if (!Tuber._started || !User.instance.loggedIn() || (Tuber._lastXhr && !stale)) return;
    abortPoll();
    setTimeout(() => Tuber._started && Tuber.start(), PAUSE);
  },

  /** Delivers one batch of messages. Returns true if all of them have been handled. */
  onMessage(messages: TubeMessage[]): boolean {
    // The server needs its own timestamps to determine which messages have arrived: this device's clock may be wrong.
    const last = messages.findLast(({ created }) => created)?.created;
    const fresh = messages.filter(isNew);
    const unhandled: TubeMessage[] = [];
    batchSaves(() => {
      safely(() => Tuber._handler?.beginMsgs());
      unhandled.push(...fresh.filter((message) => !handleMessage(message)));
      safely(() => Tuber._handler?.endMsgs());
      // Stored last, because the server does not send earlier messages again.
      if (last) theLA.add(date(last).getTime());
    });
    if (unhandled.length) safely(() => Tuber._toast?.toast(unhandled));
    return unhandled.length === 0;
  },

  onError(status: number, error: ApiError & { tubeId?: string; apiKey?: string }): void {
    if (status === 401) {
      User.instance.setUser(null);
      Tuber._started = false;
      leaveTabs();
      Tuber._handler?.onError(401, error);
    } else if (status === 409 && error?.tubeId) {
      User.instance.renew(error);
      Tuber.start();
    }
  },
};

/** Delivers the messages that the player's other tabs receive, even while this tab does not poll itself. */
export function shareMessages(): void {
  joinTabs();
  onTabMessage('messages', (messages) => void (Tuber._handler && Tuber.onMessage(messages)));
}

/** Sends one long poll for the player's messages. */
export function tube(me: User, success: Ok<TubeMessage[]>, fail: Fail): RequestHandle {
  const url = withQuery(api`/tubes/${me.tubeId}`, {
    la: theLA.la() || null,
    nt: GC.native.ready || null,
  });
  return me.get(url, (answer) => success(listOf(messageShape)(answer) ?? []), fail);
}

/** Tells the server that this client has stopped polling. The request outlives the page. */
export function unload(me: User): void {
  if (me.tubeId)
    http.post(
      api`/tubes/${me.tubeId}`,
      { sync: 1 },
      { unload: 1 },
      () => {},
      () => {},
    );
}

function poll(): void {
  Tuber._started = true;
  const { userId, tubeId } = User.instance;
  listener = userId;
  if (!mayPoll(userId, pollCallbacks)) return;
  const sentAt = Date.now();
  /**
   * Marks the poll as ended. Returns false if its response must be ignored, because the poll was aborted or another
   * player has signed in.
   */
  const ended = (): boolean => {
    if (Tuber._lastXhr !== request) return false;
    Tuber._lastXhr = undefined;
    return User.instance.userId === userId;
  };
  // The server answers at once if messages are waiting.
  const waiting = setTimeout(caughtUp, PAUSE);
  const request = tube(
    User.instance,
    (messages) => {
      clearTimeout(waiting);
      if (!ended()) return;
      // A message must have the same id in all tabs.
      for (const message of messages) message.msgId ||= guid();
      // Sends the next poll before these messages are handled. If the server answers at once without any news,
      // `keepAlive` sends it later.
      const waited = Date.now() - sentAt > PAUSE;
      const isNews = messages.some((message) => message.created && !isSeen(message));
      if (Tuber._started && (waited || isNews)) Tuber.start();
      if (messages.length) sendToTabs('messages', messages, userId);
      Tuber.onMessage(messages);
      caughtUp();
    },
    (status, error) => {
      clearTimeout(waiting);
      if (!ended()) return;
      // The player has a new message channel by now.
      if (User.instance.tubeId !== tubeId) Tuber.start();
      else Tuber.onError(status, error);
    },
  );
  Tuber._lastXhr = request;
}

function caughtUp(): void {
  if (!Tuber.isDue) return;
  Tuber.isDue = false;
  raise(window, 'vod.caughtUp');
}

const pollCallbacks = {
  begin: (): void => {
    if (Tuber._started) Tuber.start();
  },
  end: abortPoll,
};

/** Aborts the pending poll. Its callbacks then do nothing. */
function abortPoll(): void {
  const request = Tuber._lastXhr;
  Tuber._lastXhr = undefined;
  request?.abort();
}

const deliveryKey = ({ msgId }: TubeMessage): string => `${sessions.count}/${msgId}`;
const isSeen = (message: TubeMessage): boolean => seen.has(deliveryKey(message));

function isNew(message: TubeMessage): boolean {
  message.created = message.created ? date(message.created) : now();
  message.msgId ||= guid();
  if (isSeen(message)) return false;
  seen.add(deliveryKey(message));
  const [oldest] = seen;
  if (seen.size > MAX_SEEN && oldest) seen.delete(oldest);
  return true;
}

/** Returns true if the handler is done with the message. */
function handleMessage(message: TubeMessage): boolean {
  const handler = Tuber._handler;
  return safely(() => handler?.peek(message) && handler.handle(message)) ?? false;
}
