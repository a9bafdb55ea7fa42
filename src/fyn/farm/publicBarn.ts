import { string } from '../../core/strings.ts';
import { busy, isBusy } from '../../widgets/busy.ts';
import type { PublicBarn } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { theAccount } from '../models/account.ts';
import { chooseItem } from '../ui/chooseItem.ts';
import { confirm } from '../ui/confirm.ts';
import { onError } from '../ui/failures.ts';
import { getImageUrl } from '../ui/pictures.ts';
import { smokeySimple } from '../ui/toast.ts';

/** What a farmer shows of their barn. Friends may ask for it. */
export function showPublicBarn(userId: string, name: string, { itemHash, idList }: PublicBarn): void {
  const asked = new Set(idList.filter((id) => itemHash[id]?.ur));
  const choices = idList.flatMap((id) => {
    const stack = itemHash[id];
    return stack ? [{ ...stack, id, itemImgUrl: getImageUrl(stack) }] : [];
  });
  const options = { id: 'zedoDisplay', title: string('titleZedoDisplay', name), choices, empty: '' };
  chooseItem(options, (stack, layer) => {
    if (asked.has(stack.id)) return smokeySimple(string('bodyRequestExists'));
    confirm({ body: string('bodyRequestPublicZedoItem') }, () => {
      if (isBusy(layer)) return;
      const answered = busy(layer);
      fyn.api.requestPublicZedoItem(
        userId,
        stack.id,
        answered(() => {
          asked.add(stack.id);
          theAccount.del(userId);
          smokeySimple(string('bodySuccess'));
        }),
        answered(onError('Zedo')),
      );
    });
  });
}
