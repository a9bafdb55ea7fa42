/*
 * Builds the markup of forum posts. `postMarkup` puts the frame around the text that `writtenBy`
 * prepares, and takes the author's name as finished markup, so the names from `drawAuthors` have
 * to be there before the posts are drawn.
 */
import { string } from '../../core/strings.ts';
import { type Html, html } from '../../platform/markup.ts';
import { sanitizeHtml } from '../../platform/sanitize.ts';
import { tableFrom } from '../../vod/merge.ts';
import type { Post } from '../../vod/records.ts';
import type { GamesId } from '../api/records.ts';
import { getPeople } from '../models/people.ts';
import { processUserInput } from '../ui/controls/userInput.ts';
import { getDisplay, userLevelBadge, withLevels } from '../ui/players/names.ts';
import { portraitOf } from '../ui/players/portrait.ts';
import { timeAgo } from '../ui/words/durations.ts';
import { chart } from './chart.ts';

/** The markup of posts. */

const CHART = /<[^>]*\bid=["']?pandemicChart\b/;

/** Returns the text of a post. The staff can use HTML and insert a chart. */
export function writtenBy({ blue }: Pick<Post, 'blue'>, text: string): Html {
  // Both conditions are needed for HTML. A staff text that starts with a space or a word is
  // treated like a player's text, even if tags follow later.
  if (!blue || !text.startsWith('<')) return processUserInput(text);
  // The test reads the raw text, not the sanitized one. The chart is added after the whole text,
  // wherever its marker stands.
  return html`<div class="staffText" dir="auto">${sanitizeHtml(text)}${CHART.test(text) && chart()}</div>`;
}

export const postMarkup = (post: Post, author: Html | undefined): Html => html`
  ${portraitOf(post.userId)}
  <div class="said">
    <div class="postHead">
      <span class="author">${author}</span><small>${timeAgo(post.created)}</small>
      <button class="report" aria-label="${string('buttonReport')}"><i class="fi-flag"></i></button>
    </div>
    <div class="text">${writtenBy(post, post.msg.text)}</div>
  </div>`;

/** Returns the names of authors, with their levels. */
export function drawAuthors(
  userIds: readonly GamesId[],
  callback: (authors: Record<GamesId, Html>) => void,
): void {
  // People come first, because the levels are looked up from their `farmer` records. The callback
  // runs once, with all names together.
  getPeople(userIds, (people) =>
    withLevels((levelOf) => {
      const authors = people.map(({ userId, display, farmer }): [GamesId, Html] => {
        const isKnown = farmer.createTimeStamp > 0;
        return [userId, html`${getDisplay(farmer, display)} ${isKnown && userLevelBadge(levelOf(farmer))}`];
      });
      callback(tableFrom(authors));
    }),
  );
}
