import { bindTransitionEnd, PATIENCE, removeTransition, transition, unbindTransitionEnd } from './gcss.ts';

/** Work that is due again and again, a number of milliseconds after it was last done. */
export class Job {
  readonly id = ++Animate._id;
  rate: number;
  __start = 0;

  constructor(rate: number) {
    this.rate = rate;
  }

  animate(): void {}

  /** Whether it is due; if so, the next wait begins. */
  timeout(now: number): boolean {
    const due = now - this.__start >= this.rate;
    if (due) this.__start = now;
    return due;
  }
}

export class Alarm extends Job {
  readonly onTimeout: (alarm: Alarm) => void;

  constructor(timeout: number, onTimeout: (alarm: Alarm) => void) {
    super(timeout);
    this.onTimeout = onTimeout;
  }

  override animate(): void {
    this.onTimeout(this);
  }
}

/** Runs all its jobs from one interval, which exists only while there are any. */
export class Animate {
  static _id = 1;
  readonly interval: number;
  readonly jobs = new Map<number, Job>();
  private _interval: ReturnType<typeof setInterval> | undefined;
  private _busy = false;

  constructor(interval: number) {
    this.interval = interval;
  }

  register<J extends Job>(job: J): J {
    job.__start = Date.now();
    this.jobs.set(job.id, job);
    this._interval ??= setInterval(() => this.animate(), this.interval);
    return job;
  }

  unregister(job: Job): void {
    this.jobs.delete(job.id);
    if (this.jobs.size) return;
    clearInterval(this._interval);
    this._interval = undefined;
  }

  /** One pass. A job that calls for another in the meantime gets none. */
  animate(): void {
    if (this._busy) return;
    this._busy = true;
    const now = Date.now();
    try {
      for (const job of [...this.jobs.values()]) if (this.jobs.has(job.id) && job.timeout(now)) job.animate();
    } finally {
      this._busy = false;
    }
  }

  /** Calls back once, at the first pass after the time is up. */
  alarm(timeout: number, callback: (alarm: Alarm) => void): Alarm {
    return this.register(
      new Alarm(timeout, (alarm) => {
        this.unregister(alarm);
        callback(alarm);
      }),
    );
  }
}

export const theAnimate = new Animate(10);

type Step = (element: HTMLElement) => void;

/** Runs transitions on one element, each begun from the end of the one before. */
export class Animator {
  private readonly element: HTMLElement;
  private readonly cbs: (() => void)[] = [];
  private m_timeout: ReturnType<typeof setTimeout> | undefined;
  /** The repetition under way. */
  private turns: object | undefined;

  constructor(element: HTMLElement) {
    this.element = element;
  }

  /** Hears the ends of transitions. Without it, each step ends by its timer. */
  start(): this {
    bindTransitionEnd(this.element, () => this.onEnd());
    return this;
  }

  stop(): this {
    unbindTransitionEnd(this.element);
    return this;
  }

  /** One step: it sets the styles to reach, and the callback follows when they are reached. */
  animate(step: Step, end: () => void, seconds = 0, property = 'transform'): void {
    if (!seconds) {
      removeTransition(this.element);
      step(this.element);
      return end();
    }
    transition(this.element, property, seconds);
    this.cbs.push(end);
    step(this.element);
    this.m_timeout = setTimeout(() => this.onTimeout(), seconds * PATIENCE);
  }

  /** Takes turns between two steps until `unrepeat`. */
  repeat(one: Step, two: Step, seconds: number, property?: string): void {
    const turns = {};
    this.turns = turns;
    const next = (step: Step, other: Step): void => {
      if (this.turns === turns) this.animate(step, () => next(other, step), seconds, property);
    };
    next(one, two);
  }

  unrepeat(): void {
    this.turns = undefined;
  }

  /** Goes through both steps a number of times, with a reset before each. */
  loop(
    count: number,
    reset: (step: 0 | 1) => void,
    one: Step,
    two: Step,
    seconds: number,
    property?: string,
    callback?: () => void,
  ): void {
    const next = (turn: number): void => {
      if (turn === count * 2) return callback?.();
      const second = turn % 2 === 1;
      reset(second ? 1 : 0);
      this.animate(second ? two : one, () => next(turn + 1), seconds, property);
    };
    next(0);
  }

  /** Drops the step under way: its callback does not come. */
  cancel(): void {
    clearTimeout(this.m_timeout);
    if (this.cbs.shift()) removeTransition(this.element);
  }

  /** A step that changes several styles ends with the last of them. */
  private onEnd(): void {
    if (this.element.getAnimations().some((one) => one instanceof CSSTransition)) return;
    clearTimeout(this.m_timeout);
    this.cbs.shift()?.();
  }

  private onTimeout(): void {
    removeTransition(this.element);
    this.cbs.shift()?.();
  }
}
