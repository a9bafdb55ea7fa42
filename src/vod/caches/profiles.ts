import { hasPassed, now } from '../../core/clock.ts';
import { DAY, MINUTE } from '../../core/dates.ts';
import type { Ok } from '../../core/http.ts';
import type { Path } from '../../core/path.ts';
import { BaseCache, OUTDATED } from '../cache.ts';
import { api, http } from '../http.ts';
import { profileShape } from '../recordShapes.ts';
import type { PresenceRecord, Profile } from '../records.ts';
import { LARGE_GROUP } from '../requestInGroups.ts';
import { number } from '../shapes.ts';

/** Display name of players without a name. */
export const Unknown = 'Someone';
const FORBIDDEN = /zelv|support/i;
/** Milliseconds. After a failed request, a player is not requested again within this time. */
const RETRY_DELAY = 10_000;
/** Expired profiles are kept for this time. */
const EXPIRED_LIFE = 7 * DAY;

/** Records of players by id. A player unknown to the server gets a default record, which soon expires. */
abstract class People<P extends { _expire?: number }> extends BaseCache<P> {
  protected readonly m_app: string;
  protected readonly m_duration: number;

  constructor(kind: string, duration = DAY) {
    super(`${kind}Profiles`);
    this.m_app = kind;
    this.m_duration = duration;
  }

  protected abstract _default(isAnswered?: boolean): P;
  protected abstract _construct(record: P): P;

  override set(key: string, record: P | null): this {
    if (record && record._expire === undefined) record._expire = now() + this.m_duration;
    return super.set(key, record);
  }

  /** Never fails: every id gets a record. */
  get(userId: string, success: Ok<P>): void;
  get(userIds: string[], success: Ok<Record<string, P>>): void;
  get(ids: string | string[], success: Ok<P> & Ok<Record<string, P>>): void {
    this.findAll(
      [ids].flat(),
      (found) => {
        const known = (id: string): P => found[id] ?? this._default();
        if (typeof ids === 'string') success(known(ids));
        else success(Object.fromEntries(ids.map((id) => [id, known(id)])));
      },
      () => {},
    );
    // The progress callback was meant for this request only.
    this._onChunk = null;
  }

  protected override fetchBatch(ids: string[], success: Ok<Record<string, P | null>>): void {
    const url = (group: string[]): Path => api`/profiles/${group},/${this.m_app}`;
    const construct = (record: P | null, isAnswered: boolean): P =>
      record ? this._construct(record) : this._default(isAnswered);
    this._chunk(http, ids, url, construct, success);
  }
}

const hasName = (profile: Profile | null | undefined): boolean => Boolean(profile && !profile._empty);

export class Profiles extends People<Profile> {
  /** Keeps expired profiles for a while: letters from these players still need a name. */
  protected override isOver(profile: Profile | null): boolean {
    return this.expired(profile) && (!hasName(profile) || hasPassed((profile?._expire ?? 0) + EXPIRED_LIFE));
  }

  protected override areKnown(ids: string[]): boolean {
    return ids.every((id) => {
      const last = this.getFromCache(id, true);
      return hasName(last) && last?._expire !== OUTDATED;
    });
  }

  _display(): string {
    return Unknown;
  }

  _default(isAnswered = true): Profile {
    const nobody: Profile = { _empty: 1, display: this._display() };
    return isAnswered
      ? { ...nobody, _expire: now() + MINUTE }
      : { ...nobody, _untold: 1, _expire: now() + RETRY_DELAY };
  }

  /** Drops the profile of a player whose request failed during an earlier visit. Leaving the page aborts requests. */
  protected override readEntry(value: unknown): Profile | undefined {
    const profile = profileShape(value);
    return profile?.display === undefined || (profile._untold && profile._empty) ? undefined : profile;
  }

  /** If a request fails, the last known profile stays in use. */
  protected override fetchBatch(ids: string[], success: Ok<Record<string, Profile | null>>): void {
    super.fetchBatch(ids, (found) => {
      for (const id of ids) {
        const last = this.getFromCache(id, true);
        if (last && hasName(last) && found[id]?._untold)
          found[id] = { ...last, _untold: 1, _expire: now() + MINUTE };
      }
      success(found);
    });
  }

  _construct(record: Profile): Profile {
    const profile = profileShape(record) ?? {};
    return profile.display ? profile : { ...profile, display: this._display(), _empty: 1 };
  }

  areTeamMates(userId: string, otherId: string, callback: (areMates: boolean) => void): void {
    this.get([userId, otherId], ({ [userId]: one, [otherId]: other }) =>
      callback(Boolean(one?.guildId) && one?.guildId === other?.guildId),
    );
  }
}
export const theProfiles = new Profiles('default').init();
export const theDisplays = new Profiles('display').init();
export const theStatus = new Profiles('status').init();

/** Returns a display name without surrounding spaces, or null if it is not allowed. */
export function validateDisplay(text: unknown): string | null {
  if (typeof text !== 'string' || FORBIDDEN.test(text)) return null;
  const name = text.trim();
  return /^[a-z\d_' -]{3,}$/i.test(name) ? name : null;
}

export class Presence extends People<PresenceRecord> {
  protected override readonly _group = LARGE_GROUP;

  constructor() {
    super('presence', MINUTE);
  }

  _default(): PresenceRecord {
    return { online: -1_000_000 };
  }

  _construct({ online }: PresenceRecord): PresenceRecord {
    return { online: number(online) || -1_000_000 };
  }
}
export const thePresence = new Presence().init();
