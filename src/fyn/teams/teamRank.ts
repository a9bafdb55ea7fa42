/*
 * Draws a team's rank, both as a small tube for use elsewhere and within a heading that links to
 * the leaderboard. The heading is returned at once and its button is filled in later, when the
 * score arrives.
 */
import { string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { onClick } from '../../widgets/taps.ts';
import { theGuilds } from '../models/guilds.ts';
import { TEAM_FARMING, type TEAM_FISHING } from '../models/leaders.ts';
import { theScores } from '../models/scores.ts';
import { moneyMarkup } from '../ui/money/price.ts';
import { getLevelColor } from '../ui/words/formats.ts';

/** Shows a rank among all teams. */
export const rankTube = (rank: number): Html =>
  html`<span class="levelTube" style="background-color: ${getLevelColor(rank)}"><i class="fi-graph-horizontal"></i> ${rank || string('labelNA')}</span>`;

/** Heading above the members of the player's team, with its rank in a contest. A tap opens the leaderboard. */
export function contestTitle(text: string, boardId: typeof TEAM_FARMING | typeof TEAM_FISHING): HTMLElement {
  const title = make('h2', 'title', make('span', '', text));
  const { guildId } = theGuilds;
  // Without a team there is nothing to rank, so the heading is just its text.
  if (!guildId) return title;
  // The awaited class is removed only when a score arrives. After a failure the button stays
  // empty, but a tap still opens the leaderboard.
  const standing = make('button', 'standing awaited');
  standing.title = string('labelLeaderBoard');
  onClick(standing, () => {
    location.hash = `#/leaderboard/${boardId}`;
  });
  title.append(standing);
  theScores.get(
    boardId,
    [guildId],
    ({ [guildId]: row }) => {
      const score = boardId === TEAM_FARMING && moneyMarkup('bb', row?.s ?? 0);
      // A team without a row gets rank 0, which rankTube shows as text instead of a number.
      setContent(standing, html`${score} ${rankTube(row?.r ?? 0)}`);
      standing.classList.remove('awaited');
    },
    () => {},
  );
  return title;
}
