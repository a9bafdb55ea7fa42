import { string } from '../../core/strings.ts';
import { findItem } from '../ui/dialogs/chooseItem.ts';
import { showItemInfo } from './itemInfo.ts';
import './texts.ts';

/** Lets the player look up any item of the game. */
export function showPedia(word = ''): void {
  findItem(
    {
      id: 'pedia',
      title: string('labelPedia'),
      empty: string('bodyForgotToType'),
      word,
      count: (searched, count) => string('pediaSearchResultsCount', searched, count),
    },
    ({ itemId }) => showItemInfo(itemId),
  );
}
