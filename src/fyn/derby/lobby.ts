/*
 * Gives the screens before a derby a list of running games and two feedback buttons, which
 * subclasses add with `addGames` and `addFeedback`. A game raised by the list is passed on through
 * the lobby's own `watched`, so listeners need not know the list. A successful forum post calls
 * `reloadGames`, which links the two parts.
 */
import { string } from '../../core/strings.ts';
import { make, partsOf } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { settings } from '../../platform/settings.ts';
import { Signal } from '../../platform/signal.ts';
import { onClick } from '../../widgets/taps.ts';
import type { RunningDerby } from '../api/derbyRecords.ts';
import { postToForum } from './forumPost.ts';
import { RunningGames } from './runningGames.ts';
import { Stage, timber } from './stage.ts';

const feedback = (more: Html): Html => html`
  ${more}
  <button class="button quiet comment" id="btnComments">${string('buttonComment')}</button>
  <button class="button quiet bug" id="btnBug">${string('buttonBug')}</button>`;

/** Base class of the screens before a derby. Lists the derbies to watch, and has buttons for feedback. */
export class DerbyLobby<O extends object = object> extends Stage<O> {
  readonly watched = new Signal<RunningDerby>();
  private games: RunningGames | undefined;

  /** Lists the running games. `own` is the player's derby, which they cannot watch. */
  protected addGames(own?: string): void {
    const place = timber('games');
    this.element.append(place);
    this.games = RunningGames.on(place, { own });
    this.games.watched.addListener((game) => this.watched.publish(game));
  }

  /**
   * Puts the buttons in `more` before the two feedback buttons and returns the row, so a subclass
   * can look up its own buttons there.
   */
  protected addFeedback(more: Html = html``): HTMLElement {
    const row = make('div', 'buttons', feedback(more));
    this.element.append(row);
    const done = this.whileAlive(() => this.reloadGames());
    const { comment, bug } = partsOf(row, 'comment', 'bug');
    onClick(comment, () =>
      postToForum('labelDerbyPostComment', settings.DERBY_COMMENTS_FORUM_SUBJECT_ID, done),
    );
    onClick(bug, () => postToForum('labelDerbyPostBugs', settings.DERBY_BUGS_FORUM_SUBJECT_ID, done));
    return row;
  }

  /**
   * Does nothing until `addGames` has created the list, so feedback also works in a lobby without
   * games.
   */
  reloadGames(): void {
    this.games?.showActiveGames();
  }
}
