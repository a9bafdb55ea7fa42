type Timer = ReturnType<typeof setTimeout>;
type JobId = string | number;
const ONCE = 0;
const REPEAT = 1;
/** Milliseconds, about 25 days. Browsers run a timer with a longer delay immediately. */
const LONGEST = 2 ** 31 - 1;

export interface Job {
  cb: () => void;
  /** Milliseconds: the remaining delay of a one-shot job, or the interval of a repeating one. */
  timeout: number;
  started: number;
  id: JobId;
  type: typeof ONCE | typeof REPEAT;
  /** 0 while the job is paused. */
  job: Timer | 0;
}

type Schedule =
  [callback: () => void, timeout: number] | [id: JobId | null, callback: () => void, timeout: number];

/** The client's timers by name. Each can be replaced, stopped and paused; all can be paused together. */
export class Cron {
  private mJobId = 0;
  readonly mJobs = new Map<string, Job>();

  once(...args: Schedule): JobId {
    return this.schedule(ONCE, args);
  }

  repeat(...args: Schedule): JobId {
    return this.schedule(REPEAT, args);
  }

  /** Stops a job and returns it. Returns undefined if it has already run. */
  stop(id: JobId): Job | undefined {
    const job = this.mJobs.get(String(id));
    if (!job) return undefined;
    this.mJobs.delete(String(id));
    clearTimer(job);
    return job;
  }

  pause(id: JobId): void {
    const job = this.mJobs.get(String(id));
    if (!job?.job) return;
    if (job.type === ONCE) job.timeout = Math.max(job.timeout - (Date.now() - job.started), 0);
    clearTimer(job);
    job.job = 0;
  }

  resume(id: JobId): void {
    const job = this.mJobs.get(String(id));
    if (job && !job.job) this.run(job);
  }

  pauseAll(): void {
    for (const id of this.mJobs.keys()) this.pause(id);
  }

  resumeAll(): void {
    for (const id of this.mJobs.keys()) this.resume(id);
  }

  private schedule(type: Job['type'], args: Schedule): JobId {
    const [given, cb, timeout] = args.length === 2 ? [null, ...args] : args;
    const id = given || this.freeId();
    if (this.stop(id)) console.debug(`*** Duplicate cron ${type === ONCE ? 'once' : 'repeat'} ${id}`);
    const job: Job = { cb, timeout, started: Date.now(), id, type, job: 0 };
    this.mJobs.set(String(id), job);
    this.run(job);
    return id;
  }

  private run(job: Job): void {
    job.started = Date.now();
    const delay = Math.min(job.timeout, LONGEST);
    job.job = job.type === REPEAT ? setInterval(job.cb, delay) : setTimeout(() => this.end(job), delay);
  }

  private end(job: Job): void {
    if (job.timeout > LONGEST) {
      job.timeout -= LONGEST;
      return this.run(job);
    }
    this.mJobs.delete(String(job.id));
    job.cb();
  }

  private freeId(): number {
    do this.mJobId++;
    while (this.mJobs.has(String(this.mJobId)));
    return this.mJobId;
  }
}

function clearTimer(job: Job): void {
  if (!job.job) return;
  if (job.type === REPEAT) clearInterval(job.job);
  else clearTimeout(job.job);
}

export const theCrons = new Cron();
