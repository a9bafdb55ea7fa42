import type { TubeMessage } from './records.ts';

/** What the other pages make this one do. */
interface Listener {
  /** It is the one that listens now. */
  begin(): void;
  /** Another page has taken its place. */
  end(): void;
  /** What that one has heard. */
  hear(messages: TubeMessage[]): void;
}

interface Batch {
  userId: string;
  messages: TubeMessage[];
}

/** In milliseconds: the page before hangs up first. */
const HANDOVER = 100;

let air: BroadcastChannel | undefined;
let place: Place | undefined;

/**
 * The service talks to one page of a browser only. From now on, the one that a player has come to last listens, and tells
 * their others.
 */
export function shareMessages(): void {
  if (air || !navigator.locks) return;
  air = new BroadcastChannel('tube');
  air.onmessage = ({ data: { userId, messages } }: MessageEvent<Batch>) => {
    if (place?.userId === userId && !place.listens) place.listener.hear(messages);
  };
  document.addEventListener('visibilitychange', () => {
    if (place && !place.listens && !document.hidden) place.take();
  });
}

/** Whether this page listens for a player. Until it is its turn, the listener hears from the others. */
export function mayListen(userId: string, listener: Listener): boolean {
  if (!air) return true;
  if (place?.userId !== userId) {
    leavePages();
    place = new Place(userId, listener);
    place.take();
  }
  return place.listens;
}

export const tellPages = (userId: string, messages: TubeMessage[]): void =>
  air?.postMessage({ userId, messages } satisfies Batch);

/** This page neither listens nor hears any more. Tells whether it was the one that listened. */
export function leavePages(): boolean {
  const listened = place?.listens ?? true;
  place?.leave();
  place = undefined;
  return listened;
}

/** One page among those on which the same player plays. Who holds the lock listens. */
class Place {
  readonly userId: string;
  readonly listener: Listener;
  listens = false;
  private waits = false;
  private beginning: ReturnType<typeof setTimeout> | undefined;
  private readonly leaving = new AbortController();

  constructor(userId: string, listener: Listener) {
    this.userId = userId;
    this.listener = listener;
  }

  /** Takes the place of whoever listens. */
  take(): void {
    this.hold({ steal: true });
  }

  leave(): void {
    clearTimeout(this.beginning);
    this.leaving.abort();
  }

  /** Listens once all others have gone. */
  private wait(): void {
    if (!this.waits) this.hold({ signal: this.leaving.signal });
    this.waits = true;
  }

  private hold(options: LockOptions): void {
    const { signal } = this.leaving;
    const hold = (): Promise<void> => {
      if (options.signal) this.waits = false;
      this.beginning = setTimeout(() => this.begin(), HANDOVER);
      return new Promise((done) => signal.addEventListener('abort', () => done()));
    };
    navigator.locks.request(`tube/${this.userId}`, options, hold).catch(() => {
      if (signal.aborted) return;
      // Another page has taken the place.
      clearTimeout(this.beginning);
      if (this.listens) this.listener.end();
      this.listens = false;
      this.wait();
    });
  }

  private begin(): void {
    if (this.listens) return;
    this.listens = true;
    this.listener.begin();
  }
}
