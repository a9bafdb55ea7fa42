/*
 * Lists teams page by page and narrows the list with a search bar, two button groups and a switch.
 * Each control passes its change to updateFilters, which stores it in the shared search and
 * restarts the pages. The pages then call load with an offset, and load turns the teams it finds
 * into rows. A tap on a row opens the team's profile with a button to join.
 */
import { string } from '../../core/strings.ts';
import { make, partsOf, setContent } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { theUser } from '../../vod/users.ts';
import { onClick } from '../../widgets/taps.ts';
import { theFarmerProfile } from '../models/farmers.ts';
import { SEARCH_PAGE, type Team, type TeamSearch, theGuilds } from '../models/guilds.ts';
import { fyn_btnGroup } from '../ui/controls/buttonGroup.ts';
import { emptyList } from '../ui/controls/emptyList.ts';
import { fyn_searchBar } from '../ui/controls/searchBar.ts';
import { fyn_switch } from '../ui/controls/switch.ts';
import { fyn_pages, type PageEnded } from '../ui/dialogs/pages.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import { showTeamProfile } from './teamProfile.ts';
import './texts.ts';

/** Search for teams that are open to all. */
class TeamFinder extends Screen {
  /**
   * One object serves as long as the screen does: updateFilters changes it in place and each load
   * reads it. In casual and focus, 0 stands for all, like the btnData of the first button in both
   * groups.
   */
  private readonly wanted: TeamSearch = { name: '', casual: 0, focus: 0 };
  /**
   * Undefined until the last step of open, hence the optional call in updateFilters.
   */
  private pages: fyn_pages | undefined;

  protected override create(): void {
    super.create();
    this.setTitle(string('labelTeamFinder'));
    this.open();
    // After the player has joined a team, its row shows the new number of members.
    this.listen(
      'fyn.team',
      () => {
        const { guild } = theGuilds;
        const row = guild && document.getElementById(rowId(guild));
        // Only the content is replaced, so the row keeps its id and its place in the list. A team
        // that is not listed has no row, and nothing happens.
        if (row) setContent(row, teamButton(guild));
      },
      window,
    );
  }

  private open(): void {
    const { element, wanted } = this;
    element.id = 'guildFinder';
    this.draw(finder());
    const { name, casual, focus, focusHead, joinable, found } = partsOf(
      element,
      'name',
      'casual',
      'focus',
      'focusHead',
      'joinable',
      'found',
    );
    fyn_searchBar
      .on(name, { hint: 'textGName' })
      .searched.addListener((text) => this.updateFilters({ name: text }));
    const all = { label: string('buttonAll'), btnData: 0 };
    const spirits = [
      all,
      { label: string('labelCasual'), btnData: 1 },
      { label: string('labelCompetitive'), btnData: 2 },
    ];
    const Choice = fyn_btnGroup<number>;
    Choice.on(casual, { btnList: spirits, value: wanted.casual }).changed.addListener((value) =>
      this.updateFilters({ casual: value }),
    );
    const tastes = [
      all,
      { label: string('tabFish'), btnData: 2 },
      { label: string('tabMembers'), btnData: 3 },
    ];
    Choice.on(focus, { btnList: tastes, value: wanted.focus }).changed.addListener((value) => {
      focusHead.textContent = string(value ? 'labelFocus' : 'buttonAll');
      this.updateFilters({ focus: value });
    });
    const toggle = fyn_switch.on(joinable);
    // The switch is read when the profile arrives, not when it was tapped, so after on and off in
    // quick succession a late answer still applies the final state. When it is off, maxLevel
    // becomes undefined, which Object.assign copies over the old limit.
    toggle.changed.addListener(() =>
      theFarmerProfile.get(
        theUser.userId,
        this.whileAlive(({ numCompletedTrophies }) =>
          this.updateFilters({ maxLevel: toggle.options.on ? numCompletedTrophies : undefined }),
        ),
      ),
    );
    this.pages = fyn_pages.on(found, { size: SEARCH_PAGE, load: (...page) => this.load(...page) });
  }

  private updateFilters(changes: Partial<TeamSearch>): void {
    Object.assign(this.wanted, changes);
    this.pages?.restart();
  }

  /**
   * A full page means that more teams may follow. If the matches are an exact multiple of
   * SEARCH_PAGE, the last page comes back empty, but its offset is not 0, so the note that no team
   * was found stays away. The teams are counted rather than the rows, because that note is a row
   * too. A failed search calls ended without arguments.
   */
  private load(offset: number, ended: PageEnded): void {
    theGuilds.search(
      this.wanted,
      offset,
      (teams) => {
        const rows = teams.map(teamRow);
        if (!offset && !rows.length) rows.push(emptyList(string('bodyNoTeamFound')));
        ended(teams.length === SEARCH_PAGE, rows);
      },
      () => ended(),
    );
  }
}

const finder = () => html`
  <div class="finderHead">
    <div class="name"></div>
    <div class="choice"><span>${string('labelCompetitiveness')}</span><div class="casual"></div></div>
    <div class="choice"><span>${string('labelFocus')}</span><div class="focus"></div></div>
    <label class="choice"><span>${string('labelOnlyICanJoin')}</span><button class="joinable"></button></label>
  </div>
  <div class="teamColumns columnHeads">
    <span>${string('labelTeamName')}</span><span>${string('labelCompetitiveness')}</span>
    <span class="focusHead">${string('buttonAll')}</span><span>${string('tabMembers')}</span>
  </div>
  <ul class="found rows"></ul>`;

const rowId = ({ _id }: Team): string => `team_${_id}`;

function teamRow(team: Team): HTMLElement {
  const row = make('li', '', teamButton(team));
  row.id = rowId(team);
  return row;
}

/**
 * Missing preferences count as 1, as they do in the profile. The bdi element keeps a name written
 * from right to left from disturbing the order of the text around it.
 */
function teamButton({ _id, name, casual = 1, focus = 1, c }: Team): HTMLElement {
  const button = make(
    'button',
    'listRow teamColumns',
    html`<b><bdi>${name}</bdi></b><span>${string(theGuilds.casualStringMap[casual])}</span>
      <span>${string(theGuilds.focusStringMap[focus])}</span><span>${c}/${theGuilds.getMaxMembers()}</span>`,
  );
  onClick(button, () => showTeamProfile({ guildId: _id, showJoinBtn: true }));
  return button;
}

export const showTeamFinder = (): void => void TeamFinder.on(mainArea());
