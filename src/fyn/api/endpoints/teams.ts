import { path } from '../../../core/path.ts';
import type { ActionReply, Flag, GamesId, ItemId } from '../records.ts';
import { bought, get, list, shaped, whole } from '../request.ts';

/** How often a team has bought each perk. */
export type PerkLevels = Record<string, { level: number }>;

export interface TeamProfile {
  /** How far the team is towards the next level of its gifts. */
  gift: { level: number; points: number; ptsReq: number; lvlUp?: Flag };
  progress: PerkLevels;
}

export interface Perk {
  maxLevel: number;
  /** What each level adds. */
  reward: { opBy: number | string };
}

export interface FishingRules {
  /** So many times a day a member fishes for nothing. */
  dailyMax: number;
  /** So many times in all, for money. */
  payMax: number;
  fishCost: number;
  /** The day of the week, in universal time, at whose beginning the contest ends. */
  dow?: number;
}

export interface Catch {
  id: ItemId;
  /** In kilograms. */
  w: number;
}

/** The catches of the week, and how often the player has fished on each day of the month: `c7` is the seventh. */
export interface FishRecord {
  catches: Catch[];
  [day: `c${number}`]: number | undefined;
}

/** What a member has done for the team. */
export interface MemberCatches {
  catches?: Catch[];
  trophies?: Record<string, { p?: number }>;
  /** What their bait was worth. */
  baits?: number;
}

export interface FishQuestRecord {
  /** Also the key of its description. */
  name: string;
  /** The fish that it is about; none for any. */
  item?: ItemId;
  target?: number;
  /** How heavy a fish has to be. */
  value?: number;
  /** "ge" and "count" count fish, all others their weight. */
  type: string;
  /** What each member earns, in crop coins and in experience. */
  vc?: number;
  points?: number;
  icon?: string;
}

/** The player's catches with the new one among them. */
export interface CastReply extends ActionReply, FishRecord {
  last?: Catch;
}

export interface PerkReply extends ActionReply {
  progress?: PerkLevels;
}

/** What members of a team do together. */
export const teams = {
  getTeamProfile: () => whole(get<TeamProfile>(path`/fynapi/1/team/profile`), { progress: {} }),
  getPerks: () =>
    shaped(
      get<{ OnTeamLevelUp?: Record<string, Perk> }>(path`/fynapi/1/team/perqs`),
      ({ OnTeamLevelUp }) => OnTeamLevelUp,
    ),
  buyPerk: (perqId: string) => bought.post<PerkReply>(path`/fynapi/1/team/perqs`, { perqId }),

  getFishingRules: () => get<FishingRules>(path`/1/fishconfigs`),
  getFish: (userId: GamesId) => whole(get<FishRecord>(path`/1/fishs/${userId}`), { catches: [] }),
  /** Throws out a line with bait from the barn. */
  castLine: (userId: GamesId, cast: { baitId: ItemId; stackId: string; pay: Flag }) =>
    bought.post<CastReply>(path`/1/fishs/${userId}`, cast),
  getTeamFish: (teamId: string) => get<Record<GamesId, MemberCatches>>(path`/1/mtrophys/${teamId}`),
  getFishQuests: () => list<FishQuestRecord>(path`/1/trophyconfigs`),
  getFishProgress: (teamId: string) =>
    get<Record<string, { p?: number; c?: Flag }>>(path`/1/trophys/${teamId}`),
};
