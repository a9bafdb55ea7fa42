import { ago } from '../../../core/ago.ts';
import { now } from '../../../core/clock.ts';
import { DAY, HOUR, MINUTE, type Moment, zero } from '../../../core/dates.ts';
import { thousands } from '../../../core/format.ts';
import { numeral } from '../../../core/language.ts';
import { below } from '../../../core/path.ts';
import { serverText, string } from '../../../core/strings.ts';
import { make, partOf, partsOf, setContent } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { profiles } from '../../../vod/user/profile.ts';
import { User } from '../../../vod/user/user.ts';
import { offset } from '../../../widgets/gcss.ts';
import { pressable } from '../../../widgets/pressable.ts';
import { gc_scroll } from '../../../widgets/scroll.ts';
import { onClick } from '../../../widgets/taps.ts';
import { kp_portrait } from '../../portrait.ts';
import { KP_VERSION } from '../../user.ts';
import { find, markOpen, openScreen } from '../screen.ts';
import { leaderboard } from './leaders.html.ts';
import './texts.ts';

export interface Leader {
  userId: string;
  /** Marks the player's own row. */
  me?: boolean | 0 | 1;
  score: number;
  created?: Moment;
}

export interface LeadersOptions {
  /** Names of the lists, in the order of their tabs. */
  show: readonly string[];
  leaders: Readonly<Record<string, readonly Leader[]>>;
  /** Can change a row after its list was created. */
  onRow?: (list: string, index: number, row: HTMLElement) => void;
  onClose: () => void;
  /** The player's own score, shown as the first row of every list. */
  mine?: number;
  /** Numbers the rows. */
  rank: boolean;
  /** The game whose lists end with the day or the week. */
  game?: string;
}

/** The server's time and the end times of the lists, in milliseconds. */
interface Schedule {
  now: number;
  endDay: number;
  endWeek: number;
}

/** Number of rows that are visible at first. */
const VISIBLE_ROWS = 10;
/** Milliseconds. */
const COUNTDOWN_INTERVAL = 500;

/** Screen with the best players of a game: among friends, of the day, of the week, or of all time. */
export class kp_leaders extends Widget<LeadersOptions> {
  static override defaults = { show: ['friends', 'leadersW'], onClose: (): void => {}, rank: false };
  /** The player wants to see another player's profile. */
  readonly viewProfile = new Signal<string>();
  private readonly rows = new Map<HTMLElement, string>();
  /** End times of the daily and the weekly list. */
  private ends: Partial<Record<string, number>> = {};
  private selected = 0;
  private stopCounting = (): void => {};
  private scroller!: gc_scroll;

  protected override create(): void {
    super.create();
    const { element, options } = this;
    if (!element.childElementCount) setContent(element, leaderboard(options.show.length));
    element.classList.add('leaderboard');
    openScreen(this, options.onClose);
    find(element, '.title').textContent = string('titleLeaders');
    for (const [index, tab] of this.all('.tabs > *').entries()) this.initTab(tab, index);
    for (const [index, view] of this.all('.rankList').entries()) this.fill(view, options.show[index]);
    this.scroller = gc_scroll.on(find(element, '.ranks'), { scrollbar: 1 });
    this.onSwap(0);
    this.loadPlayers();
    if (options.game) this.readSchedule(options.game);
  }

  private all(selector: string): HTMLElement[] {
    return [...this.element.querySelectorAll<HTMLElement>(selector)];
  }

  private initTab(tab: HTMLElement, index: number): void {
    const name = this.options.show[index];
    tab.hidden = name === undefined;
    tab.textContent = serverText(`leader_${name}`);
    this.addCleanup(pressable(tab));
    onClick(tab, () => this.onSwap(index));
  }

  private fill(view: HTMLElement, name = ''): void {
    const { leaders, mine, rank, onRow } = this.options;
    const own = mine === undefined ? [] : [this.row({ userId: User.instance.userId, me: true, score: mine })];
    const others = (leaders[name] ?? []).map((leader, i) => this.row(leader, rank ? i + 1 : undefined));
    const rows = [...own, ...others];
    setContent(view, ...(rows.length ? rows : [make('p', 'nobody', string('labelEmptyList'))]));
    for (const [index, row] of rows.entries()) onRow?.(name, index, row);
  }

  private row({ userId, me, score, created }: Leader, place?: number): HTMLElement {
    const row = make(
      'button',
      `row person ${me ? 'me' : ''}`,
      html`<canvas class="photo"></canvas>${place && html`<b class="rank">${place}</b>`}
        <span class="nscore flex1"><bdi class="name dotdotdot"></bdi><small class="date">${created && ago(created, 'labelAgo')}</small></span>
        <b class="score">${thousands(score)}</b>`,
    );
    row.setAttribute('_uid', userId);
    this.rows.set(row, userId);
    onClick(row, () => this.viewProfile.publish(userId));
    return row;
  }

  /** Loads names and photos for the rows, starting with the visible ones. */
  private loadPlayers(): void {
    const { leaders, show } = this.options;
    const first = (leaders[show[0] ?? ''] ?? []).slice(0, VISIBLE_ROWS).map(({ userId }) => userId);
    const others = [...new Set(this.rows.values())].filter((userId) => !first.includes(userId));
    this.showPlayers(first, () => this.showPlayers(others));
  }

  private showPlayers(userIds: string[], done = (): void => {}): void {
    profiles(
      userIds,
      this.whileAlive((people) => {
        for (const [row, userId] of this.rows) {
          const profile = people[userId];
          if (!profile) continue;
          partsOf(row, 'name').name.textContent = profile.display ?? '';
          kp_portrait.on(partOf(row, 'photo', HTMLCanvasElement), { userId, photo: profile });
        }
        done();
      }),
    );
  }

  /** Opens a tab. */
  onSwap(tab: number): void {
    this.selected = tab;
    for (const selector of ['.tabs > *', '.rankList']) markOpen(this.all(selector), tab);
    this.countDown();
    this.scroller.resize();
    this.scrollToMe(tab);
  }

  /** Scrolls the player's own row to the middle. */
  scrollToMe(tab: number): void {
    const view = this.all('.rankList')[tab];
    const mine = view?.querySelector('.me');
    if (!mine) return;
    const middle = Math.floor(this.scroller.element.clientHeight / 2);
    this.scroller.scroll(0, middle - offset(mine, view).top);
  }

  private readSchedule(game: string): void {
    const url = below(KP_VERSION)`/crons/leaders/${game}`;
    const keep = ({ now: theirs, endDay, endWeek }: Schedule): void => {
      const clockDifference = now() - theirs;
      this.ends = { leadersD: endDay + clockDifference, leadersW: endWeek + clockDifference };
      this.countDown();
    };
    // The lists also work without the end times.
    User.instance.get(url, this.whileAlive(keep), () => {});
  }

  /** Shows the remaining time of the open list, if it has an end. */
  private countDown(): void {
    const label = this.element.querySelector<HTMLElement>('.expire');
    const end = this.ends[this.options.show[this.selected] ?? ''] ?? 0;
    this.stopCounting();
    if (!label) return;
    const count = (): void => {
      const left = end - now();
      label.classList.toggle('invisible', left < 0);
      if (left < 0) this.stopCounting();
      else label.textContent = timeLeft(left);
    };
    label.hidden = !this.options.game;
    this.stopCounting = this.every(count, COUNTDOWN_INTERVAL);
    count();
  }
}

/** Returns a text such as "in 2 days" or "01:59:59". */
export function timeLeft(time: number): string {
  if (time >= DAY) return numeral(Math.floor(time / DAY), 'labelAgoDIn');
  const parts = [time / HOUR, (time % HOUR) / MINUTE, (time % MINUTE) / 1000];
  return parts.map((part) => zero(Math.floor(part))).join(':');
}
