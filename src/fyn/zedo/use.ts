import { isUnanswered } from '../../core/http.ts';
import { dict, isText, serverText, string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { theUser } from '../../vod/users.ts';
import { busy, isBusy, showBusy } from '../../widgets/busy.ts';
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
import { doubted } from '../ui/money/buyOnce.ts';
import { onError } from '../ui/screen/failures.ts';
import { processNotification } from '../ui/screen/replies.ts';
import { followStack } from './followStack.ts';

/** Lets the player use some of a stack, such as a boost. Its page goes also where that may have worked. */
export function useStack(stack: Stack, page: fyn_modal): void {
  const { count, itemDisplayName: title } = stack;
  const used = (): void => page.close();
  const failed = (error: GameError): void => {
    tellFailure(stack, error);
    if (isUnanswered(error)) used();
  };
  if (count === 1) {
    confirm({ body: string('bodyConfirmGeneric') }, () => {
      if (isBusy(page)) return;
      const settled = showBusy(page);
      use(
        stack,
        1,
        () => {
          settled();
          used();
        },
        (error) => {
          settled();
          failed(error);
        },
      );
    });
    return;
  }
  const dialog = fyn_qtySelector.on(make('div'), { title, count, action: 'buttonUse' });
  followStack(dialog, stack.id, (left) => (left ? dialog.recount(left.count) : dialog.close()));
  dialog.chosen.hear((quantity) => {
    const answered = busy(dialog);
    const close = (): void => {
      dialog.close();
      used();
    };
    use(
      stack,
      quantity,
      answered(close),
      answered((error) => {
        dialog.close();
        failed(error);
      }),
    );
  });
}

function use(stack: Stack, quantity: number, success: () => void, fail: (error: GameError) => void): void {
  fyn.api.doUseItem(
    'zedo',
    stack.id,
    quantity,
    (reply) => {
      if (!processNotification(reply)) {
        showNotification({
          msg: dict('bodyUseItem', quantity, html`<b>${stack.itemDisplayName}</b>`),
          images: [itemImage(stack)],
        });
      }
      takeUp(stack, reply);
      success();
    },
    fail,
  );
}

/** What an item does to its owner shows all over the game. Not all answers tell of new memberships. */
function takeUp({ itemDisplayName }: Stack, { Accounts, Misc }: ActionReply): void {
  readOwnFarm();
  const { userId } = theUser;
  const emotes = Accounts?.[userId]?.emoticons;
  if (emotes) {
    fyn.user.emotes = emotes;
    refreshEmotes();
    const level = Misc?.itemUsed && emotes[Misc.itemUsed.stringKey];
    if (level) smokeySimple(string('bodyItemLvlUp', itemDisplayName, level));
  }
}

function tellFailure({ itemTypeName }: Stack, error: GameError): void {
  const { maxLvl } = error.data ?? {};
  const key = `errorMaxLevelReached_${itemTypeName}`;
  if (maxLvl && isText(key)) smokeySimple(serverText(key, maxLvl));
  else onError('Zedo')(doubted(error));
}
