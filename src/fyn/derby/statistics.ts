/*
 * Turns a player's results in a finished derby into pictures and sentences. drawMedals() is shared
 * by the rows of the standings and the dialog. showStats() first collects the players whose names
 * the sentences need, and builds the dialog only when these names are there; detail() then words
 * each statistic.
 */
import { dict, serverText, string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import type { Haul, PlayerStats, Statistic } from '../api/derbyRecords.ts';
import type { GamesId } from '../api/records.ts';
import { picture } from '../pictures.ts';
import { fyn_dialog } from '../ui/dialogs/dialog.ts';
import { drawNames } from '../ui/players/names.ts';
import { portraitOf, showPortraits } from '../ui/players/portrait.ts';
import { opening } from '../ui/screen/opening.ts';
import { weightWithCommas } from '../ui/words/formats.ts';

/**
 * The type demands a picture for each medal category, so a new category does not compile until it
 * has one here.
 */
const MEDALS: Record<PlayerStats['medals'][number]['category'], string> = {
  TotalWeight: 'derby_finalStanding_medal_totalweightribbon',
  Pirate: 'derby_finalStanding_medal_pirateribbon',
  TopCatch: 'derby_finalStanding_medal_heavycatch',
};

export const drawMedals = (medals: PlayerStats['medals']): Html[] =>
  medals.map(({ category }) => picture(MEDALS[category]));

/**
 * The order must match the placeholders of the texts. A total of 6 with 1 big, 2 medium and 3
 * small fish reads "6 in all: 1 big, 2 medium, 3 small".
 */
const bySize = ({ total, sizes: { big, medium, small } }: Haul): [number, number, number, number] => [
  total,
  big,
  medium,
  small,
];

function detail(statistic: Statistic, names: Record<GamesId, Html>): Html {
  switch (statistic.category) {
    case 'Steals':
      return dict('bodyFDStatPlayerSteals', ...bySize(statistic));
    case 'TopCatch':
      return dict('bodyFDStatPlayerTopCatch', statistic.count, weightWithCommas(statistic.weight));
    case 'StolenMostFromMe':
      // The name takes placeholder 0 here, which moves the four numbers to 1 to 4.
      return dict('bodyFDStatPlayerStolenMostFromMe', names[statistic.gamesId], ...bySize(statistic));
    // A category without a sentence leaves its paragraph empty, while showStats() still prints its
    // heading.
    default:
      return html``;
  }
}

/** Shows a player's statistics and medals in a finished derby. */
export function showStats({ stats, medals }: PlayerStats, userId: GamesId, name: Html): void {
  // Only this category refers to another player. The list is empty if nobody stole from this one,
  // and the dialog still waits for the callback.
  const thieves = stats.flatMap((one) => (one.category === 'StolenMostFromMe' ? [one.gamesId] : []));
  const answered = opening();
  const show = (names: Record<GamesId, Html>): void => {
    const content = make(
      'div',
      '',
      html`
        <div class="whose">${portraitOf(userId)}<b class="name">${name}</b></div>
        ${stats.map(
          (one) => html`
            <h3>${serverText(`titleFDPlayerStatsCat${one.category}`)}</h3>
            <p>${detail(one, names)}</p>`,
        )}
        <h3>${string('labelMedals')}</h3>
        <p class="medals">${medals.length ? drawMedals(medals) : string('bodyFDNoMedals')}</p>`,
    );
    const dialog = make('div', 'playerStats');
    fyn_dialog.on(dialog, { title: string('titleFDPlayerStats'), content });
    // The portraits are filled in last, when the dialog has its content.
    showPortraits(dialog);
  };
  drawNames(thieves, answered(show));
}
