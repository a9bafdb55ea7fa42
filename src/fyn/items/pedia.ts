import { string } from '../../core/strings.ts';
import type { ItemId } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import type { Item } from '../models/items.ts';
import { findItem } from '../ui/dialogs/chooseItem.ts';
import { onError } from '../ui/screen/failures.ts';
import { showItemInfo } from './itemInfo.ts';
import './texts.ts';

const MOST = 500;

/** Lets the player look up any item of the game. VIP players see what their quests ask for. */
export function showPedia(word = ''): void {
  const wanted = new Set<ItemId>();
  findItem(
    {
      id: 'pedia',
      title: string('labelPedia'),
      empty: string('bodyForgotToType'),
      word,
      count: (said, count) => string('pediaSearchResultsCount', said, count),
      found: (items, grid) => {
        if (!fyn.user.isVIP || !items.length) return;
        // By then, the player may have looked for something else.
        const mark = (asked: Record<ItemId, unknown>): void => {
          for (const itemId in asked) wanted.add(Number(itemId));
          grid.update(
            grid.options.choices.map((item): Item & { wanted: boolean } => ({
              ...item,
              wanted: wanted.has(item.itemId),
            })),
          );
        };
        // The latest are seen first. An address does not hold any number of them.
        fyn.api.getQuestsRequiredByItemIds(
          items.slice(0, MOST).map(({ itemId }) => itemId),
          grid.whileHere(mark),
          onError(),
        );
      },
    },
    ({ itemId }) => showItemInfo(itemId),
  );
}
