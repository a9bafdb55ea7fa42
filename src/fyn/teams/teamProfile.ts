/*
 * Shows a team's details in a dialog, for a running contest or a finished one, and lets the player
 * join. The function showTeamProfile loads the team first and only then creates the dialog, so the
 * class can rely on having it. From there showContest fills two fixed elements, one with the score
 * and one with the members, and the tabs call it again to refill them. A finished contest brings
 * its own score in champion, which replaces the request for the current one.
 */
import { dateText } from '../../core/dates.ts';
import { type ApiError, isResponseLost } from '../../core/http.ts';
import { string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { latest } from '../../platform/latest.ts';
import { html } from '../../platform/markup.ts';
import { theUser } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';
import { busyEvenIfClosed } from '../../widgets/busy.ts';
import type { BoardId, Champion } from '../api/endpoints/boards.ts';
import { theFarmerProfile } from '../models/farmers.ts';
import { getFishers, getPastFishers } from '../models/fishing.ts';
import { type Team, type TeamId, theGuilds } from '../models/guilds.ts';
import { boardOf, TEAM_FARMING, TEAM_FISHING } from '../models/leaders.ts';
import { theScores } from '../models/scores.ts';
import { picture } from '../pictures.ts';
import { fyn_tabs } from '../ui/controls/tabs.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { coin } from '../ui/money/price.ts';
import { fyn_userlist } from '../ui/players/userList.ts';
import { opening } from '../ui/screen/opening.ts';
import { kilograms, numberWithCommas } from '../ui/words/formats.ts';
import { addIdleMembers, fyn_teamcatches } from './catches.ts';
import { byEarned, fyn_members, getEarned } from './members.ts';
import { panel } from './panel.ts';
import { refusalText } from './teamActions.ts';
import { rankTube } from './teamRank.ts';
import './texts.ts';

interface Shown {
  /** The contest whose score is shown. */
  boardId: BoardId;
  /** Shows a button to join the team. */
  showJoinBtn?: boolean;
  /** Shows tabs for both contests. */
  showTabs?: boolean;
  /** The team's score in a finished contest, and possibly those of its members. */
  champion?: Champion;
}

interface ProfileOptions extends DialogOptions, Shown {
  team: Team;
}

/** Dialog with the details of a team. */
class fyn_guildProfile extends fyn_dialog<ProfileOptions> {
  /**
   * Switching tabs can leave two score requests open at once. Both callbacks in showStanding are
   * wrapped with this, so that a slow answer for the tab just left does not overwrite the score of
   * the current one.
   */
  private readonly latestRequest = latest();
  private readonly standing = make('span', 'standing');
  private readonly place = make('div', 'teamMembers');

  protected override create(): void {
    super.create();
    const { team, boardId, showJoinBtn, showTabs } = this.options;
    const { name, points, created, isVIP } = team;
    this.element.id = 'guildProfile';
    this.setTitle(string('teamLevel', name, theGuilds.level(points)));
    this.$title.classList.toggle('vipName', Boolean(isVIP));
    // Copies the text of the title element, so it has to come after setTitle.
    this.$title.dataset.text = this.$title.textContent ?? '';
    this.$body.append(
      make('p', 'teamFacts', string('labelEst', dateText('yyyy/MM', created)), this.standing),
    );
    if (showJoinBtn) this.offerToJoin();
    if (showTabs) this.addTabs();
    // Added after the button facts and the tabs, which append to the same body, so that the
    // members end up below them.
    this.$body.append(this.place);
    this.showContest(boardId);
  }

  private addTabs(): void {
    // In the same order as the tabs below, because the index of a tab picks the board: 0 is
    // farming and 1 is fishing.
    const boards = [TEAM_FARMING, TEAM_FISHING];
    const tabs = fyn_tabs.on(make('div'), {
      tabs: [
        { tabId: 'member', tabName: string('tabMembers') },
        { tabId: 'fish', tabName: string('tabFish') },
      ],
    });
    // Marks the starting tab before there is a listener. Its content comes from the call to
    // showContest at the end of create.
    tabs.setActive(boards.indexOf(boardOf(this.options.boardId)));
    tabs.open.addListener(
      ({ index }) => index !== tabs.selected() && this.showContest(boards[index] ?? TEAM_FISHING),
    );
    this.$body.append(tabs.element);
  }

  /**
   * The score is requested with the boardId as given, while boardOf reduces it to one of the two
   * contests, which decides how the score and the members are drawn.
   */
  private showContest(boardId: BoardId): void {
    this.showStanding(boardId);
    setContent(this.place, this.members(boardOf(boardId) === TEAM_FARMING));
  }

  private showStanding(boardId: BoardId): void {
    const { team, champion } = this.options;
    const isFarming = boardOf(boardId) === TEAM_FARMING;
    // A missing rank and a rank of 0 differ. The call with only champion.score draws no rank at
    // all, whereas draw(0, 0) draws the tube with the text for an unranked team. This is why the
    // rank is compared with undefined and not just tested for being true.
    const draw = (points: number, rank?: number): void => {
      const amount = isFarming ? numberWithCommas(points) : kilograms(points);
      setContent(
        this.standing,
        html`${isFarming ? coin('icon_barnbucks', '') : picture('fish_none')} <b>${amount}</b> ${rank !== undefined && rankTube(rank)}`,
      );
    };
    // Emptied first, so that the other contest's score does not stay on display while the new one
    // is loading.
    setContent(this.standing);
    if (champion) return draw(champion.score);
    const answered = this.latestRequest();
    theScores.get(
      boardId,
      [team._id],
      answered(({ [team._id]: row }) => draw(row?.s ?? 0, row?.r ?? 0)),
      answered(() => draw(0, 0)),
    );
  }

  /**
   * The order of the checks matters. With a join button, a plain list of players is enough,
   * whatever the contest. Next come the scores of a finished contest, if champion includes those
   * of its members. Otherwise the current members are shown, with their earnings or their catches.
   */
  private members(isFarming: boolean): HTMLElement {
    const { team, champion, showJoinBtn } = this.options;
    const past = champion?.popupDetails;
    const userIds = Object.keys(team.members);
    if (showJoinBtn) return fyn_userlist.on(make('div'), { userIds }).element;
    if (past) return pastMembers(past, isFarming);
    if (isFarming) {
      return panel((show) =>
        getEarned(team, (earned) =>
          show(() => fyn_members.on(make('div'), { userIds: byEarned(earned), earned, team }).element),
        ),
      );
    }
    return panel((show, fail) =>
      getFishers(
        team._id,
        (fishers) =>
          show(() => fyn_teamcatches.on(make('div'), { fishers: addIdleMembers(fishers, userIds) }).element),
        fail,
      ),
    );
  }

  private offerToJoin(): void {
    const { team } = this.options;
    const { casual = 1, focus = 1, minLevel = 0 } = team;
    const isFull = team.c >= theGuilds.getMaxMembers();
    // Facts that do not apply are 0 or false and are filtered out before joining. A team with room
    // and a minLevel of 25 gets three facts, and one with a minLevel of 0 gets two.
    const facts = [
      string(theGuilds.casualStringMap[casual]),
      string(theGuilds.focusStringMap[focus]),
      minLevel && string('labelFromLevel', minLevel),
      isFull && string('errorGJoin406'),
    ];
    this.$body.append(make('p', 'teamFacts', facts.filter(Boolean).join(' · ')));
    const button = this.addButton({ id: 'join', text: string('labelJoin') });
    button.disabled = isFull;
    // The answer can only disable the button, so a full team stays closed whatever the player's
    // level. Reaching minLevel exactly is enough: with a minimum of 25, level 25 may join and
    // level 24 may not.
    theFarmerProfile.get(
      theUser.userId,
      this.whileAlive(({ numCompletedTrophies: level, createTimeStamp: isKnown }) => {
        // If the level could not be loaded, the server checks it.
        if (isKnown && level < minLevel) button.disabled = true;
      }),
    );
  }

  protected override onAction(): void {
    // Joining is for players without a team. The dialog stays open here, as nothing was sent.
    if (theGuilds.guildId) return smokeySimple(string('bodyAlreadyInTeam'));
    const answered = busyEvenIfClosed(this);
    theGuilds.joinTeam(
      this.options.team._id,
      answered(({ name }) => {
        this.close();
        smokeySimple(string('msgJoined', name));
      }),
      answered((status: number, error: ApiError) => {
        this.close();
        // An earlier tap has already succeeded.
        if (theGuilds.guildId === this.options.team._id) return;
        // Without a response the player may have joined after all, so their own team is looked up
        // again.
        if (isResponseLost(error)) theGuilds.findOwn();
        Alert.start(
          '',
          isResponseLost(error) ? string('bodyMayHaveWorked') : refusalText(status, 'GJoin', error),
        );
      }),
    );
  }
}

/** Shows the members of a winning team with their scores in the finished contest. */
function pastMembers(past: NonNullable<Champion['popupDetails']>, isFarming: boolean): HTMLElement {
  const userIds = past.map(({ id }) => id);
  if (isFarming) {
    // Turns the list into a lookup from id to score: an entry with id moss and score 1200 becomes
    // the property moss with the value 1200. The order of the members comes from userIds, which
    // follows the list.
    const earned = Object.fromEntries(past.map(({ id, score }) => [id, score]));
    return fyn_members.on(make('div'), { userIds, earned }).element;
  }
  return panel((show) =>
    getPastFishers(past, (fishers) => show(() => fyn_teamcatches.on(make('div'), { fishers }).element)),
  );
}

interface WantedTeam extends Partial<Shown> {
  guildId: TeamId;
}

/**
 * The boardId is kept out of the other options and added after them, so the default also holds
 * when a caller passes undefined. A profile that is already open stays as it is, even if another
 * team is asked for.
 */
export function showTeamProfile({ guildId, boardId = TEAM_FISHING, ...shown }: WantedTeam): void {
  if (document.getElementById('guildProfile')) return;
  const answered = opening();
  theGuilds.get(
    guildId,
    answered((team) => void fyn_guildProfile.on(make('div'), { ...shown, boardId, team })),
    answered((status: number) =>
      Alert.start(string('titleError'), string(status === 404 ? 'labelNotFound' : 'error502')),
    ),
  );
}
