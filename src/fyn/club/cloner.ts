import { dict, string } from '../../core/strings.ts';
import { html } from '../../platform/markup.ts';
import { theUser } from '../../vod/users.ts';
import type { GamesId } from '../api/records.ts';
import { pickFriend } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { theAccount } from '../models/account.ts';
import { type Item, theItem } from '../models/items.ts';
import { pay } from '../ui/buyOnce.ts';
import { chooseItem } from '../ui/chooseItem.ts';
import { confirm } from '../ui/confirm.ts';
import { onError } from '../ui/failures.ts';
import { itemImage } from '../ui/itemImage.ts';
import type { fyn_modal } from '../ui/modal.ts';
import { getImageUrl } from '../ui/pictures.ts';
import { price } from '../ui/price.ts';
import { smokey, smokeySimple } from '../ui/toast.ts';
import './texts.ts';

interface Custom extends Item {
  credits: number;
  /** There are only so many of it: players buy it for themselves. */
  limited: boolean;
}

/** Sells what was made to the wish of players. It takes credits alone. */
export function showUserCustomsStore(): void {
  fyn.api.getCustomItems(
    (offers) =>
      theItem.all(
        offers.map(({ itemId }) => itemId),
        (items) => {
          const choices = offers.flatMap(({ itemId, vcPrice, customType }) => {
            const item = items.find((one) => one.itemId === itemId);
            if (!item) return [];
            const cost = { payType: 'vc' as const, amount: vcPrice };
            // Emotes show how they move.
            const isEmote = item.itemTypeName === 'emotes';
            const itemImgUrl = isEmote ? getImageUrl({ ...item, isAnimated: 1 }) : item.itemImgUrl;
            return { ...item, itemImgUrl, cost, credits: vcPrice, limited: customType === 'limited' };
          });
          const options = {
            id: 'cloner',
            title: string('titleChooseItem'),
            choices,
            empty: string('bodyContactCustoms'),
          };
          chooseItem(options, (custom, layer) => {
            if (custom.limited) ask(custom, theUser.userId, layer);
            else pickFriend((userId) => ask(custom, userId, layer));
          });
        },
      ),
    onError(),
  );
}

function ask(custom: Custom, userId: GamesId, layer: fyn_modal): void {
  const cost = price({ payType: 'vc', amount: custom.credits });
  confirm({ body: dict('bodyCreditPurchaseConfirm', cost), image: custom.itemImgUrl }, () =>
    buy(custom, userId, layer),
  );
}

function buy(custom: Custom, userId: GamesId, layer: fyn_modal): void {
  pay(layer, (...answer) => fyn.api.buyCustomItem(userId, custom.itemId, ...answer), {
    context: '',
    paid: () => {
      layer.close();
      if (userId !== theUser.userId) return smokeySimple(string('bodySuccess'));
      // It may change what can be used on any plot.
      theAccount.expire(userId);
      const said = string('bodyBoughtCustom', custom.itemDisplayName);
      smokey(html`<span class="toastPlayer">${itemImage(custom)}<span>${said}</span></span>`);
    },
  });
}
