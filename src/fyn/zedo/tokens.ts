/*
 * Spends a token from the barn on another stack. The player picks one of the stacks that fit the
 * token, sees what it costs or brings, and confirms; then the request is sent. Crafting and
 * exchanging differ in which stacks fit, in the question and in the API call, but share the picker
 * and the final step, which closes the picker and tells the caller.
 */
import { dict, string } from '../../core/strings.ts';
import { html } from '../../platform/markup.ts';
import type { ItemId } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { type Stack, theInventory } from '../models/inventory.ts';
import { type Item, theItem } from '../models/items.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { chooseItem } from '../ui/dialogs/chooseItem.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import type { fyn_modal } from '../ui/dialogs/modal.ts';
import { price } from '../ui/money/price.ts';
import { onError, smokeyError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { type SendRequest, sendChange } from '../ui/screen/sendChange.ts';

/** Uses a token, which turns an item from the barn into an heirloom, or exchanges a gift. */
export function useToken(token: Stack, used: () => void): void {
  // Any other token is treated as one for exchanging gifts.
  const crafts = token.itemStringKey === 'MysteriousToken';
  // Selects which of the two reward lists of a gift applies. It depends on the token, not on the
  // gift.
  const kind = token.isFriend ? 'friend' : 'personal';
  // Takes the first reward of the list. The result is undefined if the stack has no such list or
  // the list is empty, and such stacks are not offered for an exchange.
  const rewardOf = ({ reGift }: Stack): ItemId | undefined => reGift?.[kind]?.[0];
  const fits = (stack: Stack): boolean => Boolean(crafts ? stack.heirloom?.spawn : rewardOf(stack));
  const answered = opening();
  const choose = answered((choices: Stack[]) => {
    const options = {
      id: 'itemPicker',
      title: string(crafts ? 'titleCraft' : 'titleReGift'),
      choices,
      empty: string('bodyNothingToUse'),
    };
    chooseItem(options, (stack, layer) => {
      const rewardId = rewardOf(stack);
      if (crafts) askToCraft(token, stack, layer, used);
      else if (rewardId) askToExchange(token, stack, rewardId, layer, used);
    });
  });
  // Searches with the same rule that later yields the reward, so the stacks offered for an
  // exchange have one.
  theInventory.search(fits, choose, answered(onError('Zedo')));
}

function askToCraft(token: Stack, stack: Stack, layer: fyn_modal, used: () => void): void {
  const answered = opening();
  const ask = answered(({ vcPrice = 0 }: Item) => {
    const body = dict('confirmHeirloomCrafting', price({ payType: 'vc', amount: vcPrice }));
    const more = html`<p class="pictures">${itemImage(stack)}</p>`;
    confirm({ body, more }, () =>
      spendToken(layer, used, (...callbacks) => fyn.api.useCraftToken(token.id, stack.id, ...callbacks)),
    );
  });
  // The price in the question belongs to the token's own catalogue item, not to the stack that is
  // crafted. A missing price counts as 0.
  theItem.one(token.itemId, ask, answered(onError('Zedo')));
}

function askToExchange(
  token: Stack,
  stack: Stack,
  rewardId: ItemId,
  layer: fyn_modal,
  used: () => void,
): void {
  const answered = opening();
  const ask = answered((reward: Item) => {
    const more = html`<p class="pictures">${itemImage(reward)}<b>${reward.itemDisplayName}</b></p>`;
    confirm({ body: string('confirmReGift', stack.itemDisplayName), more }, () =>
      spendToken(layer, used, (...callbacks) =>
        fyn.api.useReGiftToken(token.id, stack.id, rewardId, ...callbacks),
      ),
    );
  });
  // Loads the reward before asking, because the question shows its picture and name.
  theItem.one(rewardId, ask, answered(onError('Zedo')));
}

function spendToken(layer: fyn_modal, used: () => void, send: SendRequest): void {
  // The token may have been used, so it must not be offered again.
  const over = (): void => {
    // The picker closes before the caller is told, which in turn closes the page of the token.
    layer.close();
    used();
  };
  sendChange(layer, send, {
    explainError: (error) => smokeyError('Zedo', error),
    onSuccess: over,
    onLostResponse: over,
  });
}
