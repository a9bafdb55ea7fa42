import { error, string } from '../../core/strings.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Widget } from '../../platform/widget.ts';
import { Alert } from '../../widgets/alert.ts';
import type { ItemCount } from '../api/endpoints/events.ts';
import type { ActionReply, GameError, ItemId } from '../api/records.ts';
import { type Item, theItem } from '../models/items.ts';
import { expireBarnUnlessIncluded } from '../models/resync.ts';
import { picture } from '../pictures.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { flyToBarn } from '../ui/dialogs/receivedItem.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { apiError } from '../ui/screen/failures.ts';
import { stepBack } from '../ui/screen/pageHead.ts';
import { Screen } from '../ui/screen/screen.ts';
import { type SendRequest, sendChange } from '../ui/screen/sendChange.ts';
import './texts.ts';

/** Status of the response if the reward was already stamped, for example on another device. */
const STAMPED_BEFORE = 400;
/** Milliseconds until the stamp has landed. */
const STAMPED = 350;

/** Base of the calendars, where the player collects rewards by stamping them. */
export abstract class StampScreen extends Screen {
  private items: Item[] = [];

  protected override create(): void {
    super.create();
    this.element.classList.add('stampScreen');
    this.setTitle(string('labelCalendar'));
  }

  protected abstract read(): void;

  /** Reports an error and leaves the screen. If the server is unreachable, offers to try again instead. */
  protected leaveWith = (context: string): ((failure: GameError) => void) =>
    this.whileAlive((failure) => {
      if (failure.unreachable) return apiError(failure, () => this.read());
      Alert.start(string('titleError'), error(context, failure.status ?? 0), undefined, () => stepBack());
    });

  protected withRewards(itemIds: ItemId[], callback: () => void): void {
    theItem.all(
      [...new Set(itemIds)],
      this.whileAlive((items) => {
        this.items = items;
        callback();
      }),
      this.leaveWith('Item'),
    );
  }

  protected rewardCell({ itemId, count }: ItemCount, classes: string, label: string): Html {
    const item = this.itemOf(itemId);
    return html`
      <button class="cell ${classes}" data-itemid="${itemId}"
        aria-label="${label} ${item?.itemDisplayName ?? ''} ×${count}">
        ${item && itemImage(item)}<span class="name">${item?.itemDisplayName}</span><span class="count">×${count}</span>
        <b class="stampLabel">${string('labelStamp')}</b>${picture('stamped', 'stamped')}
      </button>`;
  }

  /** Stamps a reward, which puts it into the barn. */
  protected stamp(cell: HTMLElement, send: SendRequest<ActionReply>, fail: (error: GameError) => void): void {
    const complete = (): void => cell.classList.add('completed', 'fresh');
    sendChange(Widget.on(cell), send, {
      onSuccess: (reply) => {
        expireBarnUnlessIncluded(reply);
        complete();
        const item = this.itemOf(Number(cell.dataset.itemid));
        if (!item) return;
        smokeySimple(string('msgStampSuccess', item.itemDisplayName));
        this.later(() => flyToBarn(item, cell), STAMPED);
      },
      explainError: (failure) => {
        if (failure.status !== STAMPED_BEFORE) return fail(failure);
        complete();
        smokeySimple(string('errorStamp400'));
      },
      onLostResponse: this.whileAlive(() => this.read()),
    });
  }

  private itemOf(itemId: ItemId): Item | undefined {
    return this.items.find((item) => item.itemId === itemId);
  }
}
