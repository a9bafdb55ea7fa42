import { dict, string } from '../../core/strings.ts';
import type { Html } from '../../platform/markup.ts';
import { busy } from '../../widgets/busy.ts';
import { fyn } from '../fyn.ts';
import { type Stack, theInventory } from '../models/inventory.ts';
import { theItem } from '../models/items.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { smokeyItem } from '../ui/dialogs/itemToast.ts';
import type { fyn_qtySelector } from '../ui/dialogs/qtySelector.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { price } from '../ui/money/price.ts';
import { onError } from '../ui/screen/failures.ts';
import { type ChangeResult, responseCallbacks } from '../ui/screen/sendChange.ts';
import { askHowMany } from './followStack.ts';

const SETTING = 'disableSellTrophyItemConfirm';

/**
 * Asks how many items of a stack the player wants to sell, and sells them. `sold` is also called if the response was
 * lost.
 */
export function sellStack(stack: Stack, sold: () => void = () => {}): void {
  const { sellPrice = 0, canNotSell } = stack;
  // Items without a price can be sold, too, because they occupy a slot in the barn.
  if (canNotSell) return smokeySimple(string('bodyCannotSell'));
  const dialog = askHowMany(stack, { action: 'labelSell', sellPrice });
  dialog.chosen.addListener((quantity) =>
    confirmTrophySale(dialog, stack, () => {
      const answered = busy(dialog);
      sell(
        stack,
        quantity,
        answered((result) => {
          dialog.close();
          if (result !== 'refused') sold();
        }),
      );
    }),
  );
}

/** Asks for confirmation if a sale counts toward a trophy, because the player may want to wait. */
function confirmTrophySale(dialog: fyn_qtySelector, { itemId }: Stack, go: () => void): void {
  const known = busy(dialog);
  theItem.all(
    [itemId],
    known(([item]) => {
      if (!item?.trophyActionToQuestMap?.sell) return go();
      const answered = busy(dialog);
      fyn.api.getUserSettings(
        answered((settings) => (Number(settings[SETTING]) ? go() : warn(go))),
        answered(() => warn(go)),
      );
    }),
    known(onError('Zedo')),
  );
}

function warn(go: () => void): void {
  const dontShowAgainCB = (stop: boolean): void =>
    fyn.api.putUserSetting(
      SETTING,
      stop,
      () => smokeySimple(string('bodyUpdated')),
      () => smokeySimple(string('bodyActionFailed')),
    );
  confirm({ body: string('bodyConfirmSellTrophyItem'), dontShowAgainCB }, go);
}

export const soldLine = ({ itemDisplayName }: Stack, quantity: number, earned: number): Html =>
  dict('bodySellStack', quantity, itemDisplayName, price({ payType: 'bbs', amount: earned }));

/** Sells items. Reports the result, and what the player has earned. */
export function sell(
  stack: Stack,
  quantity: number,
  done: (result: ChangeResult, earned: number) => void,
): void {
  fyn.api.doSellItem(
    'zedo',
    stack.id,
    quantity,
    ...responseCallbacks({
      context: 'Zedo',
      onSuccess: (reply) => {
        if (!reply.Misc?.inventory) theInventory.takeOut(stack.id, quantity);
        const earned = reply.Misc?.monetaryChange?.bbs ?? 0;
        smokeyItem(stack, soldLine(stack, quantity, earned));
        done('succeeded', earned);
      },
      onRefused: () => done('refused', 0),
      onLostResponse: () => done('unknown', 0),
    }),
  );
}
