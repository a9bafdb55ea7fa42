import { string } from '../../core/strings.ts';
import { theUser } from '../../vod/users.ts';
import type { GamesId } from '../api/records.ts';
import { pickFriend } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { theAccount } from '../models/account.ts';
import { type Item, theItem } from '../models/items.ts';
import type { Cost } from '../models/store.ts';
import { getImageUrl } from '../pictures.ts';
import { chooseItem } from '../ui/dialogs/chooseItem.ts';
import { smokeyItem } from '../ui/dialogs/itemToast.ts';
import type { fyn_modal } from '../ui/dialogs/modal.ts';
import { flyToBarn } from '../ui/dialogs/receivedItem.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { confirmPrice } from '../ui/money/confirmPrice.ts';
import { onError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import './texts.ts';

interface Custom extends Item {
  cost: Cost;
  /** Limited items can only be bought for oneself. */
  limited: boolean;
}

/** Sells items that were made at players' request. They cost credits. */
export function showUserCustomsStore(): void {
  const answered = opening();
  fyn.api.getCustomItems(
    (offers) =>
      theItem.complete(
        offers,
        answered((found) => {
          const choices = found.map(({ item, vcPrice, customType }) => {
            const cost = { payType: 'vc' as const, amount: vcPrice };
            // Emotes are shown as animations.
            const isEmote = item.itemTypeName === 'emotes';
            const itemImgUrl = isEmote ? getImageUrl({ ...item, isAnimated: 1 }) : item.itemImgUrl;
            return { ...item, itemImgUrl, cost, limited: customType === 'limited' };
          });
          const options = {
            id: 'cloner',
            title: string('titleChooseItem'),
            hint: found.length ? string('bodyCustomCloner') : undefined,
            choices,
            empty: string('bodyContactCustoms'),
          };
          chooseItem(options, (custom, layer) => {
            if (custom.limited) ask(custom, theUser.userId, layer);
            else pickFriend({ includeMyself: true }, ({ id }) => id && ask(custom, id, layer));
          });
        }),
      ),
    answered(onError()),
  );
}

function ask(custom: Custom, userId: GamesId, layer: fyn_modal): void {
  const { cost, itemImgUrl: image } = custom;
  confirmPrice(cost, () => buy(custom, userId, layer), { image });
}

function buy(custom: Custom, userId: GamesId, layer: fyn_modal): void {
  sendChange(layer, (...callbacks) => fyn.api.buyCustomItem(userId, custom.itemId, ...callbacks), {
    onSuccess: () => {
      layer.close();
      if (userId !== theUser.userId) return smokeySimple(string('bodySuccess'));
      // The item may change the actions of any plot.
      theAccount.expire(userId);
      flyToBarn(custom);
      smokeyItem(custom, string('bodyBoughtCustom', custom.itemDisplayName));
    },
  });
}
