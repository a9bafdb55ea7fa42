import { now } from '../../core/clock.ts';
import { theCrons } from '../../core/cron.ts';
import { DAY, HOUR, MINUTE } from '../../core/dates.ts';
import type { Fail, Ok } from '../../core/http.ts';
import { whenBack } from '../../core/line.ts';
import { path } from '../../core/path.ts';
import { string } from '../../core/strings.ts';
import { raise } from '../../platform/events.ts';
import { tellTabs } from '../../vod/browserTabs.ts';
import { Store } from '../../vod/cache.ts';
import { theGMsgs } from '../../vod/caches/messages.ts';
import { theGInvites } from '../../vod/caches/own.ts';
import { theDisplays, theProfiles } from '../../vod/caches/profiles.ts';
import { Words } from '../../vod/order.ts';
import { teamShape } from '../../vod/received.ts';
import type { Profile, TeamRecord, TubeMessage } from '../../vod/records.ts';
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
  /** As teams have them; 0 for any. */
  casual: number;
  focus: number;
  /** The level of a player who could join all of them. */
  maxLevel?: number;
}
export const SEARCH_PAGE = 15;

/** The largest team. */
const MOST = 10;
const AFTER_NEWS = 1000;
const INVITE_LIFE = 5 * DAY;

/** Levels come after ever more points: so many steps of so many points each. */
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

/** Teams by their id, and above all the player's own. */
class Guilds extends Store<Team> {
  /** What has been said of the player's own team. */
  private readonly words = new Words(() => this.findOwn());
  /** The player's own team. */
  guildId: TeamId | null = null;
  guild: Team | null = null;
  /** Whether the service has told by now if there is one. */
  isKnown = false;

  readonly levels = thresholds();
  readonly focusStringMap = { 1: 'labelAllActivities', 2: 'tabFish', 3: 'tabMembers' } as const;
  readonly casualStringMap = { 1: 'labelCasual', 2: 'labelCompetitive' } as const;

  constructor() {
    super('guilds', 'page');
  }

  /** The next player of this page has a team of their own, and keeps what is said there. */
  override forget(): this {
    this.guildId = null;
    this.guild = null;
    this.isKnown = false;
    return super.forget();
  }

  /** Whether the player leads their team. */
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
    return MOST;
  }

  level(points?: number): number {
    const all = count(points);
    const last = this.levels.at(-1) ?? 0;
    if (all >= last) return this.levels.length + Math.floor((all - last) / BEYOND);
    return this.levels.findIndex((threshold) => threshold > all);
  }

  /** How far a team is towards its next level. */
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
   * The player's own team, which is the current one from then on. Without one it fails with 404. Where the service cannot
   * tell, the player stays in the team that is known, and nobody hears that there is none before it can.
   */
  mine(success: Ok<Team>, fail: Fail, left?: TeamId): void {
    const failed: Fail = (status, error) => {
      if (status === 404 || (this.guild && !this.member())) this.setGuild();
      if (status !== 404) whenBack(this.findOwn);
      fail(status, error);
    };
    const { userId } = theUser;
    const look = (profile: Profile): void => {
      const { guildId } = profile;
      // Where they have been in a team, that team can tell whether they still are.
      if (profile._untold && !guildId) return failed(503, { status: 503 });
      if (!guildId || guildId === left) return failed(404, { status: 404 });
      /** The player has left it on another device, and may have joined another one there. */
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

  /** Asks the service which team is the player's: another page or device, or a lost answer, may have changed it. */
  readonly findOwn = (): void => {
    const nothing = (): void => {};
    this.doubt();
    // Who was in none may be in one by now.
    if (!this.guild && this.isKnown) {
      this.isKnown = false;
      raise(window, 'fyn.team');
    }
    this.mine(nothing, nothing);
  };

  /** The player is in their team no more, and may have joined another one on another device. */
  private findNext(): void {
    this.lose();
    this.findOwn();
  }

  /**
   * Forgets what is known of the player's team, but for which one it is: `mine` finds out anew. The player may be in any
   * of the others by now.
   */
  doubt(): void {
    for (const cache of [theProfiles, theDisplays]) cache.expire(theUser.userId);
    this.expireAll();
  }

  /** Reads a team anew. Only the player's own becomes the current one. */
  sync(teamId: TeamId | null | undefined): void {
    if (!teamId) return;
    const before = this.guildId;
    const read = (team: Team): void => {
      // The player has joined or left a team meanwhile: the answer may not know it.
      if (this.guildId !== before) return;
      if (teamId === before && !this.words.counts(theUser.userId, () => true)) return;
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

  /** Looks for teams that are open to all. */
  search(
    { name, casual, focus, maxLevel }: TeamSearch,
    offset: number,
    success: Ok<Team[]>,
    fail: Fail,
  ): void {
    // Whoever wants to join needs a place there.
    const members = maxLevel ? MOST - 1 : MOST;
    User.instance.get(
      path`/1/guilds/search/${name || '*'}?offset=${offset}&size=${SEARCH_PAGE}&casual=${casual}&focus=${focus}&maxLevel=${maxLevel ?? 'null'}&pub=1&members=${members}`,
      reading(listOf(teamShape), success, fail),
      fail,
    );
  }

  /** Makes a team the current one, or none. */
  setGuild(team?: Team): void {
    if (!team || (this.guildId && team._id !== this.guildId)) forgetTeam();
    this.guildId = team?._id ?? null;
    this.guild = team ?? null;
    this.isKnown = true;
    raise(window, 'fyn.team');
  }

  /** The player is in no team any more. */
  lose(): void {
    this.updateGuild(theUser.userId);
    this.setGuild();
  }

  /** Notes with what is known of a player to which team they belong. */
  updateGuild(userId: GamesId, teamId?: TeamId): void {
    for (const cache of [theDisplays, theProfiles]) {
      const profile = cache.getFromCache(userId);
      if (profile) cache.set(userId, { ...profile, guildId: teamId ?? null }).save();
    }
  }

  /** Takes up what a message tells of the team, and has the service say the whole soon. */
  hear({ userId = '', guild = {} }: TubeMessage): void {
    const { join, leave, promote, disband, motd } = guild;
    if (join && userId === theUser.userId) return this.joinedElsewhere();
    if (join) this.addMember(userId);
    else if (leave) this.removeMember(leave);
    else if (promote) this.promoteMember(userId, promote);
    else if (disband) this.lose();
    else if (motd !== undefined) this.change((team) => ({ ...team, motd }));
    else return;
    theCrons.stop('team');
    if (this.guildId) theCrons.once('team', () => this.sync(this.guildId), AFTER_NEWS);
  }

  /** The player has joined on another device, which need not have told of the team that they have left for it. */
  private joinedElsewhere(): void {
    this.doubt();
    // All invitations have lapsed with it, but for who leads a team of their own, and has taken up none.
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
    if (userId === theUser.userId) return this.lose();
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

  // What the player does.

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
      this.lose();
      success(answer);
      tellTabs('changed', 'team');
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

  /** Withdraws invitations that nobody has taken up for long. */
  cleanup({ _id, invites }: Team): void {
    const old = Object.keys(invites ?? {}).filter((userId) => (invites[userId] ?? 0) < now() - INVITE_LIFE);
    const nothing = (): void => {};
    if (old.length) User.instance.del(path`/1/guilds/${_id}/invites/${old}`, nothing, nothing);
  }

  protected override fetch(teamId: string, success: Ok<Team>, fail: Fail): void {
    const read = (team: Team): void => {
      if (team.c !== MOST) return success(dated(team));
      const members = Object.keys(team.members);
      theFarmerProfile.all(members, (farmers) =>
        success({ ...dated(team), isVIP: members.every((userId) => isVIP(farmers[userId])) ? 1 : 0 }),
      );
    };
    User.instance.get(path`/1/guilds/${teamId}`, reading(teamShape, read, fail), fail);
  }

  /** Takes up the player's team as the service answers it. */
  private take(success: Ok<Team>, fail: Fail): Ok<unknown> {
    const read = (team: Team): void => {
      if (this.words.counts(theUser.userId, () => true)) {
        this.keep(team);
        // Whoever has just left it is told nothing more of it.
        this.setGuild(Object.hasOwn(team.members, theUser.userId) ? team : undefined);
      }
      success(team);
      tellTabs('changed', 'team');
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

/** What others do for a team, such as the points that they win, is not told to all of its members. */
function dated(team: Team): Team {
  const lasts = Object.hasOwn(team.members, theUser.userId) ? HOUR : 5 * MINUTE;
  return { ...team, _expire: now() + lasts };
}

/** What the members have written, and what they have won together, stays with the team that the player leaves. */
function forgetTeam(): void {
  theGMsgs.pull(theUser.userId, () => true);
  theTeamProfile.expireAll();
  theCharity.drop('walletGift');
}

/** The names of teams, for lists of many. */
class GuildNames extends Store<string> {
  constructor() {
    super('gnames', 'page');
  }

  /** A team without a name gets an empty one. */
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
