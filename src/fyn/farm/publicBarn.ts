import { string } from '../../core/strings.ts';
import { busy, isBusy } from '../../widgets/busy.ts';
import type { BarnStack } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import type { Farm } from '../models/account.ts';
import { byItem } from '../models/inventory.ts';
import { getImageUrl } from '../pictures.ts';
import { chooseItem } from '../ui/dialogs/chooseItem.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { onError } from '../ui/screen/failures.ts';

/** What a farmer shows their friends of the barn. */
export function publicStacks({ relationship, inventory }: Farm): BarnStack[] {
  const { idList = [], itemHash = {} } = (relationship === 'friend' && inventory?.zedo) || {};
  return idList.flatMap((id) => itemHash[id] ?? []);
}

/** Lets the player ask a friend for something from their barn. */
export function showPublicBarn(farm: Farm, name: string): void {
  const stacks = publicStacks(farm);
  const choices = byItem(stacks).map((stack) => ({
    ...stack,
    itemImgUrl: getImageUrl(stack),
    note: string('labelFromZedo'),
  }));
  const options = { id: 'zedoDisplay', title: string('titleZedoDisplay', name), choices, empty: '' };
  chooseItem(options, ({ id }, layer) => {
    const stack = stacks.find((one) => one.id === id);
    if (!stack || stack.ur) return smokeySimple(string('bodyRequestExists'));
    confirm({ body: string('bodyRequestPublicZedoItem') }, () => {
      if (isBusy(layer)) return;
      const answered = busy(layer);
      fyn.api.requestPublicZedoItem(
        farm.gamesId,
        id,
        answered(() => {
          stack.ur = 1;
          smokeySimple(string('bodySuccess'));
        }),
        answered(onError('Public Zedo')),
      );
    });
  });
}
