/*
 * Picks a view by the length of a trophy list. An empty list and the footer button both lead to
 * the hash '#/blings', while a lone trophy and a choice in the dialog both end in `viewTrophy`.
 */
import { string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { theUser } from '../../vod/users.ts';
import { onClick } from '../../widgets/taps.ts';
import { progressOf, type TrophyUnderWay } from '../models/trophies.ts';
import { chooseItem } from '../ui/dialogs/chooseItem.ts';
import { viewTrophy } from './trophy.ts';

const MAX_CHOICES = 5;

/** Shows the trophies that the player is about to win. A single one opens at once. */
export function showNearest(trophies: readonly TrophyUnderWay[]): void {
  const [nearest, ...others] = trophies;
  if (!nearest) return showAll();
  if (!others.length) return viewTrophy(theUser.userId, nearest.itemId);
  const choices = trophies.slice(0, MAX_CHOICES).map((trophy) => ({ ...trophy, note: progressOf(trophy) }));
  const options = { id: 'blingProgressSplash', title: string('labelMyBlings'), choices, empty: '' };
  const layer = chooseItem(options, ({ itemId }) => viewTrophy(theUser.userId, itemId));
  // With five trophies the dialog already holds the whole list, so the button for the rest appears
  // only from the sixth.
  if (trophies.length <= MAX_CHOICES) return;
  const more = make('button', 'button quiet', string('labelMore'));
  onClick(more, showAll);
  layer.modal.querySelector('.modalContainer')?.append(make('div', 'footer', more));
}

function showAll(): void {
  location.hash = '#/blings';
}
