import { string } from '../../core/strings.ts';
import type { ItemId } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import type { Item } from '../models/items.ts';
import { findItem } from '../ui/dialogs/chooseItem.ts';
import { onError } from '../ui/screen/failures.ts';
import { showItemInfo } from './itemInfo.ts';
import './texts.ts';

/** Lets the player look up any item of the game. VIP players see what their quests ask for. */
export function showPedia(word = ''): void {
  findItem(
    {
      id: 'pedia',
      title: string('labelPedia'),
      empty: string('bodyForgotToType'),
      word,
      count: (said, count) => string('pediaSearchResultsCount', said, count),
      found: (items, grid) => {
        if (!fyn.user.isVIP || !items.length) return;
        const mark = (wanted: Partial<Record<ItemId, unknown>>): void =>
          grid.update(
            items.map((item): Item & { wanted: boolean } => ({ ...item, wanted: item.itemId in wanted })),
          );
        fyn.api.getQuestsRequiredByItemIds(
          items.map(({ itemId }) => itemId),
          grid.whileHere(mark),
          onError(),
        );
      },
    },
    ({ itemId }) => showItemInfo(itemId),
  );
}
