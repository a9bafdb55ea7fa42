import { string } from '../../core/strings.ts';
import { partsOf } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { onClick } from '../../widgets/taps.ts';
import type { StampCard } from '../api/endpoints/events.ts';
import { fyn } from '../fyn.ts';
import { picture } from '../pictures.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { mainArea } from '../ui/screen/screen.ts';
import { StampScreen } from './stampScreen.ts';

const COLUMNS = 5;

/** A card with one reward a day, in a fixed order. A missed day only delays the rewards. */
class fyn_stamps extends StampScreen {
  protected override create(): void {
    super.create();
    this.read();
  }

  protected override read(): void {
    fyn.api.getStamps(
      this.whileAlive(({ calendar, userProgress = {} }) => {
        if (!calendar) return this.leaveWith('Calendar')({ status: 404 });
        this.withRewards(
          calendar.map(({ itemId }) => itemId),
          () => this.open(calendar, userProgress),
        );
      }),
      this.leaveWith('Calendar'),
    );
  }

  private open(
    days: NonNullable<StampCard['calendar']>,
    { numStamps = 0, alreadStampedToday }: NonNullable<StampCard['userProgress']>,
  ): void {
    const cells = days.map((day, i) => {
      const looks = `${day.special ? 'vip special' : ''} ${i < numStamps ? 'completed' : ''}`;
      const isNext = i === numStamps && !alreadStampedToday;
      return html`<li class="day ${isNext && 'available'}">${this.rewardCell(day, looks, `${i + 1}:`)}</li>`;
    });
    this.draw(html`
      <div id="stampContainer" style="--columns: ${COLUMNS}">
        <h2 class="month">${picture('stamp_50')}</h2>
        <ol class="days">${cells}</ol>
      </div>`);
    onClick(partsOf(this.element, 'days').days, (target) => {
      const cell = target.closest<HTMLElement>('.available > .cell:not(.completed)');
      if (!cell) return;
      this.stamp(
        cell,
        (...callbacks) => fyn.api.stamp(...callbacks),
        () => smokeySimple(string('errorStamp500')),
      );
    });
  }
}

export const showStamps = (): void => void fyn_stamps.on(mainArea());
