import { now } from '../../../core/clock.ts';
import { make } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import type { Milliseconds } from '../../api/records.ts';
import { readableSeconds } from '../words/durations.ts';

export interface EndsInOptions {
  endsIn: Milliseconds;
  /** Leaves out the seconds while there are hours. */
  short?: boolean;
  /** Text when no time is left. */
  over?: string;
}

/** Seconds. For this time before the end, the countdown pulses. */
const LAST = 10;

/** The remaining time, as a text that updates itself. */
export class fyn_endsIn<O extends EndsInOptions = EndsInOptions> extends Widget<O> {
  /** Fires when no time is left. Fires again if the first time was caused by a wrong device clock. */
  readonly done = new Signal();
  private isOver = false;
  private shown = '';

  protected override create(): void {
    super.create();
    this.tick();
    this.every(() => this.tick(), 1000);
  }

  private tick(): void {
    const left = Math.max(Math.ceil((this.options.endsIn - now()) / 1000), 0);
    const { short, over } = this.options;
    const text = !left && over ? over : readableSeconds(left, { showMinutes: true, trim: short });
    if (text !== this.shown) this.element.textContent = text;
    this.shown = text;
    this.element.classList.toggle('soon', left < 3600);
    this.element.classList.toggle('ending', left > 0 && left <= LAST);
    if (left > LAST) this.isOver = false;
    if (left || this.isOver) return;
    this.isOver = true;
    this.done.publish();
  }
}

export interface CountdownOptions extends EndsInOptions {
  title: string;
}

/** The remaining time, below a title. */
export class fyn_countdown extends Widget<CountdownOptions> {
  protected override create(): void {
    super.create();
    const { title, endsIn } = this.options;
    const clock = make('b');
    this.element.classList.add('countdown');
    this.element.append(make('span', '', title), clock);
    fyn_endsIn.on(clock, { endsIn });
  }
}
