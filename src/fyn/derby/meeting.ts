/*
 * Shows the players of a derby and counts down to its first round. `firstRound` turns a server
 * record into the options of `Meeting`, which draws the sea with its fishers and a line with a
 * `StartClock`. Later records go to `acceptRecord`, which moves the start of the running clock if
 * the meeting is otherwise the same. `untilStart` takes the round number, so it can draw the
 * countdown to other rounds too.
 */
import { dict, string } from '../../core/strings.ts';
import { make, partsOf, setContent } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { Widget } from '../../platform/widget.ts';
import type { Ranked } from '../api/derbyRecords.ts';
import type { GamesId, Seconds } from '../api/records.ts';
import { picture } from '../pictures.ts';
import { readableSeconds } from '../ui/words/durations.ts';
import { PUMP, play } from './motion.ts';
import { type DerbyRecord, seconds } from './record.ts';
import { Sea } from './sea.ts';
import { Stage, timber } from './stage.ts';

const TICK = 100;
const BEAT = 500;
/** Seconds at the end of the countdown that are animated. */
const ANIMATED = 5;

/** Counts down to the start of a round. */
class StartClock extends Widget<{ start: Seconds }> {
  /**
   * The time left is at least 0, so -1 makes the first tick draw.
   */
  private shown = -1;

  protected override create(): void {
    super.create();
    this.element.role = 'timer';
    this.tick();
    this.every(() => this.tick(), TICK);
  }

  private tick(): void {
    // Rounds up, so 2.1 seconds are shown as 3, and 0 appears only when the start is reached.
    // After that it stays at 0.
    const left = Math.max(Math.ceil(this.options.start - seconds()), 0);
    // The clock ticks ten times a second, but must redraw and pulse only once for each value.
    if (left === this.shown) return;
    this.shown = left;
    this.element.textContent = readableSeconds(left);
    if (left <= ANIMATED) play(this.element, PUMP, BEAT);
  }
}

/** Draws a line of text with a countdown to the start of a round. */
export function untilStart(line: HTMLElement, round: number, start: Seconds): StartClock {
  setContent(line, dict('bodyDerbyStarting', html`<b class="clock"></b>`, round));
  return StartClock.on(partsOf(line, 'clock').clock, { start });
}

interface MeetingOptions {
  id: string;
  start: Seconds;
  lb: Ranked[];
  /** True for spectators, who can leave. */
  watching: boolean;
  me: GamesId;
}

/** Returns the first round, if the record announces it. */
export function firstRound(record: DerbyRecord): Omit<MeetingOptions, 'me'> | undefined {
  if ('derbyStart' in record) return { ...record.data, watching: false };
  if (!('derbyRoundUpdate' in record)) return undefined;
  const { id, round, lb, status } = record.data;
  // Later rounds and the end of a derby give nothing. Whoever is not active in the first round
  // counts as a spectator.
  return round?.number === 1 ? { id, lb, start: round.start, watching: status !== 'ACTIVE' } : undefined;
}

/** Introduces the players of a derby until its first round starts. */
export class Meeting extends Stage<MeetingOptions> {
  private clock: StartClock | undefined;

  protected override create(): void {
    super.create();
    const { start, lb, me, watching } = this.options;
    const sea = make('div');
    const line = make('p');
    line.id = 'countDownString';
    const panel = timber(
      'meet',
      html`${picture('derby_menu_icon')}<h2>${string('titleDerbyStartMeet')}</h2>`,
      line,
    );
    if (watching) panel.append(this.leaveButton());
    this.element.classList.add('meeting');
    this.element.append(sea, panel);
    Sea.on(sea, { fishers: lb.map(({ userId }) => userId), me, profiles: true });
    this.clock = untilStart(line, 1, start);
  }

  override acceptRecord(record: DerbyRecord): boolean {
    const first = firstRound(record);
    const { id, lb, watching } = this.options;
    // The sea and the button to leave are drawn only once, so a record with another derby, number
    // of players or role is declined. A record without a first round is declined too, as its id is
    // then undefined.
    if (first?.id !== id || first.lb.length !== lb.length || first.watching !== watching) return false;
    this.clock?.setOptions({ start: first.start });
    return true;
  }
}
