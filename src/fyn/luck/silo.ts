import { now } from '../../core/clock.ts';
import { zero } from '../../core/dates.ts';
import { string } from '../../core/strings.ts';
import { addContent, make, partsOf, remove } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { Widget } from '../../platform/widget.ts';
import { onClick } from '../../widgets/taps.ts';
import type { SpinLoot } from '../api/endpoints/events.ts';
import type { Milliseconds } from '../api/records.ts';
import { setPictureVariables } from '../pictures.ts';
import { Media } from '../ui/screen/media.ts';
import { pause } from './motion.ts';
import { fyn_spinner } from './reel.ts';
import { pictureOf } from './spins.ts';
import './texts.ts';

const REELS = 3;
/** Distance that the knob can move, in multiples of its own height. */
const TRAVEL = 1.92;
/** Position of the knob at which the arm tips over. */
const OVER = 0.46;
const ENOUGH = 0.9;
const RETURN = 200;
const STROKE = 100;

const machine = (): Html => html`
  <div class="meter"><i class="water"></i></div>
  <b class="day">${string('textDay')}</b>
  ${[0, 1, 2].map((i) => html`<i class="mark" style="--i: ${i}"></i>`)}
  <i class="bracket"></i><i class="bracket low"></i>
  ${['A', 'B', 'C'].map((bird) => html`<i class="bird" data-bird="${bird}"></i>`)}
  ${[0, 1, 2].map((i) => html`<div class="reel" style="--i: ${i}"></div>`)}
  <b class="nextspin">${string('labelNextSpin')}</b>
  <b class="counter bold"></b>
  <i class="arm"></i>
  <span class="knobBG"><i></i><i></i><i></i></span>
  <button class="knob" aria-label="${string('labelSpin')}"></button>`;

const PICTURES = `dovSilo dovSilo2 reels loots meterFills meters bracket dovNext arms knobs tug`;

/** The slot machine in the silo: reels, of which some are under water, and a knob to pull. */
export class fyn_silo extends Widget {
  /** Raised when the player has pulled the knob all the way down. */
  readonly pulled = new Signal();
  /** Raised when the next spin becomes available. */
  readonly due = new Signal();
  private readonly reels: fyn_spinner[] = [];
  private counter!: fyn_counter;
  private knob!: HTMLElement;
  private busy = false;

  protected override create(): void {
    super.create();
    const { element } = this;
    element.id = 'silo';
    setPictureVariables(element, ...PICTURES.split(' '));
    addContent(element, machine());
    for (const reel of element.querySelectorAll<HTMLElement>('.reel')) this.reels.push(fyn_spinner.on(reel));
    const { counter, knob } = partsOf(element, 'counter', 'knob');
    this.knob = knob;
    this.counter = fyn_counter.on(counter);
    this.counter.over.addListener(() => this.due.publish());
    this.followFinger();
    onClick(knob, () => this.pullForPlayer());
    for (const bird of element.querySelectorAll<HTMLElement>('.bird')) onClick(bird, () => sing(this, bird));
  }

  /** Shows the given number of reels above the water. A super spin uses only the top one. */
  show(open: number, isSuper: boolean): void {
    const dry = isSuper ? 1 : Math.min(open, REELS);
    this.element.classList.toggle('super', isSuper);
    this.element.style.setProperty('--dry', String(dry));
    for (const [i, { element }] of this.reels.entries()) element.classList.toggle('drowned', i >= dry);
  }

  countTo(next: Milliseconds): void {
    this.counter.countTo(next);
  }

  /** Spins a number of reels. Resolves when they have stopped. */
  async roll(count: number): Promise<void> {
    this.setBusy(true);
    new Media('spin').loop();
    await Promise.all(this.reels.slice(0, count).map((reel) => reel.spin()));
    this.setBusy(false);
  }

  /** Tells the reels where to stop. Without a result, they stop immediately. */
  stopAt(loot?: readonly SpinLoot[]): void {
    for (const [i, reel] of this.reels.entries()) {
      if (loot) reel.stopAt(pictureOf(loot[i]));
      else reel.stop();
    }
  }

  private setBusy(busy: boolean): void {
    this.busy = busy;
    this.element.classList.toggle('busy', busy);
  }

  private followFinger(): void {
    const { knob } = this;
    let start: number | undefined;
    const pulled = (y: number): number =>
      start === undefined ? 0 : (y - start) / (knob.offsetHeight * TRAVEL);
    this.listen(
      'gc.drag.start',
      (press) => {
        press.handled = true;
        if (this.busy) return;
        start = press.y;
        this.element.classList.add('held');
      },
      knob,
    );
    this.listen('gc.drag.move', ({ y }) => this.place(pulled(y)), knob);
    this.listen(
      'gc.drag.end',
      ({ y }) => {
        const enough = pulled(y) > ENOUGH;
        start = undefined;
        this.element.classList.remove('held');
        this.place(0);
        if (enough) this.letGo();
      },
      knob,
    );
  }

  private async letGo(): Promise<void> {
    this.setBusy(true);
    new Media('pull').play();
    await pause(this, RETURN);
    this.setBusy(false);
    this.pulled.publish();
  }

  /** Moves the knob down and up again after a tap or a key press. */
  private async pullForPlayer(): Promise<void> {
    if (this.busy) return;
    this.setBusy(true);
    this.place(1);
    await pause(this, 2 * STROKE);
    this.place(0);
    await this.letGo();
  }

  /** Moves the knob. 1 is all the way down. */
  private place(position: number): void {
    const within = Math.min(Math.max(position, 0), 1);
    // Set on the knob only. On a parent, each movement would recalculate the styles of all its children.
    this.knob.style.setProperty('--pull', String(within));
    this.element.classList.toggle('over', within > OVER);
  }
}

const SONGS = 6;
const SONG = 900;

/** Plays one of the songs of a bird on the roof. */
async function sing(silo: fyn_silo, bird: HTMLElement): Promise<void> {
  const note = make('span', 'note', '♪');
  bird.append(note);
  new Media(`bird${bird.dataset.bird}${Math.ceil(Math.random() * SONGS)}`).play();
  await pause(silo, SONG);
  remove(note);
}

/** Shows the hours and minutes until the next spin. */
class fyn_counter extends Widget {
  readonly over = new Signal();
  private next: Milliseconds = 0;

  protected override create(): void {
    super.create();
    this.write();
    this.every(() => this.tick(), 1000);
  }

  /** 0 means that a spin is available now. */
  countTo(next: Milliseconds): void {
    this.next = next;
    this.write();
  }

  private tick(): void {
    this.write();
    if (!this.next || this.next > now()) return;
    // Reset first, so that the next tick does not report the same spin again.
    this.next = 0;
    this.over.publish();
  }

  private write(): void {
    const minutes = Math.floor((this.next - now()) / 60_000);
    const text =
      this.next > now() ? `${zero(Math.floor(minutes / 60))}:${zero(minutes % 60)}` : string('labelNow');
    if (text !== this.element.textContent) this.element.textContent = text;
  }
}
