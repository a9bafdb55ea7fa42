/*
 * Shows the player's waiting reward boxes as one button for the first box, and claims it when
 * pressed. The queue comes from theCharity under the REWARD key, and a reload invalidates that key
 * first. A box with a choice opens a picker, whose selection goes to the same claim as a box with
 * fixed items. Success, refusal and a lost response each reload the queue, so the button follows
 * what the server reports.
 */
import { retryOnFailure } from '../../core/connection.ts';
import { string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { latest } from '../../platform/latest.ts';
import { html } from '../../platform/markup.ts';
import { Widget } from '../../platform/widget.ts';
import { onClick } from '../../widgets/taps.ts';
import type { GiftBox, ItemCount, OpenedBox } from '../api/endpoints/events.ts';
import type { ItemId } from '../api/records.ts';
import { showRewards } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { type Item, theItem } from '../models/items.ts';
import { expireBarnUnlessIncluded } from '../models/resync.ts';
import { theCharity } from '../models/social.ts';
import { picture } from '../pictures.ts';
import { fyn_endsIn } from '../ui/controls/countdown.ts';
import type { Choice } from '../ui/controls/itemGrid.ts';
import { chooseItem } from '../ui/dialogs/chooseItem.ts';
import type { fyn_modal } from '../ui/dialogs/modal.ts';
import { flyToBarn } from '../ui/dialogs/receivedItem.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { opening } from '../ui/screen/opening.ts';
import { sendChange } from '../ui/screen/sendChange.ts';

export const REWARD = 'derbyReward';

/** The reward boxes that the player has won. Only the first can be opened, and shows when it expires. */
export class Reward extends Widget {
  private readonly latestRequest = latest();
  /**
   * One shared callback for a retry after a failed load, the end of the countdown and each outcome
   * of a claim.
   */
  private readonly again = this.whileAlive(() => this.showRewards());

  protected override create(): void {
    super.create();
    this.element.classList.add('claim');
    this.showRewards();
  }

  /** Reloads the rewards. If that fails, none are shown until the next attempt. */
  showRewards(): void {
    // Taken anew for each load, before the request starts, because several triggers can cause
    // loads that overlap. The error path draws its empty queue through the same wrapper.
    const answered = this.latestRequest();
    const show = this.whileAlive(answered((queue: GiftBox[]) => this.draw(queue)));
    // Without this, the request below could be answered with the queue from before a claim.
    theCharity.invalidate(REWARD);
    theCharity.get(REWARD, show, (error) => {
      show([]);
      retryOnFailure(this.again)(error);
    });
  }

  private draw(queue: GiftBox[]): void {
    // Clears the old button first, so an empty queue leaves nothing to press.
    setContent(this.element);
    const [box] = queue;
    if (!box) return;
    const clock = make('b');
    // The badge counts the whole queue, including the box shown, and appears from two boxes on:
    // three boxes give ×3, a single box gives no badge.
    const button = make(
      'button',
      'claimReward',
      html`<span class="box">${picture('derby_mysterybox_rays')}${queue.length > 1 && html`<b class="count">×${queue.length}</b>`}</span>`,
      make('span', 'said', string('bodyDerbyRewardWaits'), make('small', '', clock)),
    );
    button.id = 'claimReward';
    // A box without `et` keeps an empty clock. Otherwise the end of the countdown reloads the
    // queue, which can bring up the next box.
    if (box.et) fyn_endsIn.on(clock, { endsIn: box.et }).done.addListener(this.again);
    onClick(button, () => this.open(box));
    this.element.append(button);
  }

  private open(box: GiftBox): void {
    // A choice takes precedence over fixed items. A box with neither does nothing when pressed.
    if (box.choose) chooseRewards(box.choose, (layer, chosen) => this.claim(box, layer, chosen));
    else if (box.items) this.claim(box);
  }

  /** Opens a box. If the player has chosen its content, `layer` is the picker. */
  private claim({ id }: GiftBox, layer?: fyn_modal, items?: ItemCount[]): void {
    // The request belongs to the picker if there is one, otherwise to this widget. Without chosen
    // items, `items && { items }` passes undefined.
    sendChange<OpenedBox>(
      layer ?? this,
      (...callbacks) => fyn.api.openGift(id, items && { items }, ...callbacks),
      {
        context: 'Charity',
        // Chosen items are already known here, so they are completed and fly to the barn. For a
        // fixed box, the content comes from the reply and is shown in its own view.
        onSuccess: (reply) => {
          expireBarnUnlessIncluded(reply);
          this.again();
          layer?.close();
          if (items) {
            theItem.complete(items, (chosen) => {
              for (const { item, count } of chosen) flyToBarn(item, undefined, count);
            });
            smokeySimple(string('bodyRewardReceived'));
          } else
            void showRewards(reply.data?.items ?? [], string('labelDerbyRewards'), 'derbyRewardsReceived');
        },
        // The picker closes only on status 404. After another refusal it stays open with its
        // selection, so the player can press again.
        onRefused: ({ status }) => {
          this.again();
          if (status === 404) layer?.close();
        },
        // It is unknown whether the box was opened. The reload settles that, and the picker closes
        // because its box may be gone.
        onLostResponse: () => {
          this.again();
          layer?.close();
        },
      },
    );
  }
}

type Claim = (layer: fyn_modal, items: ItemCount[]) => void;

/** Lets the player choose several items. */
function chooseRewards({ itemSelect, count }: NonNullable<GiftBox['choose']>, claim: Claim): void {
  const answered = opening();
  const show = (items: Item[]): void => {
    const chosen = new Set<ItemId>();
    const marked = (): Choice[] => items.map((item) => ({ ...item, favorite: chosen.has(item.itemId) }));
    const title = string('labelChooseDerbyRewards', count);
    const options = {
      id: 'derbyRewards',
      title,
      choices: marked(),
      empty: string('bodyEmptyList'),
      steady: true,
    };
    const layer = chooseItem(options, ({ itemId }, _, grid) => {
      // A tap toggles an item. With count 2 and items 5 and 9 chosen, a tap on 5 removes it, while
      // a tap on 7 changes nothing because the set is full.
      if (!chosen.delete(itemId) && chosen.size < count) chosen.add(itemId);
      grid.update(marked());
    });
    const button = make('button', 'button', string('buttonClaimReward'));
    layer.modal.querySelector('.modalContainer')?.append(make('div', 'footer', button));
    onClick(button, () => {
      // Taps cannot exceed `count`, so passing this check means exactly `count` different items.
      if (chosen.size < count) return smokeySimple(string('bodyMustChoose', count));
      claim(
        layer,
        [...chosen].sort((a, b) => a - b).map((itemId) => ({ itemId, count: 1 })),
      );
    });
  };
  theItem.all(itemSelect, answered(show));
}
