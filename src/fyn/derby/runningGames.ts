/*
 * Shows derbies that can be watched, with one tab for each ticket tier. showActiveGames() requests
 * them and passes the answer to draw(), which builds the tabs; opening a tab fills the shared list
 * of rows through row(). A tap on a row's button only publishes the derby through the watched
 * signal, and the owner of the widget has to act on it.
 */
import { string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { latest } from '../../platform/latest.ts';
import { html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { Widget } from '../../platform/widget.ts';
import { onClick } from '../../widgets/taps.ts';
import type { RunningDerby } from '../api/derbyRecords.ts';
import { fyn } from '../fyn.ts';
import { emptyList } from '../ui/controls/emptyList.ts';
import { fyn_tabs } from '../ui/controls/tabs.ts';
import { portraitOf, showPortraits } from '../ui/players/portrait.ts';
import { onError } from '../ui/screen/failures.ts';
import { commasSimple } from '../ui/words/helpers.ts';

/** Lists the running derbies by ticket tier. The player can watch each of them. */
export class RunningGames extends Widget<{ own: string | undefined }> {
  /**
   * Without an own derby, the filter removes nothing, because no id equals undefined.
   */
  static override defaults = { own: undefined };
  readonly watched = new Signal<RunningDerby>();
  private readonly latestRequest = latest();
  private readonly list = make('div', 'gameList');

  protected override create(): void {
    super.create();
    this.element.append(make('h2', '', string('titleDerbyActiveGames')), this.list);
    this.showActiveGames();
  }

  /** Reloads the list. If that fails, or the new list is empty, the old one stays. */
  showActiveGames(): void {
    // Both callbacks are tied to this request, so that answers to different requests can be told
    // apart.
    const answered = this.latestRequest();
    const show = answered((games: RunningDerby[]) => {
      // The length is tested before the own derby is filtered out. An answer with just that one
      // therefore replaces the old list with the note for an empty list.
      if (games.length || !this.list.firstChild) this.draw(games.filter(({ id }) => id !== this.options.own));
    });
    // A failure is treated as an empty answer: the note appears if nothing was drawn before,
    // otherwise the list stays.
    const fail = answered(onError('Derby', () => show([])));
    fyn.api.getDerbyGames('ACTIVE', this.whileAlive(show), this.whileAlive(fail));
  }

  private draw(games: RunningDerby[]): void {
    if (!games.length) return setContent(this.list, emptyList(string('bodyEmptyList'), 'div'));
    // Levels 3, 1, 3 become the tiers 1 and 3. The comparison is numeric, as the default order
    // would put 10 before 2.
    const tiers = [...new Set(games.map(({ level }) => level))].sort((a, b) => a - b);
    const [strip, rows] = [make('div'), make('ul', 'rows')];
    const tabs = fyn_tabs.on(strip, {
      tabs: tiers.map((tier) => ({
        tabId: `tier_${tier}`,
        tabName: `${string('titleDerbyGamesTier')} ${tier}`,
      })),
    });
    // The listener must be in place before the first tab is selected below, since nothing else
    // fills the rows. The tabs are made from the tiers in the same order, so a tab's index also
    // finds its tier.
    tabs.open.addListener(({ index, tab }) => {
      this.element.dataset.active = tab.tabId;
      setContent(rows, ...games.filter(({ level }) => level === tiers[index]).map((game) => this.row(game)));
      showPortraits(rows);
    });
    setContent(this.list, strip, rows);
    // Each redraw with derbies goes back to the lowest tier, whichever tab was open.
    tabs.select(0);
  }

  private row(game: RunningDerby): HTMLLIElement {
    const { id, views, users } = game;
    const watch = make(
      'button',
      'button spectateBtn',
      html`<i class="fi-eye"></i>${string('labelSpectate')}`,
    );
    const seen = make('span', 'views', html`<i class="fi-eye"></i> ${commasSimple(views)}`);
    const row = make(
      'li',
      'game',
      watch,
      seen,
      make('div', 'players', html`${users.map((user) => portraitOf(user))}`),
    );
    row.id = `derby_${id}`;
    row.dataset.id = id;
    onClick(watch, () => this.watched.publish(game));
    return row;
  }
}
