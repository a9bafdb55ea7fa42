import { DAY, writeTime } from './values.ts';

const LONGEST_WAIT = 2 ** 31 - 1;

interface Event {
  time: number;
  happen: () => void;
}

/** The complete state of the services. Each test uses its own world, with its own clock. */
export class World {
  /** Milliseconds by which this clock is ahead of the system clock. */
  private ahead = 0;
  /** The current time while the clock is stopped. */
  private stopped: number | undefined;
  /** Scheduled events, the earliest first. */
  private readonly events: Event[] = [];
  /** While an event runs, the time for which it was scheduled. */
  private moment: number | undefined;
  private timer: NodeJS.Timeout | undefined;

  now(): number {
    return this.moment ?? this.stopped ?? Date.now() + this.ahead;
  }

  /** Returns the current time in the format of the services. */
  date(): string {
    return writeTime(this.now());
  }

  /** Returns the number of the current day. Days begin at midnight UTC for all players. */
  day(): number {
    return Math.floor(this.now() / DAY);
  }

  /** Returns the seconds until the end of the day. */
  restOfDay(): number {
    return Math.ceil((DAY - (this.now() % DAY)) / 1000);
  }

  /** Schedules an event and returns a function that cancels it. */
  scheduleAt(time: number, happen: () => void): () => void {
    const event = { time, happen };
    const later = this.events.findIndex((other) => other.time > time);
    this.events.splice(later < 0 ? this.events.length : later, 0, event);
    this.wait();
    return () => {
      const place = this.events.indexOf(event);
      if (place >= 0) this.events.splice(place, 1);
    };
  }

  /** Stops the clock. From now on, only `advance` moves it. */
  stop(): void {
    this.stopped = this.now();
  }

  advance(ms: number): void {
    this.ahead += ms;
    if (this.stopped) this.stopped += ms;
    this.runDueEvents();
  }

  /** Runs all events that are due, each at its scheduled time, including the events that they schedule. */
  runDueEvents(): void {
    const now = this.now();
    for (let next = this.events[0]; next && next.time <= now; next = this.events[0]) {
      this.events.shift();
      this.moment = next.time;
      try {
        next.happen();
      } catch (error) {
        console.error(error);
      }
    }
    this.moment = undefined;
    this.wait();
  }

  /** Cancels all events. */
  end(): void {
    clearTimeout(this.timer);
    this.events.length = 0;
  }

  private wait(): void {
    clearTimeout(this.timer);
    const [next] = this.events;
    if (!next || this.moment || this.stopped) return;
    const delay = Math.min(Math.max(next.time - this.now(), 0), LONGEST_WAIT);
    this.timer = setTimeout(() => this.runDueEvents(), delay).unref();
  }
}

/**
 * Defines the state of one domain. Returns a function that gives the state of an owner (a world or a player), and
 * creates it on first access.
 */
export function stateOf<Owner extends object, State>(make: (owner: Owner) => State): (owner: Owner) => State {
  const states = new WeakMap<Owner, { state: State }>();
  return (owner) => {
    let kept = states.get(owner);
    if (!kept) {
      kept = { state: make(owner) };
      states.set(owner, kept);
    }
    return kept.state;
  };
}
