import { now } from '../../core/clock.ts';
import { endOfDay } from '../../core/dates.ts';
import { dict, string } from '../../core/strings.ts';
import { partsOf } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { onClick } from '../../widgets/taps.ts';
import type { CalendarReply } from '../api/endpoints/events.ts';
import { fyn } from '../fyn.ts';
import { theInventory } from '../models/inventory.ts';
import { type Item, theItem } from '../models/items.ts';
import { refreshWallet } from '../models/resync.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { price } from '../ui/money/price.ts';
import { act, type Request } from '../ui/screen/act.ts';
import { onError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { mainArea } from '../ui/screen/screen.ts';
import { StampScreen } from './stampScreen.ts';

type Days = NonNullable<CalendarReply['calendar']>;
type Progress = NonNullable<CalendarReply['userProgress']>;

/** It opens a day that is not today. */
const TOKEN = 12226;
const WEEK = 7;
const KINDS = ['nonVip', 'vip'] as const;

/** A month of rewards: one a day for everybody, and one for members. */
class fyn_calendar extends StampScreen {
  protected override create(): void {
    super.create();
    this.turnPage();
  }

  /** Today is another day from midnight on, by the services' clock, which is the same everywhere. */
  private turnPage(): void {
    this.read();
    this.later(() => this.turnPage(), endOfDay() - now());
  }

  protected override read(): void {
    fyn.api.getCalendar(
      this.whileHere(({ calendar, userProgress = {} }) => {
        if (!calendar) return this.leaveWith('Calendar')({ status: 404 });
        const rewards = calendar.flatMap(({ items }) => KINDS.flatMap((kind) => items[kind]));
        this.withRewards(
          rewards.map(({ itemId }) => itemId),
          () => this.open(calendar, userProgress),
        );
      }),
      this.leaveWith('Calendar'),
    );
  }

  private open(days: Days, progress: Progress): void {
    this.draw(html`
      <div id="calendarContainer" style="--columns: ${WEEK}; --rows: ${2 * Math.ceil(days.length / WEEK)}">
        <h2 class="month">${monthName()}</h2>
        <ol class="days">${days.map((day) => this.day(day, progress))}</ol>
      </div>`);
    this.element.querySelector('.today')?.scrollIntoView({ block: 'nearest' });
    onClick(partsOf(this.element, 'days').days, (target) => {
      const cell = target.closest<HTMLElement>('.cell:not(.completed)');
      const day = cell?.closest<HTMLElement>('.day');
      if (!cell || !day) return;
      if (!day.matches('.available')) return this.askToUnlock(day);
      const kind = cell.matches('.vip') ? 'vip' : 'nonVip';
      const stamp: Request = (...answer) => fyn.api.stampCalendar(kind, Number(day.dataset.day), ...answer);
      this.stamp(cell, stamp, onError('calendar'));
    });
  }

  private day({ day, items }: Days[number], { stamped, unlocked }: Progress): Html {
    const cells = KINDS.map((kind) => {
      const [reward] = items[kind];
      const label = kind === 'vip' ? `${day}, ${string('labelVip')}:` : `${day}:`;
      const looks = `${kind} ${stamped?.[day]?.[kind] ? 'completed' : ''}`;
      return reward ? this.rewardCell(reward, looks, label) : html`<span class="cell"></span>`;
    });
    const isToday = day === new Date(now()).getUTCDate();
    const isOpen = isToday || unlocked?.[day];
    return html`
      <li class="day ${isOpen && 'available'} ${isToday && 'today'}" data-day="${day}">
        <b class="number">${day}</b>${cells}
      </li>`;
  }

  /** With a token from the barn, or for its price. */
  private askToUnlock(day: HTMLElement): void {
    const answered = opening();
    const offer = answered(({ vcPrice = 0 }: Item) => {
      const body = dict('bodyUnlockCalendarDayConfirm', price({ payType: 'vc', amount: vcPrice }));
      confirm({ body }, () => this.unlock(day, 'pay'));
    });
    const use = answered(() => {
      confirm({ body: string('bodyUseCalendarUnlockItemConfirm') }, () => this.unlock(day, 'inventory'));
    });
    theInventory.search(
      ({ itemId }) => itemId === TOKEN,
      ([token]) => {
        if (token) use();
        else theItem.one(TOKEN, offer, answered(onError('calendar')));
      },
    );
  }

  private unlock(day: HTMLElement, source: 'inventory' | 'pay'): void {
    act(this, (...answer) => fyn.api.unlockCalendarDay(Number(day.dataset.day), source, ...answer), {
      context: 'calendar',
      done: () => {
        if (source === 'pay') refreshWallet();
        else theInventory.expireAll();
        day.classList.add('available');
      },
      doubted: this.whileHere(() => this.read()),
    });
  }
}

const monthName = (): string =>
  new Date(now()).toLocaleDateString(document.documentElement.lang || 'en', {
    month: 'long',
    timeZone: 'UTC',
  });

export const showCalendar = (): void => void fyn_calendar.on(mainArea());
