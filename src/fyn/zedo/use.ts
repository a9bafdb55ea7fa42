import { dict, isText, serverText, string } from '../../core/strings.ts';
import { html } from '../../platform/markup.ts';
import { theUser } from '../../vod/users.ts';
import type { ActionReply, GameError } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { readOwnFarm } from '../models/account.ts';
import { refreshEmotes } from '../models/emotes.ts';
import type { Stack } from '../models/inventory.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import type { fyn_modal } from '../ui/dialogs/modal.ts';
import { showNotification } from '../ui/dialogs/notification.ts';
import { fyn_qtySelector } from '../ui/dialogs/qtySelector.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { onError } from '../ui/screen/failures.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import { askHowMany } from './followStack.ts';

/**
 * Lets the player use items of a stack, such as a boost. The page of the stack closes afterwards, even if the response
 * was lost.
 */
export function useStack(stack: Stack, page: fyn_modal): void {
  const close = (): void => page.close();
  if (stack.count === 1) {
    confirm({ body: string('bodyConfirmGeneric'), image: stack.itemImgUrl }, () =>
      use(page, stack, 1, close),
    );
    return;
  }
  const dialog = askHowMany(stack, { action: 'buttonUse' });
  dialog.chosen.addListener((quantity) => use(dialog, stack, quantity, close));
}

/** Uses the items. If the player has chosen a quantity, that dialog closes in any case. */
function use(dialog: fyn_modal | fyn_qtySelector, stack: Stack, quantity: number, used: () => void): void {
  const { itemDisplayName } = stack;
  const over = (): void => {
    dialog.close();
    used();
  };
  sendChange(dialog, (...callbacks) => fyn.api.doUseItem('zedo', stack.id, quantity, ...callbacks), {
    explainError: (error) => tellFailure(stack, error),
    onSuccess: (reply) => {
      over();
      showNotification({
        msg: dict('bodyUseItem', quantity, html`<b>${itemDisplayName}</b>`),
        images: [itemImage(stack)],
      });
      updateAfterUse(stack, reply);
    },
    onRefused: () => dialog instanceof fyn_qtySelector && dialog.close(),
    onLostResponse: over,
  });
}

/** Updates the game after an item was used. Not all responses mention new memberships, so the farm is loaded again. */
function updateAfterUse({ itemDisplayName }: Stack, { Accounts, Misc }: ActionReply): void {
  readOwnFarm();
  const { userId } = theUser;
  const emotes = Accounts?.[userId]?.emoticons;
  if (emotes) {
    refreshEmotes();
    const level = Misc?.itemUsed && emotes[Misc.itemUsed.stringKey];
    if (level) smokeySimple(string('bodyItemLvlUp', itemDisplayName, level));
  }
}

function tellFailure({ itemTypeName }: Stack, error: GameError): void {
  const { maxLvl } = error.data ?? {};
  const key = `errorMaxLevelReached_${itemTypeName}`;
  if (maxLvl && isText(key)) smokeySimple(serverText(key, maxLvl));
  else onError('Zedo')(error);
}
