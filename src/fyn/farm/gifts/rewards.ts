/*
 * Shows two kinds of reward dialog: a plain list of items already given, and a choice from which
 * the player claims one. Both look up the item details first and open only when these arrive. The
 * choice is sent to the server through sendChange, and the stored super gift data is expired
 * whether the claim succeeds or is refused.
 */
import { string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { theUser } from '../../../vod/users.ts';
import type { ItemId } from '../../api/records.ts';
import { fyn } from '../../fyn.ts';
import { type Item, theItem } from '../../models/items.ts';
import { theSuperGift } from '../../models/superGifts.ts';
import { itemImage } from '../../ui/controls/itemImage.ts';
import { chooseItem } from '../../ui/dialogs/chooseItem.ts';
import { fyn_dialog } from '../../ui/dialogs/dialog.ts';
import { flyToBarn, showItemWon } from '../../ui/dialogs/receivedItem.ts';
import { whenPlayerPauses, whileThere } from '../../ui/screen/opening.ts';
import { sendChange } from '../../ui/screen/sendChange.ts';

/** Lists items that the player has received. If they are already in the barn, they fly there when the dialog closes. */
export function showRewards(
  rewards: { itemId: ItemId; count: number }[],
  title: string,
  id: string,
  { isInBarn = true, closed = (): void => {} } = {},
): void {
  theItem.complete(rewards, (found) => {
    const gifts = found.map(({ item, count }) => {
      const { itemDisplayName: name } = item;
      const text = count > 1 ? string('labelItemCount', name, count) : name;
      return html`<li>${itemImage(item)}<span>${text}</span></li>`;
    });
    const element = make('div');
    element.id = id;
    const dialog = fyn_dialog.on(element, { title, content: html`<ul class="rewardList">${gifts}</ul>` });
    // The caller's callback is registered before the flights and doesn't depend on isInBarn.
    dialog.closed.addListener(closed);
    if (!isInBarn) return;
    dialog.closed.addListener(() => {
      const seen = element.querySelectorAll('.itemImage');
      // Pictures and items are paired by position, so the list must keep the order of found and
      // have exactly one item picture per entry.
      for (const [i, { item }] of found.entries()) flyToBarn(item, seen[i]);
    });
  });
}

const CHOICE = 'superGift';

/**
 * Lets the player choose a reward after a full cycle of harvests. If they have left the farm or opened something else
 * meanwhile, the choice appears when the farm is drawn again.
 */
export function showSuperGiftRewards(giftItemId: ItemId, rewardIds: ItemId[]): void {
  if (fyn.currentFarm?.userId !== theUser.userId) return;
  // Wrapped before the items are requested, so that it is tied to where the player is now and not
  // to where they are when the answer comes.
  const open = whileThere((items: Item[]) => {
    // Two calls can both be waiting for their items. The id in the document keeps the second from
    // opening another choice on top of the first.
    if (document.getElementById(CHOICE)) return;
    const owned = fyn.user.emotes ?? {};
    // Only the key matters for the mark: an emote counts as owned whatever value is stored under
    // it.
    const choices = items.map((item) => ({
      ...item,
      mark: item.itemStringKey in owned ? string('labelOwned') : undefined,
    }));
    const options = {
      id: CHOICE,
      title: string('labelSelectReward'),
      hint: string('descSuperGiftReward'),
      choices,
      empty: string('bodyEmptyList'),
      steady: true,
    };
    chooseItem(options, (item, layer) => {
      sendChange(
        layer,
        (...callbacks) => fyn.api.claimSuperGiftReward(giftItemId, item.itemId, ...callbacks),
        {
          context: 'Plot',
          onSuccess: ({ Notification: notices = [] }) => {
            theSuperGift.expireAll();
            layer.close();
            // The response may have announced the reward already.
            if (notices.some(({ type }) => type === 'rewardInfo')) return;
            showItemWon(item, { title: 'labelReward', msg: html`<b>${item.itemDisplayName}</b>` });
          },
          // A refused claim closes the choice as well, but shows no item as won.
          onRefused: () => {
            theSuperGift.expireAll();
            layer.close();
          },
        },
      );
    });
  });
  // Having the items isn't enough: the dialog also waits for a pause, and open then checks the
  // place and the duplicate.
  theItem.all(rewardIds, (items) => whenPlayerPauses(() => open(items)));
}
