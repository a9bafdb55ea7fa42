import { now } from '../../core/clock.ts';
import { retryWhenOnline } from '../../core/connection.ts';
import { theCrons } from '../../core/cron.ts';
import { DAY, HOUR, MINUTE } from '../../core/dates.ts';
import type { Fail, Ok } from '../../core/http.ts';
import { path } from '../../core/path.ts';
import { string } from '../../core/strings.ts';
import { raise } from '../../platform/events.ts';
import { sendToTabs } from '../../vod/browserTabs.ts';
import { BaseCache } from '../../vod/cache.ts';
import { theGMsgs } from '../../vod/caches/messages.ts';
import { theGInvites } from '../../vod/caches/playerData.ts';
import { theDisplays, theProfiles } from '../../vod/caches/profiles.ts';
import { teamShape } from '../../vod/recordShapes.ts';
import type { Profile, TeamRecord, TubeMessage } from '../../vod/records.ts';
import { UpdateOrder } from '../../vod/responseOrder.ts';
import { listOf, reading } from '../../vod/shapes.ts';
import { User } from '../../vod/user/user.ts';
import { forThisPlayer, theUser } from '../../vod/users.ts';
import type { GamesId } from '../api/records.ts';
import { theFarmerProfile } from './farmers.ts';
import { isVIP } from './membership.ts';
import { theCharity, theTeamProfile } from './social.ts';

declare module '../../platform/events.ts' {
  interface GcEvents {
    /** The player's team has changed: its members, its motto, or which one it is. */
    'fyn.team': undefined;
  }
}

/** A team as the game shows it. */
export interface Team extends TeamRecord {
  /** Set for full teams: whether all members are VIP players. */
  isVIP?: 0 | 1;
}

export type TeamId = string;
export type TeamPreference = Required<Pick<TeamRecord, 'pub' | 'minLevel' | 'casual' | 'focus'>>;

export interface TeamSearch {
  name: string;
  /** The same values as in a team's record; 0 for any. */
  casual: number;
  focus: number;
  /** Finds only teams that a player of this level can join. */
  maxLevel?: number;
}
export const SEARCH_PAGE = 15;

/** Maximum number of members. */
const MAX_MEMBERS = 10;
const AFTER_NEWS = 1000;
const INVITE_LIFE = 5 * DAY;

/** Number of levels, and points for each of them. Higher levels need more points. */
const STEPS = [
  [10, 10],
  [10, 25],
  [30, 50],
  [50, 100],
] as const;
const BEYOND = 200;

function thresholds(): number[] {
  let points = 0;
  return STEPS.flatMap(([count, size]) => Array.from({ length: count }, () => (points += size)));
}

const count = (points: unknown): number => (typeof points === 'number' && points > 0 ? points : 0);

/** Teams by id, including the player's own. */
class Guilds extends BaseCache<Team> {
  /** Decides which responses may still update the player's own team. */
  private readonly updateOrder = new UpdateOrder(() => this.findOwn());
  /** The player's own team. */
  guildId: TeamId | null = null;
  guild: Team | null = null;
  /** True once the service has confirmed whether the player has a team. */
  isKnown = false;

  readonly levels = thresholds();
  readonly focusStringMap = { 1: 'labelAllActivities', 2: 'tabFish', 3: 'tabMembers' } as const;
  readonly casualStringMap = { 1: 'labelCasual', 2: 'labelCompetitive' } as const;

  constructor() {
    super('guilds', 'page');
  }

  /**
   * Clears the current team for the next player. Otherwise, their own team would count as a change of teams, which
   * deletes its chat.
   */
  override forget(): this {
    this.guildId = null;
    this.guild = null;
    this.isKnown = false;
    return super.forget();
  }

  /** Returns whether the player leads their team. */
  admin(): boolean {
    return Boolean(this.guild?.members[theUser.userId]?.admin);
  }

  member(userId: GamesId = theUser.userId): boolean {
    return Object.hasOwn(this.guild?.members ?? {}, userId);
  }

  invited(userId: GamesId): boolean {
    return Object.hasOwn(this.guild?.invites ?? {}, userId);
  }

  getMaxMembers(): number {
    return MAX_MEMBERS;
  }

  level(points?: number): number {
    const all = count(points);
    const last = this.levels.at(-1) ?? 0;
    if (all >= last) return this.levels.length + Math.floor((all - last) / BEYOND);
    return this.levels.findIndex((threshold) => threshold > all);
  }

  /** Returns the progress of a team towards its next level. */
  experience(points?: number): { percent: number; progress: string } {
    const all = count(points);
    const level = this.level(all);
    const last = this.levels.at(-1) ?? 0;
    const beyond = level >= this.levels.length;
    const from = beyond ? all - ((all - last) % BEYOND) : (this.levels[level - 1] ?? 0);
    const next = beyond ? from + BEYOND : (this.levels[level] ?? last);
    const percent = Math.floor((100 * (all - from)) / (next - from));
    return { percent, progress: string('bodyFraction', all, next) };
  }

  get(teamId: TeamId, success: Ok<Team>, fail: Fail): void {
    this.find(teamId, success, fail);
  }

  /**
   * Reads the player's own team, and makes it the current one. Without a team, it fails with 404. After any other
   * error, the current team stays, and is read again when the connection is back.
   */
  mine(success: Ok<Team>, fail: Fail, left?: TeamId): void {
    const failed: Fail = (status, error) => {
      if (status === 404 || (this.guild && !this.member())) this.setGuild();
      if (status !== 404) retryWhenOnline(this.findOwn);
      fail(status, error);
    };
    const { userId } = theUser;
    const look = (profile: Profile): void => {
      const { guildId } = profile;
      // The request for the profile has failed. If the last known one names a team, reading that team shows whether the
      // player is still a member. Otherwise, it is unknown whether they have one.
      if (profile._untold && !guildId) return failed(503, { status: 503 });
      if (!guildId || guildId === left) return failed(404, { status: 404 });
      /** The player has left this team on another device, and may have joined another one there. */
      const gone = (): void => {
        theDisplays.expire(userId);
        this.mine(success, fail, guildId);
      };
      const found = (team: Team): void => {
        const me = team.members[userId];
        if (!me) return gone();
        if (me.admin) this.cleanup(team);
        this.setGuild(team);
        success(team);
      };
      const lost: Fail = (status, error) => (status === 404 ? gone() : failed(status, error));
      this.get(guildId, forThisPlayer(found), forThisPlayer(lost));
    };
    theDisplays.get(userId, forThisPlayer(look));
  }

  /**
   * Asks the service for the player's team, which may have changed in another tab, on another device, or by a request
   * whose response was lost.
   */
  readonly findOwn = (): void => {
    const nothing = (): void => {};
    this.expireMembership();
    // A player without a team may have joined one meanwhile.
    if (!this.guild && this.isKnown) {
      this.isKnown = false;
      raise(window, 'fyn.team');
    }
    this.mine(nothing, nothing);
  };

  /** Leaves the current team on this page, and looks for a new one: the player may have joined it on another device. */
  private findNext(): void {
    this.onMembershipEnd();
    this.findOwn();
  }

  /**
   * Marks the player's profile and all teams as outdated, because the player may be in any team by now. `guildId` stays
   * until `mine` has read them again.
   */
  expireMembership(): void {
    for (const cache of [theProfiles, theDisplays]) cache.expire(theUser.userId);
    this.expireAll();
  }

  /** Reads a team again. It becomes the current one only if the player is a member. */
  sync(teamId: TeamId | null | undefined): void {
    if (!teamId) return;
    const before = this.guildId;
    const read = (team: Team): void => {
      // The player has joined or left a team meanwhile, and the response may not contain that.
      if (this.guildId !== before) return;
      if (teamId === before && !this.updateOrder.acceptsUpdate(theUser.userId, () => true)) return;
      this.keep(team);
      for (const userId of Object.keys(team.members)) this.updateGuild(userId, team._id);
      if (Object.hasOwn(team.members, theUser.userId)) this.setGuild(team);
      else if (teamId === this.guildId) this.findNext();
    };
    const gone: Fail = (status) => {
      if (status === 404 && teamId === this.guildId) this.findNext();
    };
    User.instance.get(path`/1/guilds/${teamId}?refresh=1`, reading(teamShape, read, gone), gone);
  }

  /** Searches for teams that are open to all. */
  search(
    { name, casual, focus, maxLevel }: TeamSearch,
    offset: number,
    success: Ok<Team[]>,
    fail: Fail,
  ): void {
    // A team that the player can join needs a free place.
    const members = maxLevel ? MAX_MEMBERS - 1 : MAX_MEMBERS;
    User.instance.get(
      path`/1/guilds/search/${name || '*'}?offset=${offset}&size=${SEARCH_PAGE}&casual=${casual}&focus=${focus}&maxLevel=${maxLevel ?? 'null'}&pub=1&members=${members}`,
      reading(listOf(teamShape), success, fail),
      fail,
    );
  }

  /** Sets the current team, or none. */
  setGuild(team?: Team): void {
    if (!team || (this.guildId && team._id !== this.guildId)) forgetTeam();
    this.guildId = team?._id ?? null;
    this.guild = team ?? null;
    this.isKnown = true;
    raise(window, 'fyn.team');
  }

  /** Called when the player is no longer in any team. */
  onMembershipEnd(): void {
    this.updateGuild(theUser.userId);
    this.setGuild();
  }

  /** Stores in the cached profiles of a player which team they belong to. */
  updateGuild(userId: GamesId, teamId?: TeamId): void {
    for (const cache of [theDisplays, theProfiles]) {
      const profile = cache.getFromCache(userId);
      if (profile) cache.set(userId, { ...profile, guildId: teamId ?? null }).save();
    }
  }

  /** Applies a push message about the team, and soon reads the complete team. */
  onTeamMessage({ userId = '', guild = {} }: TubeMessage): void {
    const { join, leave, promote, disband, motd } = guild;
    if (join && userId === theUser.userId) return this.joinedElsewhere();
    if (join) this.addMember(userId);
    else if (leave) this.removeMember(leave);
    else if (promote) this.promoteMember(userId, promote);
    else if (disband) this.onMembershipEnd();
    else if (motd !== undefined) this.change((team) => ({ ...team, motd }));
    else return;
    theCrons.stop('team');
    if (this.guildId) theCrons.once('team', () => this.sync(this.guildId), AFTER_NEWS);
  }

  /**
   * The player has joined a team on another device. There may have been no message about the team that they left for
   * it.
   */
  private joinedElsewhere(): void {
    this.expireMembership();
    // Joining a team cancels all other invitations. A player who leads their team has founded it, and keeps the
    // invitations.
    this.mine(
      () => this.admin() || theGInvites.reset(),
      () => {},
    );
  }

  addMember(userId: GamesId): void {
    this.change(({ members, invites, ...team }) => {
      const { [userId]: _, ...others } = invites ?? {};
      return { ...team, members: { ...members, [userId]: { created: now() } }, invites: others };
    });
    if (this.guildId) this.updateGuild(userId, this.guildId);
  }

  removeMember(userId: GamesId): void {
    if (userId === theUser.userId) return this.onMembershipEnd();
    this.change(({ members, ...team }) => {
      const { [userId]: _, ...others } = members;
      return { ...team, members: others };
    });
    if (this.guildId) this.updateGuild(userId);
  }

  promoteMember(fromId: GamesId, toId: GamesId): void {
    this.change((team) => {
      const members = Object.entries(team.members).map(([userId, { admin, ...member }]) => {
        const leads = userId === toId || (admin && userId !== fromId);
        return [userId, leads ? { ...member, admin: 1 as const } : member];
      });
      return { ...team, members: Object.fromEntries(members) };
    });
  }

  // Actions of the player.

  post(text: string, success: Ok<unknown>, fail: Fail): void {
    User.instance.post(path`/1/guilds/${this.guildId ?? ''}/msgs`, { text }, success, fail);
  }

  accept(invitation: TubeMessage | GamesId, success: Ok<Team>, fail: Fail): void {
    theGInvites.accept(invitation, this.take(success, fail), fail);
  }

  /** Joins a team that is open to all. */
  joinTeam(teamId: TeamId, success: Ok<Team>, fail: Fail): void {
    const joined: Ok<Team> = (team) => {
      this.updateGuild(theUser.userId, team._id);
      success(team);
    };
    User.instance.post(path`/1/guilds/${teamId}/members`, theUser.userId, this.take(joined, fail), fail);
  }

  kick(userId: GamesId, success: Ok<Team>, fail: Fail): void {
    const kicked: Ok<Team> = (team) => {
      this.updateGuild(userId);
      success(team);
    };
    User.instance.del(path`/1/guilds/me/members/${userId}`, this.take(kicked, fail), fail);
  }

  leave(success: Ok<Team>, fail: Fail): void {
    const left: Ok<Team> = (team) => {
      this.setGuild();
      success(team);
    };
    this.kick(theUser.userId, left, fail);
  }

  invite(userId: GamesId, success: Ok<Team>, fail: Fail): void {
    User.instance.post(path`/1/guilds/me/invites`, userId, this.take(success, fail), fail);
  }

  uninvite(userId: GamesId, success: Ok<Team>, fail: Fail): void {
    User.instance.del(
      path`/1/guilds/${this.guildId ?? ''}/invites/${userId}`,
      this.take(success, fail),
      fail,
    );
  }

  create(name: string, success: Ok<Team>, fail: Fail): void {
    const founded: Ok<Team> = (team) => {
      this.updateGuild(theUser.userId, team._id);
      success(team);
    };
    User.instance.post(path`/1/guilds`, { name }, this.take(founded, fail), fail);
  }

  disband(success: Ok<unknown>, fail: Fail): void {
    const teamId = this.guildId ?? '';
    const disbanded: Ok<unknown> = (answer) => {
      this.del(teamId);
      this.onMembershipEnd();
      success(answer);
      sendToTabs('changed', 'team');
    };
    User.instance.del(path`/1/guilds/${teamId}`, disbanded, fail);
  }

  promote(userId: GamesId, success: Ok<Team>, fail: Fail): void {
    if (!this.admin()) return fail(403, {});
    if (!this.member(userId)) return fail(404, {});
    User.instance.put(path`/1/guilds/me/members/${userId}/admin`, 1, this.take(success, fail), fail);
  }

  motd(text: string, success: Ok<Team>, fail: Fail): void {
    User.instance.put(path`/1/guilds/me/motd`, text, this.take(success, fail), fail);
  }

  setGuildPreference(preference: TeamPreference, success: Ok<Team>, fail: Fail): void {
    User.instance.post(
      path`/1/guilds/${this.guildId ?? ''}/privacy`,
      preference,
      this.take(success, fail),
      fail,
    );
  }

  /**
   * Withdraws old invitations that were not accepted. The service keeps them forever, and refuses to invite the same
   * player again, so the leader's game does this whenever it reads the team.
   */
  cleanup({ _id, invites }: Team): void {
    const old = Object.keys(invites ?? {}).filter((userId) => (invites[userId] ?? 0) < now() - INVITE_LIFE);
    const nothing = (): void => {};
    if (old.length) User.instance.del(path`/1/guilds/${_id}/invites/${old}`, nothing, nothing);
  }

  protected override fetch(teamId: string, success: Ok<Team>, fail: Fail): void {
    const read = (team: Team): void => {
      if (team.c !== MAX_MEMBERS) return success(dated(team));
      const members = Object.keys(team.members);
      theFarmerProfile.all(members, (farmers) =>
        success({ ...dated(team), isVIP: members.every((userId) => isVIP(farmers[userId])) ? 1 : 0 }),
      );
    };
    User.instance.get(path`/1/guilds/${teamId}`, reading(teamShape, read, fail), fail);
  }

  /** Wraps a success callback, and stores the team from the response. */
  private take(success: Ok<Team>, fail: Fail): Ok<unknown> {
    const read = (team: Team): void => {
      if (this.updateOrder.acceptsUpdate(theUser.userId, () => true)) {
        this.keep(team);
        // The player may have just left the team, and gets no more push messages about it.
        this.setGuild(Object.hasOwn(team.members, theUser.userId) ? team : undefined);
      }
      success(team);
      sendToTabs('changed', 'team');
    };
    return reading(teamShape, read, fail);
  }

  private keep(team: Team): void {
    this.set(team._id, dated(team));
  }

  private change(edit: (team: Team) => Team): void {
    if (!this.guild) return;
    const team = edit(this.guild);
    this.keep(team);
    this.setGuild(team);
  }
}
export const theGuilds = new Guilds();

/** Sets the expiry time of a team. Even its members do not get push messages about everything, such as new points. */
function dated(team: Team): Team {
  const lasts = Object.hasOwn(team.members, theUser.userId) ? HOUR : 5 * MINUTE;
  return { ...team, _expire: now() + lasts };
}

/** Clears the chat and the rewards of the team that the player has left. */
function forgetTeam(): void {
  theGMsgs.pull(theUser.userId, () => true);
  theTeamProfile.expireAll();
  theCharity.invalidate('walletGift');
}

/** Names of teams, for long lists. */
class GuildNames extends BaseCache<string> {
  constructor() {
    super('gnames', 'page');
  }

  /** A team without a name gets an empty string. */
  get(teamIds: readonly TeamId[], success: Ok<Record<TeamId, string>>, fail: Fail): void {
    this.findAll(
      [...new Set(teamIds)],
      (names) => success(Object.fromEntries(teamIds.map((id) => [id, names[id] ?? '']))),
      fail,
    );
  }

  protected override fetchBatch(teamIds: string[], success: Ok<Record<TeamId, string>>, fail: Fail): void {
    User.instance.get<string[]>(
      path`/1/guilds/${teamIds}/name`,
      (names) => success(Object.fromEntries(teamIds.map((id, i) => [id, names[i] ?? '']))),
      fail,
    );
  }
}
export const theGuildNames = new GuildNames();
