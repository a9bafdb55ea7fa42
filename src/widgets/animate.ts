import {
  bindTransitionEnd,
  removeTransition,
  TRANSITION_TIMEOUT,
  transition,
  unbindTransitionEnd,
} from './gcss.ts';

/** Work that is repeated. `rate` is the number of milliseconds between two runs. */
export class Job {
  readonly id = ++Animate._id;
  rate: number;
  __start = 0;

  constructor(rate: number) {
    this.rate = rate;
  }

  animate(): void {}

  /** Returns whether the job is due. If so, the next interval begins. */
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

/** Runs all its jobs from one interval timer, which exists only while there are jobs. */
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

  /** Runs the jobs that are due. Does nothing if a running job calls it. */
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

  /** Calls back once, as soon as the time has passed. */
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

/** Runs transitions on one element. Each one starts when the previous one has ended. */
export class Animator {
  private readonly element: HTMLElement;
  private readonly cbs: (() => void)[] = [];
  private m_timeout: ReturnType<typeof setTimeout> | undefined;
  /** Identifies the current repetition. */
  private turns: object | undefined;

  constructor(element: HTMLElement) {
    this.element = element;
  }

  /** Listens to the ends of transitions. Without this, each step ends by its timer. */
  start(): this {
    bindTransitionEnd(this.element, () => this.onEnd());
    return this;
  }

  stop(): this {
    unbindTransitionEnd(this.element);
    return this;
  }

  /** Runs one step: `step` sets the final styles, and `end` runs when they are reached. */
  animate(step: Step, end: () => void, seconds = 0, property = 'transform'): void {
    if (!seconds) {
      removeTransition(this.element);
      step(this.element);
      return end();
    }
    transition(this.element, property, seconds);
    this.cbs.push(end);
    step(this.element);
    this.m_timeout = setTimeout(() => this.onTimeout(), seconds * TRANSITION_TIMEOUT);
  }

  /** Alternates between two steps until `unrepeat` is called. */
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

  /** Runs both steps `count` times. `reset` runs before each step. */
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

  /** Cancels the current step. Its callback does not run. */
  cancel(): void {
    clearTimeout(this.m_timeout);
    if (this.cbs.shift()) removeTransition(this.element);
  }

  /** A step that changes several styles ends with the last transition. */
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
