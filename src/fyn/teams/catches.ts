import { each_a } from '../../core/flow.ts';
import { string } from '../../core/strings.ts';
import { type Html, html } from '../../platform/markup.ts';
import type { GamesId } from '../api/records.ts';
import type { Fisher } from '../models/fishing.ts';
import { theGuilds } from '../models/guilds.ts';
import { TEAM_FISHING } from '../models/leaders.ts';
import type { Person } from '../models/people.ts';
import { theLeaderboard } from '../models/scores.ts';
import { picture } from '../pictures.ts';
import { moneyMarkup } from '../ui/money/price.ts';
import { fishImage } from '../ui/players/catches.ts';
import { getDisplay } from '../ui/players/names.ts';
import type { PlayerRow } from '../ui/players/playerRow.ts';
import { fyn_userlist, type UserlistOptions } from '../ui/players/userList.ts';
import { kilograms } from '../ui/words/formats.ts';
import { contestTitle } from './teamRank.ts';
import './texts.ts';

const TOP_FISHER_BOARD = 25;
const HEAVIEST_FISH_BOARD = 32;
const MEDALS = 3;
/** Id of the quest that counts everything a member has caught during the season. */
const SEASON = 'fish2000';

interface CatchesOptions extends UserlistOptions {
  /** In the order of the rows. */
  fishers: readonly Fisher[];
  /** The player's own team is shown with more details. */
  isOwn: boolean;
}

/** The members of a team, ranked by what they have caught for it. */
export class fyn_teamcatches extends fyn_userlist<CatchesOptions> {
  static override defaults = { ...fyn_userlist.defaults, userIds: [], isOwn: false };
  /** The best fisher of all players, and the player with the heaviest fish. */
  private champions: (GamesId | undefined)[] = [];

  protected override create(): void {
    this.options.userIds = this.options.fishers.map(({ userId }) => userId);
    super.create();
  }

  protected override title(): HTMLElement | undefined {
    if (!this.options.isOwn) return undefined;
    const counted = this.options.fishers.slice(0, theGuilds.getMaxMembers());
    const total = counted.reduce((all, { sum }) => all + sum, 0);
    return contestTitle(string('titleTeamFish', kilograms(total)), TEAM_FISHING);
  }

  protected override getUsers(callback: (users: Person[]) => void): void {
    if (!this.options.isOwn) return super.getUsers(callback);
    each_a(
      [TOP_FISHER_BOARD, HEAVIEST_FISH_BOARD],
      (boardId, next, place) =>
        getFirst(boardId, (userId) => {
          this.champions[place] = userId;
          next();
        }),
      () => super.getUsers(callback),
    );
  }

  protected override row({ userId, farmer, display }: Person, index: number): Partial<PlayerRow> {
    const { isOwn, fishers } = this.options;
    const { catches = [], sum = 0, baits, trophies } = fishers[index] ?? {};
    const badge = this.badge(userId);
    return {
      name: html`${getDisplay(farmer, display)} ${badge && html`<span class="badge ON">${badge}</span>`}`,
      before: index < MEDALS ? picture(`fish_medal${index}`) : index + 1,
      below: html`<div class="catches">${catches.map(({ id, w }) => html`<span>${fishImage(id)}<small>${kilograms(w)}</small></span>`)}</div>`,
      end: html`<b class="score">${isOwn ? string('bodyFraction', kilograms(sum), kilograms(trophies?.[SEASON]?.p)) : kilograms(sum)}</b>
        ${isOwn && baitOf(baits)}`,
      classes: index < theGuilds.getMaxMembers() ? '' : 'inactive',
    };
  }

  private badge(userId: GamesId): string | undefined {
    const [isFisher, isHeaviest] = this.champions.map((champion) => champion === userId);
    if (isFisher) return string(isHeaviest ? 'labelFishLegend' : 'labelTopFisher');
    return isHeaviest ? string('labelLBTopCatch') : undefined;
  }
}

const baitOf = (worth = 0): Html | false =>
  worth > 0 && html`<div class="bait" title="${string('labelBait')}">${moneyMarkup('bb', worth)}</div>`;

function getFirst(boardId: number, callback: (userId: GamesId | undefined) => void): void {
  theLeaderboard.get(
    boardId,
    0,
    undefined,
    ([first]) => callback(first?.u),
    () => callback(undefined),
  );
}

/** Appends the members who have not caught anything yet. */
export const addIdleMembers = (fishers: readonly Fisher[], userIds: readonly GamesId[]): Fisher[] => [
  ...fishers,
  ...userIds
    .filter((id) => !fishers.some(({ userId }) => userId === id))
    .map((userId) => ({ userId, catches: [], sum: 0 })),
];
