import { now } from '../../core/clock.ts';
import { DAY, date } from '../../core/dates.ts';
import type { Fail, Ok } from '../../core/http.ts';
import { BaseCache, privateCaches } from '../cache.ts';
import { api, http } from '../http.ts';
import { entryOf } from '../merge.ts';
import { messageShape } from '../recordShapes.ts';
import type { TubeMessage } from '../records.ts';
import { tableOf } from '../shapes.ts';
import { theUser } from '../users.ts';
import { theDisplays, theProfiles } from './profiles.ts';

/** Caches for the player's own data, by the player's id. */

const INVITE_LIFE = 5 * DAY;

type Invites = Record<string, TubeMessage>;

/** Invitations to teams, by sender. */
export class GInvites extends BaseCache<Invites> {
  constructor() {
    super('ginvites', 'owner');
  }

  /** Passes on the invitations that are still valid. */
  get(success: Ok<Invites>): void {
    const userId = theUser.userId;
    const all = Object.values(this._storage[userId] ?? {});
    for (const invite of all) invite.created = date(invite.created);
    const isValid = ({ targetId, created }: TubeMessage): boolean =>
      targetId === userId && date(created).getTime() > now() - INVITE_LIFE;
    success(Object.fromEntries(all.filter(isValid).map((invite) => [invite.userId, invite])));
  }

  add(message: TubeMessage, success?: () => void): void {
    this.get((invites) => {
      this.set(theUser.userId, { ...invites, [message.userId ?? '']: message }).save();
      success?.();
    });
  }

  ignore(which: TubeMessage | string, success: () => void, fail: Fail): void {
    this._invite(
      which,
      (invite) => {
        const userId = theUser.userId;
        const forget = (): void => {
          this.removeInvite(userId, invite);
          success();
        };
        http.del(api`/guilds/${invite.system?.guildId}/invites/${userId}`, forget, fail);
      },
      fail,
    );
  }

  /** Joins the team and deletes all other invitations. */
  accept(which: TubeMessage | string, success: Ok<unknown>, fail: Fail): void {
    this._invite(
      which,
      (invite) => {
        const guildId = invite.system?.guildId ?? '';
        const userId = theUser.userId;
        const joined: Ok<unknown> = (team) => {
          this.set(userId, {}).save();
          this.joined(userId, guildId);
          success(team);
        };
        const refused: Fail = (status, error) => {
          if (status === 404) this.removeInvite(userId, invite);
          fail(status, error);
        };
        http.post(api`/guilds/${guildId}/members`, JSON.stringify(userId), joined, refused);
      },
      fail,
    );
  }

  _invite(which: TubeMessage | string, success: Ok<TubeMessage>, fail: Fail): void {
    this.get((invites) => {
      const invite = typeof which === 'string' ? entryOf(invites, which) : which;
      if (invite) success(invite);
      else fail(404, { msg: 'Not found', status: 404 });
    });
  }

  protected override readEntry(value: unknown): Invites | undefined {
    return tableOf(messageShape)(value);
  }

  private joined(userId: string, guildId: string): void {
    // The two caches may hold different versions of the profile.
    for (const cache of [theProfiles, theDisplays])
      cache.get(userId, (profile) => void cache.set(userId, { ...profile, guildId }).save());
  }

  /** Deletes an invitation, but none that has arrived since the request was sent, and none of another player. */
  private removeInvite(userId: string, { userId: friend = '', system }: TubeMessage): void {
    const { [friend]: kept, ...others } = this._storage[userId] ?? {};
    // The sender may have sent an invitation to another team since.
    if (kept?.system?.guildId === system?.guildId) this.set(userId, others).save();
  }
}
export const theGInvites = new GInvites().init();

/** Conversations that the player has hidden from the list. */
export class HiddenChats extends BaseCache<Record<string, 1>> {
  constructor() {
    super('hchat');
  }

  get(): Record<string, 1> {
    return this._storage[theUser.userId] ?? {};
  }

  hidden(userId: string): boolean {
    return Object.hasOwn(this.get(), userId);
  }

  add(userId: string): void {
    this.set(theUser.userId, { ...this.get(), [userId]: 1 }).save();
  }

  override del(userId: string): this {
    const { [userId]: _, ...others } = this.get();
    return this.set(theUser.userId, others).save();
  }
}
export const theHiddenChats = new HiddenChats().init();

/** Time of the player's latest message. The server sends only newer ones. */
export class LA extends BaseCache<number> {
  constructor() {
    super('la', 'owner');
  }

  add(time: number): void {
    if (time > (this._storage[theUser.userId] ?? 0)) this.set(theUser.userId, time).save();
  }

  /** Returns the stored time: all messages up to then are stored as well. */
  la(): number {
    return this.stored(theUser.userId) ?? 0;
  }

  protected override readEntry(value: unknown): number | undefined {
    return typeof value === 'number' ? value : undefined;
  }

  /**
   * The time only increases, unless the player has signed out in another tab. That has deleted the time together with
   * the messages.
   */
  protected override mergeEntry(
    _before: unknown,
    mine: number | null | undefined,
    theirs: unknown,
  ): number | undefined {
    const other = this.readEntry(theirs);
    return other && Math.max(mine ?? 0, other);
  }

  /**
   * Stores the time only if all private caches could be stored. If not, because the storage is full or belongs to
   * another player, the server sends the messages again at the next visit.
   */
  protected override write(): void {
    if (privateCaches().every((cache) => cache === this || cache.lasting || cache.save().lasting))
      super.write();
  }
}
export const theLA = new LA().init();
