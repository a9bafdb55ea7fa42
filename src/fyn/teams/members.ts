import { string } from '../../core/strings.ts';
import { html } from '../../platform/markup.ts';
import type { ScoreRow } from '../api/endpoints/boards.ts';
import type { GamesId } from '../api/records.ts';
import { theFarmStatus } from '../models/farmers.ts';
import { type Team, theGuilds } from '../models/guilds.ts';
import { TEAM_FARMING } from '../models/leaders.ts';
import type { Person } from '../models/people.ts';
import { theScores } from '../models/scores.ts';
import { showFarmStatus } from '../ui/controls/farmStatus.ts';
import type { PlayerRow } from '../ui/players/playerRow.ts';
import { fyn_userlist, type UserlistOptions } from '../ui/players/userList.ts';
import { numberWithCommas } from '../ui/words/formats.ts';
import { contestTitle } from './teamRank.ts';
import './texts.ts';

/** The amount that each member has earned for the team, by player id. */
export type Earned = Record<GamesId, number>;

const EARNED = 23;

/** Members without a known score get 0. */
export function getEarned({ members }: Team, callback: (earned: Earned) => void): void {
  const userIds = Object.keys(members);
  const found = (rows: Record<GamesId, ScoreRow>): void =>
    callback(Object.fromEntries(userIds.map((userId) => [userId, rows[userId]?.s ?? 0])));
  theScores.get(EARNED, userIds, found, () => found({}));
}

interface MembersOptions extends UserlistOptions {
  earned: Earned;
  /** The current team. Undefined for past contests, of which only the scores are known. */
  team?: Team;
  /** The player's own team is shown with its rank in the contest. */
  isOwn: boolean;
}

/** The members of a team, ranked by what they have earned for it, with the leader and the state of their farms. */
export class fyn_members extends fyn_userlist<MembersOptions> {
  static override defaults = { ...fyn_userlist.defaults, isOwn: false };

  /** A member's profile names another team, so either the profile or the cached team is outdated. */
  private isTeamOutdated = false;

  protected override create(): void {
    this.done.addListener(() => {
      const { team } = this.options;
      if (!team) return;
      this.showStatus();
      if (this.isTeamOutdated) theGuilds.sync(team._id);
      this.isTeamOutdated = false;
    });
    super.create();
  }

  protected override title(): HTMLElement | undefined {
    const { isOwn, userIds } = this.options;
    if (!isOwn) return undefined;
    return contestTitle(string('titleGScore', userIds.length, theGuilds.getMaxMembers()), TEAM_FARMING);
  }

  protected override row({ userId, guildId, _empty }: Person, index: number): Partial<PlayerRow> {
    const { earned, team } = this.options;
    if (!_empty && guildId !== team?._id) this.isTeamOutdated = true;
    return {
      before: index + 1,
      below: team && html`<div class="farmStatus"></div>`,
      end: html`${team?.members[userId]?.admin && html`<small class="lead">${string('labelGLead')}</small>`}
        <b class="score">${numberWithCommas(earned[userId])}</b>`,
      classes: index < theGuilds.getMaxMembers() ? '' : 'inactive',
    };
  }

  private showStatus(): void {
    const rows = [...this.list.querySelectorAll<HTMLElement>('.playerRow')];
    theFarmStatus.all(
      this.options.userIds,
      this.whileAlive((farms) => {
        for (const row of rows) showFarmStatus(row, farms[row.dataset.uid ?? '']);
      }),
    );
  }
}

/** Sorts by score, highest first. Members with equal scores keep their order. */
export const byEarned = (earned: Earned): GamesId[] =>
  Object.keys(earned).toSorted((a, b) => (earned[b] ?? 0) - (earned[a] ?? 0));
