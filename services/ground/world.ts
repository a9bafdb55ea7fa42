import { DAY, writeTime } from './values.ts';

const LONGEST_WAIT = 2 ** 31 - 1;

interface Event {
  time: number;
  happen: () => void;
}

/** One copy of everything that the services know. Tests have worlds of their own, each with its own clock. */
export class World {
  /** How far the clock runs ahead. */
  private ahead = 0;
  /** Where the clock stands, unless it runs by itself. */
  private stopped: number | undefined;
  /** What is going to happen, in order. */
  private readonly events: Event[] = [];
  /** While something happens, the time at which it was due. */
  private moment: number | undefined;
  private timer: NodeJS.Timeout | undefined;

  now(): number {
    return this.moment ?? this.stopped ?? Date.now() + this.ahead;
  }

  /** The time now, as the services write it. */
  date(): string {
    return writeTime(this.now());
  }

  /** The number of the day. For all players, another one begins at midnight in universal time. */
  day(): number {
    return Math.floor(this.now() / DAY);
  }

  /** How many seconds are left of the day. */
  restOfDay(): number {
    return Math.ceil((DAY - (this.now() % DAY)) / 1000);
  }

  /** Lets something happen at a time. Gives the way to call it off. */
  at(time: number, happen: () => void): () => void {
    const event = { time, happen };
    const later = this.events.findIndex((other) => other.time > time);
    this.events.splice(later < 0 ? this.events.length : later, 0, event);
    this.wait();
    return () => {
      const place = this.events.indexOf(event);
      if (place >= 0) this.events.splice(place, 1);
    };
  }

  /** From now on, time passes only by hand. */
  stop(): void {
    this.stopped = this.now();
  }

  advance(ms: number): void {
    this.ahead += ms;
    if (this.stopped) this.stopped += ms;
    this.catchUp();
  }

  /** Lets all happen that is due, each thing at its own time, whatever follows from it included. */
  catchUp(): void {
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

  /** Nothing happens any more. */
  end(): void {
    clearTimeout(this.timer);
    this.events.length = 0;
  }

  private wait(): void {
    clearTimeout(this.timer);
    const [next] = this.events;
    if (!next || this.moment || this.stopped) return;
    const delay = Math.min(Math.max(next.time - this.now(), 0), LONGEST_WAIT);
    this.timer = setTimeout(() => this.catchUp(), delay).unref();
  }
}

/** The state of one domain. Each owner, be it a world or a player, has its own, made when it is first asked for. */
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
