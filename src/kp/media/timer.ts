/**
 * Measures elapsed time on an interval, narrows the bar to match and reports each tick, with true
 * on the last. The elapsed time survives stop(), so a later start() resumes, and reset() is needed
 * for a full bar.
 */
const SECOND = 1000;

/** A bar that shrinks while time runs out. Times are in thousandths of a tick. */
export class Timer {
  private readonly $timer: HTMLElement | null;
  private readonly m_timeout: number;
  private readonly onTimeout: (over: boolean) => void;
  private m_elapsed = 0;
  private m_rate = SECOND;
  private ticking: ReturnType<typeof setInterval> | undefined;

  constructor(element: HTMLElement, timeout: number, onTick: (over: boolean) => void) {
    this.$timer = element.querySelector('.bar');
    this.m_timeout = timeout;
    this.onTimeout = onTick;
  }

  reset(): this {
    this.stop().m_elapsed = 0;
    return this.draw();
  }

  /** Extends the remaining time. */
  add(time: number): this {
    this.m_elapsed = Math.max(this.m_elapsed - time, 0);
    return this.draw();
  }

  draw(): this {
    const left = Math.trunc((100 * (this.m_timeout - this.m_elapsed)) / this.m_timeout);
    if (this.$timer) this.$timer.style.width = `${Math.min(left, 100)}%`;
    return this;
  }

  /**
   * Does nothing while running, even with another rate. The rate is kept for later calls without
   * one.
   */
  start(rate = this.m_rate): this {
    if (this.running()) return this;
    this.m_rate = rate;
    let last = Date.now();
    this.ticking = setInterval(() => {
      const now = Date.now();
      // Uses the time really passed, so late ticks lose nothing: at a rate of 500, 750 ms count as
      // 1500.
      this.m_elapsed += ((now - last) * SECOND) / rate;
      last = now;
      const over = this.m_elapsed >= this.m_timeout;
      // Stopping before the callback lets it call reset() and start() again.
      if (over) this.stop();
      else this.draw();
      this.onTimeout(over);
    }, rate);
    return this;
  }

  stop(): this {
    clearInterval(this.ticking);
    this.ticking = undefined;
    return this;
  }

  running(): boolean {
    return this.ticking !== undefined;
  }
}
