import { now } from '../../core/clock.ts';
import { endOfDay } from '../../core/dates.ts';
import { Utils } from '../../core/language.ts';
import { dict, error, string } from '../../core/strings.ts';
import { partsOf } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Alert } from '../../widgets/alert.ts';
import { onClick } from '../../widgets/taps.ts';
import type { CalendarReply, StampKind } from '../api/endpoints/events.ts';
import type { GameError } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { theInventory } from '../models/inventory.ts';
import { type Item, theItem } from '../models/items.ts';
import { refreshWallet } from '../models/resync.ts';
import { picture } from '../pictures.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { price } from '../ui/money/price.ts';
import { act } from '../ui/screen/act.ts';
import { onError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import './texts.ts';

type Days = NonNullable<CalendarReply['calendar']>;
type Progress = NonNullable<CalendarReply['userProgress']>;

/** It opens a day that is not today. */
const TOKEN = 12226;
const STAMPED_BEFORE = 400;
const KINDS = ['nonVip', 'vip'] as const;

/** A month of rewards: one a day for everybody, and one for members. */
class fyn_calendar extends Screen {
  protected override create(): void {
    super.create();
    this.say(string('labelCalendar'));
    this.turnPage();
  }

  /** Today is another day from midnight on, by the services' clock, which is the same everywhere. */
  private turnPage(): void {
    this.read();
    this.later(() => this.turnPage(), endOfDay() - now());
  }

  private read(): void {
    fyn.api.getCalendar(
      this.whileHere(({ calendar, userProgress = {} }) => {
        if (!calendar) return leaveWith('Calendar')({ status: 404 });
        const ids = calendar.flatMap(({ items }) =>
          KINDS.flatMap((kind) => items[kind].map((one) => one.itemId)),
        );
        theItem.all(
          [...new Set(ids)],
          this.whileHere((items) =>
            this.withPictures('stamp', () => this.open(calendar, userProgress, items)),
          ),
          this.whileHere(leaveWith('Item')),
        );
      }),
      this.whileHere(leaveWith('Calendar')),
    );
  }

  private open(days: Days, progress: Progress, items: Item[]): void {
    const today = new Date(now()).getUTCDate();
    this.element.classList.add('stampScreen');
    this.draw(html`
      <div id="calendarContainer" style="--columns: 7; --rows: ${2 * Math.ceil(days.length / 7)}">
        <h2 class="month">${monthName()}</h2>
        <ol class="days">${days.map((day) => dayOf(day, progress, items, day.day === today))}</ol>
      </div>`);
    onClick(partsOf(this.element, 'days').days, (target) => {
      const cell = target.closest<HTMLElement>('.cell');
      const day = cell?.closest<HTMLElement>('.day');
      if (!cell || !day || cell.matches('.completed')) return;
      if (day.matches('.available')) this.stamp(cell, Number(day.dataset.day), items);
      else this.askToUnlock(day);
    });
  }

  private stamp(cell: HTMLElement, day: number, items: Item[]): void {
    const kind: StampKind = cell.matches('.vip') ? 'vip' : 'nonVip';
    const complete = (): void => cell.classList.add('completed', 'fresh');
    act(this, (...answer) => fyn.api.stampCalendar(kind, day, ...answer), {
      done: () => {
        theInventory.expireAll();
        complete();
        const item = items.find(({ itemId }) => itemId === Number(cell.dataset.itemid));
        if (item) smokeySimple(string('msgStampSuccess', item.itemDisplayName));
      },
      tell: (failure) => {
        if (failure.status !== STAMPED_BEFORE) return onError('calendar')(failure);
        complete();
        smokeySimple(string('errorStamp400'));
      },
      doubted: this.whileHere(() => this.read()),
    });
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

/** Says why there is nothing to see, and leads back. */
export const leaveWith =
  (context: string) =>
  ({ status = 0 }: GameError): void => {
    Alert.start(string('titleError'), error(context, status), undefined, () => history.back());
  };

function monthName(): string {
  const options = { month: 'long', timeZone: 'UTC' } as const;
  return new Date(now()).toLocaleDateString([Utils.languageId(), 'en'], options);
}

function dayOf(
  { day, items: rewards }: Days[number],
  { stamped, unlocked }: Progress,
  items: Item[],
  isToday: boolean,
): Html {
  const cells = KINDS.map((kind) => {
    const [reward] = rewards[kind];
    const item = items.find(({ itemId }) => itemId === reward?.itemId);
    if (!reward || !item) return html`<span class="cell"></span>`;
    const isDone = Boolean(stamped?.[day]?.[kind]);
    const name = `${day}: ${item.itemDisplayName} ×${reward.count}${kind === 'vip' ? ` (${string('labelVip')})` : ''}`;
    return html`
      <button class="cell ${kind} ${isDone && 'completed'}" data-itemid="${item.itemId}" aria-label="${name}">
        ${itemImage(item)}<span class="count">×${reward.count}</span>
        <b class="stampLabel">${string('labelStamp')}</b>${picture('stamped', 'stamped')}
      </button>`;
  });
  const isOpen = isToday || unlocked?.[day];
  return html`
    <li class="day ${isOpen && 'available'} ${isToday && 'today'}" data-day="${day}">
      <b class="number">${day}</b>${cells}
    </li>`;
}

export const showCalendar = (): void => void fyn_calendar.on(mainArea());
