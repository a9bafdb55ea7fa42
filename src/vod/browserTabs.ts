import type { TubeMessage } from './records.ts';
import { theUser } from './users.ts';

/** Messages between the tabs of one player. Each module declares its own kinds next to its code. */
export interface TabNews {
  /** Messages that the polling tab has received from the server. */
  messages: TubeMessage[];
}

type Kind = keyof TabNews;
type TabListener<K extends Kind> = (content: TabNews[K]) => void;

interface News {
  userId: string;
  kind: Kind;
  content: unknown;
}

let tabChannel: BroadcastChannel | undefined;
const listeners: { [K in Kind]?: TabListener<K> } = {};
/** Messages that have arrived during startup. Undefined once `joinTabs` has delivered them. */
let early: News[] | undefined = [];

/**
 * Collects messages from the player's other tabs until `joinTabs` is called. The startup opens the channel before it
 * requests the player's data. Otherwise, it would miss the changes that follow the response.
 */
export function openTabChannel(): void {
  if (tabChannel) return;
  tabChannel = new BroadcastChannel('tabs');
  tabChannel.onmessage = ({ data }: MessageEvent<News>) => {
    if (early) early.push(data);
    else receive(data);
  };
}

/** Starts exchanging messages with the player's other tabs in this browser. */
export function joinTabs(): void {
  if (!early) return;
  openTabChannel();
  const collected = early;
  early = undefined;
  // The callers add their listeners right after this call.
  queueMicrotask(() => collected.forEach(receive));
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) tabLock?.take();
  });
}

function receive({ userId, kind, content }: News): void {
  // The types of the sending function ensure that the content matches its kind.
  if (userId && userId === theUser.userId) listeners[kind]?.(content as never);
}

export function sendToTabs<K extends Kind>(kind: K, content: TabNews[K], userId = theUser.userId): void {
  tabChannel?.postMessage({ userId, kind, content } satisfies News);
}

export function onTabMessage<K extends Kind>(kind: K, listener: TabListener<K>): void {
  Object.assign(listeners, { [kind]: listener });
}

/** Callbacks that start and stop polling in this tab. */
interface PollCallbacks {
  /** This tab polls the server from now on. */
  begin(): void;
  /** Another tab has taken over. */
  end(): void;
}

/**
 * Milliseconds. If the next poll follows at once, the server assumes that its last response has arrived. But that
 * response may have gone to a tab that was just closing. After a pause, the server sends it again.
 */
const HANDOVER = 1000;

let tabLock: TabLock | undefined;

/**
 * Whether this tab may poll for a player, as the server talks to only one tab of a browser. The tab that the player
 * visited last polls, and passes the messages on to the others.
 */
export function mayPoll(userId: string, listener: PollCallbacks): boolean {
  if (!tabChannel || !navigator.locks) return true;
  if (tabLock?.userId !== userId) {
    leaveTabs();
    tabLock = new TabLock(userId, listener);
    tabLock.take();
  }
  return tabLock.isPolling;
}

/** Stops polling in this tab. Returns whether it was the polling tab. */
export function leaveTabs(): boolean {
  const wasPolling = tabLock?.isPolling ?? true;
  tabLock?.leave();
  tabLock = undefined;
  return wasPolling;
}

/** One of the tabs in which the same player is signed in. Only the tab that holds the lock polls. */
class TabLock {
  readonly userId: string;
  readonly listener: PollCallbacks;
  isPolling = false;
  private isWaiting = false;
  /** The lock request that counts. A tab that requests the lock twice steals it from itself. */
  private latest: object | undefined;
  private readonly leaving = new AbortController();

  constructor(userId: string, listener: PollCallbacks) {
    this.userId = userId;
    this.listener = listener;
  }

  /** Takes the lock, from another tab if necessary. If the lock is free, there is no pause. */
  take(): void {
    if (!this.latest) this.hold({ ifAvailable: true }, 0);
  }

  leave(): void {
    this.leaving.abort();
  }

  /** Requests the lock again, and gets it once all other tabs have released it. */
  private wait(): void {
    if (!this.isWaiting) this.hold({ signal: this.leaving.signal }, HANDOVER);
    this.isWaiting = true;
  }

  private hold(options: LockOptions, pause: number): void {
    const { signal } = this.leaving;
    const own = {};
    let beginning: ReturnType<typeof setTimeout> | undefined;
    const held = (lock: Lock | null): Promise<void> | undefined => {
      if (options.signal) this.isWaiting = false;
      if (signal.aborted) return undefined;
      if (!lock) return void this.hold({ steal: true }, HANDOVER);
      this.latest = own;
      beginning = setTimeout(() => this.begin(), pause);
      return new Promise((done) => signal.addEventListener('abort', () => done()));
    };
    const lost = (): void => {
      clearTimeout(beginning);
      if (signal.aborted || this.latest !== own) return;
      // Another tab has stolen the lock.
      this.latest = undefined;
      if (this.isPolling) this.listener.end();
      this.isPolling = false;
      this.wait();
    };
    signal.addEventListener('abort', () => clearTimeout(beginning));
    navigator.locks.request(`tube/${this.userId}`, options, held).catch(lost);
  }

  private begin(): void {
    if (this.isPolling) return;
    this.isPolling = true;
    this.listener.begin();
  }
}
