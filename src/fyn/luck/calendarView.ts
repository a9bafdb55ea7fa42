import { now } from '../../core/clock.ts';
import { endOfDay } from '../../core/dates.ts';
import { dict, string } from '../../core/strings.ts';
import { partsOf } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { onClick } from '../../widgets/taps.ts';
import type { CalendarReply } from '../api/endpoints/events.ts';
import type { GameError } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { theInventory } from '../models/inventory.ts';
import { theItem } from '../models/items.ts';
import { expireBarnUnlessIncluded, refreshWallet } from '../models/resync.ts';
import type { Cost } from '../models/store.ts';
import { askToBuy, type FetchPrice, type TrackPurchase } from '../ui/money/buyAtConfirmedPrice.ts';
import type { Question } from '../ui/money/confirmPrice.ts';
import { onError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { mainArea } from '../ui/screen/screen.ts';
import { type SendRequest, sendChange } from '../ui/screen/sendChange.ts';
import { StampScreen } from './stampScreen.ts';

type Days = NonNullable<CalendarReply['calendar']>;
type Progress = NonNullable<CalendarReply['userProgress']>;
type Source = 'inventory' | 'pay';

/** Item that unlocks a day other than today. */
const TOKEN = 12226;
/** Price of a day that is unlocked with a token. */
const FREE: Cost = { payType: 'free', amount: 0 };
const WEEK = 7;
const KINDS = ['nonVip', 'vip'] as const;

/**
 * The pending purchase of a day, by API session. A calendar that opens meanwhile waits for it, so that it does not
 * offer the same day again.
 */
const unlocking = new WeakMap<object, Signal>();

/** A month of rewards: each day has one for everybody, and one for VIP players. */
class fyn_calendar extends StampScreen {
  protected override create(): void {
    super.create();
    this.turnPage();
  }

  /** Reloads the calendar at midnight. Days change by the server's clock, at the same time everywhere. */
  private turnPage(): void {
    this.read();
    this.later(() => this.turnPage(), endOfDay() - now());
  }

  protected override read(): void {
    const before = unlocking.get(fyn.api);
    if (before) return void before.addListener(this.whileAlive(() => this.read()));
    fyn.api.getCalendar(
      this.whileAlive(({ calendar, userProgress = {} }) => {
        if (!calendar) return this.leaveWith('Calendar')({ status: 404 });
        const rewards = calendar.flatMap(({ items }) => KINDS.flatMap((kind) => items[kind] ?? []));
        this.withRewards(
          rewards.map(({ itemId }) => itemId),
          () => this.open(calendar, userProgress),
        );
      }),
      this.leaveWith('Calendar'),
    );
  }

  /** Shows today's rewards in a large cell above the month. Within the month, only its number marks the current day. */
  private open(days: Days, progress: Progress): void {
    const today = days.find(({ day }) => isToday(day));
    const month = days.map((day) =>
      day === today ? html`<li class="here" aria-hidden="true">${day.day}</li>` : this.day(day, progress),
    );
    this.draw(html`
      <div id="calendarContainer" style="--rows: ${Math.ceil(days.length / WEEK)}">
        <ol class="days">${today && this.day(today, progress)}${month}</ol>
      </div>`);
    onClick(partsOf(this.element, 'days').days, (target) => {
      const cell = target.closest<HTMLElement>('.cell:not(.completed)');
      const day = cell?.closest<HTMLElement>('.day');
      if (!cell || !day) return;
      const number = Number(day.dataset.day);
      if (!day.matches('.available')) return this.askToUnlock(number);
      const kind = cell.matches('.vip') ? 'vip' : 'nonVip';
      const stamp: SendRequest = (...callbacks) => fyn.api.stampCalendar(kind, number, ...callbacks);
      this.stamp(cell, stamp, onError('calendar'));
    });
  }

  private day({ day, items }: Days[number], progress: Progress): Html {
    const { stamped } = progress;
    const cells = KINDS.map((kind) => {
      const [reward] = items[kind] ?? [];
      const label = kind === 'vip' ? `${day}, ${string('labelVip')}:` : `${day}:`;
      const looks = `${kind} ${stamped?.[day]?.[kind] ? 'completed' : ''}`;
      return reward ? this.rewardCell(reward, looks, label) : html`<span class="cell"></span>`;
    });
    const looks = `${isOpen(day, progress) ? 'available' : ''} ${when(day)}`;
    return html`
      <li class="day ${looks}" data-day="${day}">
        ${isToday(day) ? html`<h2 class="month">${today()}</h2>` : numberOf(day)}${cells}
      </li>`;
  }

  /** Lets the player unlock a day, with a token from the barn or for its price. */
  private askToUnlock(day: number): void {
    const month = monthName();
    const ask = (source: Source, cost: Cost, question: Question): void => {
      /** There is no price if the day is available by now: since midnight, or unlocked on another device. */
      const fetchPrice: FetchPrice = (success, fail) =>
        fyn.api.getCalendar(({ calendar = [], userProgress = {} }) => {
          this.whileAlive(() => this.open(calendar, userProgress))();
          const turn = Object.keys(userProgress.unlocked ?? {}).length;
          if (month !== monthName() || isOpen(day, userProgress)) success();
          else if (source === 'inventory') success(cost, turn);
          else readPrice((now) => success(now, turn), fail);
        }, fail);
      const buy = (tracked: TrackPurchase): void => this.unlock(day, source, tracked);
      askToBuy(cost, { name: 'day', context: 'calendar', question, fetchPrice, buy });
    };
    const answered = opening();
    const offer = answered((cost: Cost) =>
      ask('pay', cost, (price) => dict('bodyUnlockCalendarDayConfirm', price)),
    );
    const use = answered(() => ask('inventory', FREE, () => dict('bodyUseCalendarUnlockItemConfirm')));
    const failed = answered(onError('calendar'));
    theInventory.search(
      ({ itemId }) => itemId === TOKEN,
      ([token]) => {
        if (token) use();
        else readPrice(offer, failed);
      },
      failed,
    );
  }

  private unlock(day: number, source: Source, tracked: TrackPurchase): void {
    const { api } = fyn;
    const finished = new Signal();
    const settled = (): void => {
      unlocking.delete(api);
      finished.publish();
    };
    const open: SendRequest = (...callbacks) => {
      unlocking.set(api, finished);
      api.unlockCalendarDay(day, source, ...callbacks);
    };
    sendChange(this, tracked(open), {
      context: 'calendar',
      onSuccess: (reply) => {
        settled();
        if (source === 'pay') refreshWallet();
        else expireBarnUnlessIncluded(reply);
        this.element.querySelector(`.day[data-day="${day}"]`)?.classList.add('available');
      },
      onRefused: settled,
      onLostResponse: () => {
        settled();
        this.whileAlive(() => this.read())();
      },
    });
  }
}

function readPrice(success: (cost: Cost) => void, fail: (error: GameError) => void): void {
  theItem.expire(String(TOKEN));
  theItem.one(TOKEN, ({ vcPrice = 0 }) => success({ payType: 'vc', amount: vcPrice }), fail);
}

const daysSince = (day: number): number => new Date(now()).getUTCDate() - day;
const isToday = (day: number): boolean => daysSince(day) === 0;
const when = (day: number): string => (isToday(day) ? 'today' : daysSince(day) > 0 ? 'past' : '');
const isOpen = (day: number, { unlocked }: Progress): boolean => isToday(day) || Boolean(unlocked?.[day]);

const dates = (day?: 'numeric'): Intl.DateTimeFormat =>
  new Intl.DateTimeFormat(document.documentElement.lang || 'en', {
    month: 'long',
    day,
    timeZone: 'UTC',
    numberingSystem: 'latn',
  });
const monthName = (): string => dates().format(now());
const numberOf = (day: number | string): Html => html`<b class="number">${day}</b>`;
/** Returns the month and the day, in the order of the language. */
const today = (): (Html | string)[] =>
  dates('numeric')
    .formatToParts(now())
    .map(({ type, value }) => (type === 'day' ? numberOf(value) : value));

export const showCalendar = (): void => void fyn_calendar.on(mainArea());
