/*
 * Keeps three kinds of data per player: open team invitations, hidden conversations and the time
 * of the latest message. Additions and removals are saved at once. GInvites and HiddenChats ask
 * users for the current player at every call, whereas LA works with the id last given to init.
 * Answers to invitations go to the server first, and the local entry changes only after the reply.
 */
import { DAY, date } from '../../core/dates.ts';
import type { Fail, Http, Ok } from '../../core/http.ts';
import { Store } from '../cache.ts';
import { API_VERSION } from '../http.ts';
import type { TubeMessage } from '../records.ts';
import type { Users } from '../users.ts';
import type { Profiles } from './profiles.ts';

/** What belongs to the player alone, under the player's own id. */

const INVITE_LIFE = 5 * DAY;

type Invites = Record<string, TubeMessage>;

/** Invitations to teams, by who has sent them. */
export class GInvites extends Store<Invites> {
  private readonly m_http: Http;
  private readonly users: Users;
  private readonly profiles: Profiles;
  private readonly displays: Profiles;

  constructor(http: Http, users: Users, profiles: Profiles, displays: Profiles) {
    super('ginvites');
    this.m_http = http;
    this.users = users;
    this.profiles = profiles;
    this.displays = displays;
  }

  /** The invitations that still hold. */
  get(success: Ok<Invites>): void {
    const userId = this.users.userId;
    const all = Object.values(this._storage[userId] ?? {});
    // The date is converted in the stored object itself, not in a copy, and this includes
    // invitations that are filtered out below.
    for (const invite of all) invite.created = date(invite.created);
    // An invitation must be addressed to this player and be younger than five days. At noon on the
    // 10th, one from noon on the 5th has just lapsed, while one from a minute later still holds.
    const holds = ({ targetId, created }: TubeMessage): boolean =>
      targetId === userId && date(created).getTime() > Date.now() - INVITE_LIFE;
    success(Object.fromEntries(all.filter(holds).map((invite) => [invite.userId, invite])));
  }

  add(message: TubeMessage, success?: () => void): void {
    this.get((invites) => {
      // Lapsed invitations are missing from what get passes on, so writing it back also clears
      // them from the store. There is one place per sender: a new invitation replaces the sender's
      // earlier one.
      this.set(this.users.userId, { ...invites, [message.userId ?? '']: message }).save();
      success?.();
    });
  }

  ignore(which: TubeMessage | string, success: () => void, fail: Fail): void {
    this._invite(
      which,
      (invite) => {
        // The id is noted before the request, so the reply changes the entry of the player who
        // asked, even if users names another one by then.
        const userId = this.users.userId;
        const forget = (): void => {
          this.forget(userId, invite);
          success();
        };
        this.m_http.del(`${API_VERSION}/guilds/${invite.system?.guildId}/invites/${userId}`, forget, fail);
      },
      fail,
    );
  }

  /** Joins the team. All other invitations lapse. */
  accept(which: TubeMessage | string, success: Ok<unknown>, fail: Fail): void {
    this._invite(
      which,
      (invite) => {
        const guildId = invite.system?.guildId ?? '';
        const userId = this.users.userId;
        const joined: Ok<unknown> = (team) => {
          this.set(userId, {}).save();
          this.joined(userId, guildId);
          success(team);
        };
        const refused: Fail = (status, error) => {
          // Only a 404 removes the invitation. After other failures it stays, so that the player
          // can try again. The caller is told of the failure either way.
          if (status === 404) this.forget(userId, invite);
          fail(status, error);
        };
        this.m_http.post(`${API_VERSION}/guilds/${guildId}/members`, JSON.stringify(userId), joined, refused);
      },
      fail,
    );
  }

  /**
   * A string is a sender's id and is looked up among the invitations that still hold, so a lapsed
   * one ends in a 404. A message object is taken as it is, without a check of its age or target.
   */
  _invite(which: TubeMessage | string, success: Ok<TubeMessage>, fail: Fail): void {
    this.get((invites) => {
      const invite = typeof which === 'string' ? invites[which] : which;
      if (invite) success(invite);
      else fail(404, { msg: 'Not found', status: 404 });
    });
  }

  private joined(userId: string, guildId: string): void {
    this.profiles.get(userId, (profile) => {
      profile.guildId = guildId;
      this.profiles.set(userId, profile).save();
      // A profile that could not be had must not take the player's name away.
      if (!profile._empty) this.displays.set(userId, profile).save();
    });
  }

  /** What has arrived while the answer was on its way stays, and so does another player's. */
  private forget(userId: string, invite: TubeMessage): void {
    // Reads the store again instead of using the list from before the request. If the sender has
    // no entry there, the others are written back unchanged.
    const { [invite.userId ?? '']: _, ...others } = this._storage[userId] ?? {};
    this.set(userId, others).save();
  }
}

/** Conversations that the player does not want to see in the list. */
export class HiddenChats extends Store<Record<string, 1>> {
  private readonly users: Users;

  constructor(users: Users) {
    super('hchat');
    this.users = users;
    this.init();
  }

  get(): Record<string, 1> {
    return this._storage[this.users.userId] ?? {};
  }

  hidden(userId: string): boolean {
    // With hasOwn, inherited names such as 'constructor' do not count as hidden conversations.
    return Object.hasOwn(this.get(), userId);
  }

  add(userId: string): void {
    this.set(this.users.userId, { ...this.get(), [userId]: 1 }).save();
  }

  /**
   * Takes the id of the other player, not the key of an entry: one conversation leaves the current
   * player's record, and the rest stays.
   */
  override del(userId: string): this {
    const { [userId]: _, ...others } = this.get();
    return this.set(this.users.userId, others).save();
  }
}

/** When the player's latest message arrived: the service sends what is newer. */
export class LA extends Store<number> {
  private m_userId = '';

  constructor() {
    super('la');
  }

  /**
   * Must run with the player's id before the other methods are used. Until then, they work on the
   * entry under the empty id.
   */
  override init(userId = ''): this {
    this.m_userId = userId;
    return super.init();
  }

  add(time: number): void {
    // The time only moves forward until reset deletes it: with 500 stored, 400 and 500 change
    // nothing, and 600 is saved.
    if (time > this.la()) this.set(this.m_userId, time).save();
  }

  la(): number {
    return this._storage[this.m_userId] ?? 0;
  }

  override reset(): this {
    return this.del(this.m_userId).save();
  }
}
