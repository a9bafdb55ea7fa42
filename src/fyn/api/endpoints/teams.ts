import { path } from '../../../core/path.ts';
import type { ActionReply, Flag, GamesId, ItemId } from '../records.ts';
import { bought, get, list, mapResponse, withDefaults } from '../request.ts';

/** How often the team has bought each perk. */
export type PerkLevels = Record<string, { level: number }>;

export interface TeamProfile {
  /** The team's progress towards the next level of its gifts. */
  gift: { level: number; points: number; ptsReq: number; lvlUp?: Flag };
  progress: PerkLevels;
}

export interface Perk {
  maxLevel: number;
  /** Effect of each level. */
  reward: { opBy: number | string };
}

export interface FishingRules {
  /** Number of free casts for each member and day. */
  dailyMax: number;
  /** Total number of casts a day, including paid ones. */
  payMax: number;
  fishCost: number;
  /** The day of the week on which the contest ends, at 00:00 UTC. */
  dow?: number;
}

export interface Catch {
  id: ItemId;
  /** Kilograms. */
  w: number;
}

/** The catches of this week, and the number of casts on each day of the month: `c7` is the seventh. */
export interface FishRecord {
  catches: Catch[];
  [day: `c${number}`]: number | undefined;
}

/** A member's contribution to the team. */
export interface MemberCatches {
  catches?: Catch[];
  trophies?: Record<string, { p?: number }>;
  /** Value of the bait they have used. */
  baits?: number;
}

export interface FishQuestRecord {
  /** Also the key of its description. */
  name: string;
  /** The required fish; any fish if missing. */
  item?: ItemId;
  target?: number;
  /** Minimum weight of a fish. */
  value?: number;
  /** "ge" and "count" count the fish, all others add up their weight. */
  type: string;
  /** Rewards: crop coins for each member, and experience points for the team. */
  vc?: number;
  points?: number;
  icon?: string;
}

/** The player's catches, including the new one. */
export interface CastReply extends ActionReply, FishRecord {
  last?: Catch;
}

export interface PerkReply extends ActionReply {
  progress?: PerkLevels;
}

/** Team perks and team fishing. */
export const teams = {
  getTeamProfile: () => withDefaults(get<TeamProfile>(path`/fynapi/1/team/profile`), { progress: {} }),
  getPerks: () =>
    mapResponse(
      get<{ OnTeamLevelUp?: Record<string, Perk> }>(path`/fynapi/1/team/perqs`),
      ({ OnTeamLevelUp }) => OnTeamLevelUp,
    ),
  buyPerk: (perqId: string) => bought.post<PerkReply>(path`/fynapi/1/team/perqs`, { perqId }),

  getFishingRules: () => get<FishingRules>(path`/1/fishconfigs`),
  getFish: (userId: GamesId) => withDefaults(get<FishRecord>(path`/1/fishs/${userId}`), { catches: [] }),
  /** Casts a line with bait from the barn. */
  castLine: (userId: GamesId, cast: { baitId: ItemId; stackId: string; pay: Flag }) =>
    bought.post<CastReply>(path`/1/fishs/${userId}`, cast),
  getTeamFish: (teamId: string) => get<Record<GamesId, MemberCatches>>(path`/1/mtrophys/${teamId}`),
  getFishQuests: () => list<FishQuestRecord>(path`/1/trophyconfigs`),
  getFishProgress: (teamId: string) =>
    get<Record<string, { p?: number; c?: Flag }>>(path`/1/trophys/${teamId}`),
};
