import type { Category, GameRecord, Post, Subject, Topic, TubeMessage } from '../src/vod/records.ts';
import { hash, newId, newPlayer, type Player } from './player.ts';
import type { Poll } from './tube.ts';

const DAY = 86_400_000;
const SEEDED = ['fern', 'moss', 'reed'];
/** The seeded players sign in by hand with "farm" and their name, as in "farmfern". */
const PASSWORDS = new Map(SEEDED.map((name) => [name, hash(`farm${name}`)]));

/** A request for friendship that waits for an answer. */
export interface FriendRequest {
  rid: string;
  from: string;
  to: string;
}

/** A failure that a test has ordered for the next requests. */
export interface Failure {
  path: string;
  status: number;
  body?: unknown;
  times: number;
  delay: number;
}

/** All that the services know. Tests have worlds of their own. */
export class World {
  /** How far the clock of this world runs ahead. */
  ahead = 0;
  readonly players = new Map<string, Player>();
  readonly messages = new Map<string, Delivery[]>();
  readonly polls = new Map<string, Poll>();
  readonly requests: FriendRequest[] = [];
  readonly icodes = new Map<string, object>();
  readonly pins = new Map<string, string>();
  readonly games = new Map<string, GameRecord>();
  /** Pictures that players have uploaded. */
  readonly photos = new Map<string, Buffer>();
  readonly mails: { to: string; text: string }[] = [];
  readonly bugs: unknown[] = [];
  readonly failures: Failure[] = [];
  readonly forums = newForums();

  constructor() {
    const seeded = SEEDED.map((name) => this.seed(name));
    for (const player of seeded) {
      player.friends = seeded.filter((other) => other !== player).map(({ userId }) => userId);
    }
  }

  now(): number {
    return Date.now() + this.ahead;
  }

  /** A time as the services write it. */
  date(time = this.now()): string {
    return new Date(time).toISOString().slice(0, 19).replace('T', ' ');
  }

  add(player: Player): Player {
    this.players.set(player.userId, player);
    return player;
  }

  find(test: (player: Player) => boolean): Player | undefined {
    return [...this.players.values()].find(test);
  }

  byKey(apiKey: string | undefined): Player | undefined {
    return apiKey ? this.find((player) => player.apiKey === apiKey) : undefined;
  }

  private seed(name: string): Player {
    const known = {
      userId: hexName(name),
      apiKey: name,
      email: `${name}@farm.example`,
      password: PASSWORDS.get(name),
      verified: 1 as const,
      profile: { display: name[0]?.toUpperCase() + name.slice(1), avatarId: name, languageId: 'en' },
      points: 100,
    };
    return this.add(newPlayer(this.now() - 30 * DAY, known));
  }
}

/** A message on its way to a player's client. */
export interface Delivery {
  message: TubeMessage;
  time: number;
  /** An answer has carried it whole. */
  sent: boolean;
}

/** The same id in every world, of the form that all ids have. */
const hexName = (name: string): string => Buffer.from(name).toString('hex').padStart(32, '0');

function newForums() {
  const categories: Category[] = [{ _id: newId(), name: 'The village square' }];
  const topics: (Topic & { cId: string })[] = ['Farming tips', 'Looking for a team', 'Ideas'].map((name) => ({
    _id: newId(),
    name,
    cId: categories[0]?._id ?? '',
  }));
  return {
    categories,
    topics,
    subjects: [] as Subject[],
    posts: [] as Post[],
    mods: new Set<string>(),
    bans: new Map<string, Ban>(),
  };
}

export interface Ban {
  until: number;
  reason: string;
}
