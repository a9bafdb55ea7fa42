import type { TubeMessage } from './records.ts';
import { theUser } from './users.ts';

/** What the tabs of one player tell one another. Each module adds its own kinds of news, beside its code. */
export interface TabNews {
  /** What the one that listens to the service has heard. */
  messages: TubeMessage[];
}

type Kind = keyof TabNews;
type Hear<K extends Kind> = (content: TabNews[K]) => void;

interface News {
  userId: string;
  kind: Kind;
  content: unknown;
}

let air: BroadcastChannel | undefined;
const listeners: { [K in Kind]?: Hear<K> } = {};

/** From now on, this tab hears what the player's other tabs of this browser tell, and is heard by them. */
export function joinTabs(): void {
  if (air) return;
  air = new BroadcastChannel('tabs');
  air.onmessage = ({ data: { userId, kind, content } }: MessageEvent<News>) => {
    // Only `tellTabs` speaks here, which holds each content to its kind.
    if (userId && userId === theUser.userId) listeners[kind]?.(content as never);
  };
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) place?.take();
  });
}

export function tellTabs<K extends Kind>(kind: K, content: TabNews[K], userId = theUser.userId): void {
  air?.postMessage({ userId, kind, content } satisfies News);
}

export function hearTabs<K extends Kind>(kind: K, listener: Hear<K>): void {
  Object.assign(listeners, { [kind]: listener });
}

/** What the other tabs make this one do. */
interface Listener {
  /** It is the one that listens to the service now. */
  begin(): void;
  /** Another tab has taken its place. */
  end(): void;
}

/**
 * In milliseconds. The service takes whoever asks at once for the one who has heard its last answer. That may have gone to
 * a tab that was just leaving: after a pause, it comes again.
 */
const HANDOVER = 1000;

let place: Place | undefined;

/**
 * Whether this tab listens for a player: the service talks to one tab of a browser only. The one that the player has come
 * to last listens, and tells the others.
 */
export function mayListen(userId: string, listener: Listener): boolean {
  if (!air || !navigator.locks) return true;
  if (place?.userId !== userId) {
    leaveTabs();
    place = new Place(userId, listener);
    place.take();
  }
  return place.listens;
}

/** This tab does not listen any more. Tells whether it was the one that did. */
export function leaveTabs(): boolean {
  const listened = place?.listens ?? true;
  place?.leave();
  place = undefined;
  return listened;
}

/** One tab among those on which the same player plays. Who holds the lock listens. */
class Place {
  readonly userId: string;
  readonly listener: Listener;
  listens = false;
  private waits = false;
  /** The hold that counts: a tab that asks twice takes the lock from itself. */
  private latest: object | undefined;
  private readonly leaving = new AbortController();

  constructor(userId: string, listener: Listener) {
    this.userId = userId;
    this.listener = listener;
  }

  /** Takes the place of whoever listens. Where nobody does, there is nobody to wait for. */
  take(): void {
    if (!this.latest) this.hold({ ifAvailable: true }, 0);
  }

  leave(): void {
    this.leaving.abort();
  }

  /** Listens once all others have gone. */
  private wait(): void {
    if (!this.waits) this.hold({ signal: this.leaving.signal }, HANDOVER);
    this.waits = true;
  }

  private hold(options: LockOptions, pause: number): void {
    const { signal } = this.leaving;
    const own = {};
    let beginning: ReturnType<typeof setTimeout> | undefined;
    const held = (lock: Lock | null): Promise<void> | undefined => {
      if (options.signal) this.waits = false;
      if (signal.aborted) return undefined;
      if (!lock) return void this.hold({ steal: true }, HANDOVER);
      this.latest = own;
      beginning = setTimeout(() => this.begin(), pause);
      return new Promise((done) => signal.addEventListener('abort', () => done()));
    };
    const lost = (): void => {
      clearTimeout(beginning);
      if (signal.aborted || this.latest !== own) return;
      // Another tab has taken the place.
      this.latest = undefined;
      if (this.listens) this.listener.end();
      this.listens = false;
      this.wait();
    };
    signal.addEventListener('abort', () => clearTimeout(beginning));
    navigator.locks.request(`tube/${this.userId}`, options, held).catch(lost);
  }

  private begin(): void {
    if (this.listens) return;
    this.listens = true;
    this.listener.begin();
  }
}
