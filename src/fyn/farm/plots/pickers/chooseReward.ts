/*
 * Turns the loots of a plot into a picker of rewards, and harvests with the loot table of the
 * chosen one. The path runs from the item lookup to the picker, then to the loot table, whose
 * button sends the harvest or leads to the wallet. The picker and the loot table stay open until
 * the harvest has been answered.
 */
import { string } from '../../../../core/strings.ts';
import { remove } from '../../../../platform/dom.ts';
import { busy, isBusy } from '../../../../widgets/busy.ts';
import { showLootTable, showWallet } from '../../../doors.ts';
import { fyn } from '../../../fyn.ts';
import { type Item, theItem } from '../../../models/items.ts';
import type { Plot } from '../../../models/plots.ts';
import { chooseItem } from '../../../ui/dialogs/chooseItem.ts';
import { smokeySimple } from '../../../ui/dialogs/toast.ts';
import { opening } from '../../../ui/screen/opening.ts';
import { harvest, type OnResult } from '../actions/operations.ts';

const nothing = (): void => smokeySimple(string('bodyMysteryGiftNotAvailable'));

/** Lets the player choose the reward of a harvest. Some rewards are for VIP players only. */
export function chooseReward({ itemId, occupant: { loots }, ...plot }: Plot, done: OnResult): void {
  const { nvip, vip } = loots ?? {};
  // Both lists must be present: if either is missing, there are no rewards to choose from.
  const rewards = nvip && vip ? [...nvip, ...vip] : [];
  if (!rewards.length) return nothing();
  const open = opening()((items: Item[]) => {
    // The harvested item is requested first. It can be missing, or be one of its own rewards.
    const mystery = items[0]?.itemId === itemId ? items[0] : undefined;
    // Only the leading entry is dropped. For harvested item 7 with rewards 7 and 8, the items 7,
    // 7, 8 leave 7 and 8 as choices.
    const choices = items.slice(mystery ? 1 : 0).map((item) => ({
      ...item,
      closed: Boolean(vip?.includes(item.itemId)) && !fyn.user.isVIP,
      mark: vip?.includes(item.itemId) ? string('labelVipReward') : undefined,
    }));
    const options = {
      id: 'lootOptions',
      title: string('labelChooseRewards', mystery?.itemDisplayName ?? ''),
      choices,
      empty: string('bodyMysteryGiftNotAvailable'),
    };
    chooseItem(options, ({ itemId: rewardId, closed, lootTables }, layer) => {
      const table = lootTables?.harvest;
      if (!table) return nothing();
      if (closed) smokeySimple(string('bodyVipRequired'));
      const take = (): void => {
        // Ignores further taps while a harvest is under way, so one choice is not sent twice.
        if (isBusy(layer)) return;
        harvest(
          plot,
          busy(layer)((result) => {
            const lootDialog = document.getElementById('lootTable');
            // After a refusal both dialogs stay, so the player can choose again. The caller hears
            // the result either way.
            if (result !== 'refused') {
              if (lootDialog) remove(lootDialog);
              layer.close();
            }
            done(result);
          }),
          table,
        );
      };
      // A closed reward still shows its loot table, but its button opens the subscriptions instead
      // of harvesting.
      const callback = closed ? (): void => void showWallet({ tab: 'subscription' }) : take;
      showLootTable([table], rewardId, { label: string('labelHarvest'), callback });
    });
  });
  theItem.all([itemId, ...rewards], open);
}
