/*
 * Keeps the forums of a world in memory and serves them over the network routes. Categories,
 * topics and the derby's threads are set up when the forums are created; players then add threads
 * and posts. A new text passes the author's check, which covers bans and the topic's requirements,
 * and then the text check. Moderator status and bans are kept per player in a state of their own.
 * A thread's post count and last access repeat what the map of posts holds, so both must change
 * together.
 */
import { settings } from '../../src/platform/settings.ts';
import type { Category, Post, Subject, Topic } from '../../src/vod/records.ts';
import { isVip } from '../farms/farm.ts';
import { levelOf } from '../goals/trophies.ts';
import { MASCOT } from '../people/initialPlayers.ts';
import { type Player, players } from '../people/player.ts';
import { note } from '../server/notes.ts';
import {
  bodyFields,
  type Call,
  currentPlayer,
  found,
  HttpError,
  network,
  page,
  text,
} from '../server/router.ts';
import { DAY, MINUTE, newId, seededId } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';

const LONGEST_SUBJECT = 256;
const LONGEST_POST = 400;
/**
 * Only the start of a word is anchored: "damned" matches, but "scrap" does not.
 */
const RUDE = /\b(damn|crap)/i;
/** The duration of a permanent ban. */
const PERMANENT = 100 * 365 * DAY;

/**
 * Used both to list the topic and to find it again in the constructor, so the two cannot drift
 * apart.
 */
const DERBY = 'Fishing derby';
/** The threads that the derby links to. */
const DERBY_THREADS = {
  [settings.DERBY_COMMENTS_FORUM_SUBJECT_ID]: 'What do you think of it?',
  [settings.DERBY_BUGS_FORUM_SUBJECT_ID]: 'What does not work?',
};

/**
 * The name of a poll topic is itself a JSON text, which carries a marker beside the title.
 */
const pollTopic = (tName: string): string => JSON.stringify({ isVote: 1, tName });
/** The name of a topic, and the requirements for writing there. */
type TopicSettings = Pick<Topic, 'name' | 'mreq' | 'creq'>;
const open = (...names: string[]): TopicSettings[] => names.map((name) => ({ name }));

/**
 * The meaning of creq depends on mreq: with "vip" it only switches the requirement on, with "fyn"
 * it is the lowest level that may write.
 */
const CATEGORIES: Record<string, TopicSettings[]> = {
  'Furrowfen (EN)': [
    ...open('Farming tips', 'Looking for a team', 'Ideas', DERBY, pollTopic('What do you think?')),
    { name: 'VIP lounge', mreq: 'vip', creq: 1 },
    { name: 'Old hands', mreq: 'fyn', creq: 12 },
  ],
  'Furrowfen (ES)': open('Consejos', 'Busco equipo', 'Ideas', pollTopic('¿Qué opinas?')),
};

/** The forums of a world. The client finds the game's category by its name. */
class Forums {
  readonly categories: Category[] = [];
  readonly topics: Topic[] = [];
  threads: Subject[] = [];
  readonly posts = new Map<string, Post[]>();

  /**
   * The category's name is part of each topic's seed, because names such as "Ideas" occur in both
   * categories. The topics must be complete before the derby's threads are made, since those need
   * the ID of their topic. These threads take their own IDs from the settings, so that links to
   * them lead here.
   */
  constructor(created: string) {
    for (const [name, topics] of Object.entries(CATEGORIES)) {
      const category = { _id: seededId(name), name, description: 'From farmer to farmer' };
      this.categories.push(category);
      topics.forEach((topic, i) => {
        this.topics.push({
          _id: seededId(name + topic.name),
          cId: category._id,
          ...topic,
          weight: topics.length - i,
        });
      });
    }
    const tId = found(this.topics.find(({ name }) => name === DERBY))._id;
    const common = { tId, userId: MASCOT, count: 0, views: 0, created };
    this.threads = Object.entries(DERBY_THREADS).map(([_id, subject]) => ({ _id, subject, ...common }));
  }

  /** Returns the threads of a topic: the sticky ones first, then by their latest post. */
  of(topicId: string | undefined): Subject[] {
    // A new thread has no last access yet and is placed by its creation date.
    const last = ({ lastAccess, created }: Subject): string => lastAccess ?? created;
    // Sorting works on the filtered copy, not on the stored list. A sticky thread comes before a
    // newer one that is not sticky, and dates decide only between equals.
    return this.threads
      .filter(({ tId }) => tId === topicId)
      .sort((a, b) => (b.sticky ?? 0) - (a.sticky ?? 0) || last(b).localeCompare(last(a)));
  }
}

export const forums = stateOf((world: World) => new Forums(world.date()));
/** Whether a player is a moderator, or banned from writing. */
export const standing = stateOf((_: Player): { isMod: boolean; ban?: { until: number; reason: string } } => ({
  isMod: false,
}));

network.on('GET', '/1/forums/summaries', ({ world }) =>
  Object.fromEntries(
    forums(world).categories.map(({ _id }) => {
      // The thread counts stay in pairs until they have been added up for the category.
      const topics = forums(world)
        .topics.filter(({ cId }) => cId === _id)
        .map((topic): [string, { threads: number }] => [
          topic._id,
          { threads: forums(world).of(topic._id).length },
        ]);
      const threads = topics.reduce((sum, [, topic]) => sum + topic.threads, 0);
      return [_id, { threads, topics: Object.fromEntries(topics) }];
    }),
  ),
);
network.on('GET', '/1/forums/categories', ({ world }) => forums(world).categories);
// Looks up a single topic by its own ID, while the next route lists the topics of a category.
network.on('GET', '/1/forums/topics/auto/:topic', ({ world, params }) =>
  findById(forums(world).topics, params.topic),
);
network.on('GET', '/1/forums/topics/:category', ({ world, params }) =>
  forums(world).topics.filter(({ cId }) => cId === params.category),
);
network.on('GET', '/1/forums/mods/:id', ({ world, params }) => {
  const player = players(world).get(params.id);
  // An unknown player gives false, not an error.
  return Boolean(player && standing(player).isMod);
});

network.on('GET', '/1/forums/subjects/:topic', (call) =>
  page(call, forums(call.world).of(call.params.topic)),
);
/** If the client knows only the thread, it sends "auto" as the topic. */
network.on('GET', '/1/forums/subjects/:topic/:thread', (call) => {
  const opened = thread(call);
  // Counted on the stored thread, so each opening through this route raises the number, whoever
  // reads.
  opened.views++;
  return opened;
});
network.on('POST', '/1/forums/subjects/:topic', (call) => {
  const { world, params } = call;
  // The topic comes first, because its requirements decide who may write.
  const topic = findById(forums(world).topics, params.topic);
  const player = authorOf(call, topic);
  const made: Subject = {
    _id: newId(),
    tId: topic._id,
    subject: validText(player, bodyFields(call).subject, LONGEST_SUBJECT),
    userId: player.userId,
    count: 0,
    views: 0,
    created: world.date(),
  };
  forums(world).threads.push(made);
  return made;
});
network.on('PUT', '/1/forums/subjects/:topic/:thread/:field', (call) => {
  moderator(call);
  const { field } = call.params;
  // The field becomes a key of the thread below. Without this check a moderator could overwrite
  // its ID or its author through the path.
  if (field !== 'sticky' && field !== 'lock') throw new HttpError(404, 'Not found');
  return Object.assign(thread(call), { [field]: call.body ? 1 : 0 });
});
network.on('DELETE', '/1/forums/subjects/:topic/:thread', (call) => {
  moderator(call);
  const gone = thread(call);
  const all = forums(call.world);
  // The list is replaced rather than changed in place, which is why threads is not readonly. The
  // posts have their own map and are removed in the next step.
  all.threads = all.threads.filter((other) => other !== gone);
  all.posts.delete(gone._id);
  return {};
});

network.on('GET', '/1/forums/posts/:thread', (call) => page(call, posts(call)));
network.on('POST', '/1/forums/posts/:thread', (call) => writePost(call));

/**
 * Goes from the thread to its topic, because the requirements are kept there and the path names
 * only the thread. The lock applies to moderators as well. The thread is updated last, so a
 * refused text changes neither the posts nor the count.
 */
export function writePost(call: Call<{ thread: string }>): Post {
  const subject = thread(call);
  const player = authorOf(call, findById(forums(call.world).topics, subject.tId));
  if (subject.lock) throw new HttpError(406, 'Sorry the thread is locked.');
  const words = validText(player, bodyFields(call).text, LONGEST_POST);
  const post = { id: newId(), userId: player.userId, created: call.world.date(), msg: { text: words } };
  // The list may be a fresh empty one that the map does not hold, so the result has to be set.
  forums(call.world).posts.set(subject._id, [...posts(call), post]);
  Object.assign(subject, { count: subject.count + 1, lastAccess: post.created });
  return post;
}
network.on('PUT', '/1/forums/posts/:thread/:post/msg', (call) => {
  const post = found(posts(call).find(({ id }) => id === call.params.post));
  // Checked as the moderator's text, not the author's: the length limit is lifted, but forbidden
  // words are still refused.
  post.msg.text = validText(moderator(call), bodyFields(call).text, LONGEST_POST);
  return post;
});
network.on('DELETE', '/1/forums/posts/:thread/:post', (call) => {
  moderator(call);
  const subject = thread(call);
  const left = posts(call).filter(({ id }) => id !== call.params.post);
  forums(call.world).posts.set(subject._id, left);
  // Taken from the remaining list, so deleting a post that is already gone does not lower the
  // count again.
  subject.count = left.length;
  return {};
});

network.on('POST', '/1/forums/bans', (call) => {
  moderator(call);
  const { userId, duration, reason } = bodyFields(call);
  if (typeof duration !== 'number') throw new HttpError(400, 'The duration in minutes is missing.');
  const player = found(players(call.world).get(text(userId)));
  // A duration of 60 gives one hour. Zero gives a falsy product and so a permanent ban, while a
  // missing duration has already been refused above.
  const time = duration * MINUTE || PERMANENT;
  standing(player).ban = { until: call.world.now() + time, reason: text(reason) };
  return {};
});
network.on('POST', '/1/forums/reports/:thread/:post', (call) => {
  const post = posts(call).find(({ id }) => id === call.params.post);
  note(call.world, 'reports', { from: currentPlayer(call).userId, post });
  return {};
});

function findById<T extends { _id: string }>(list: T[], id: string | undefined): T {
  const entry = list.find(({ _id }) => _id === id);
  if (!entry) throw new HttpError(404, 'Requested forum no longer exists.');
  return entry;
}

const thread = ({ world, params }: Call<{ thread: string }>): Subject =>
  findById(forums(world).threads, params.thread);
/**
 * An unknown thread and one without posts look the same here: both give an empty list that is not
 * stored.
 */
const posts = ({ world, params }: Call<{ thread: string }>): Post[] =>
  forums(world).posts.get(params.thread) ?? [];

/** Returns the player who writes. Refuses banned players and those who do not meet the topic's requirements. */
function authorOf(call: Call, { mreq, creq = 0 }: Topic): Player {
  const player = currentPlayer(call);
  refuseBanned(player);
  // Without mreq both checks are false and the topic is open to everyone who is not banned. With
  // "fyn" and a creq of 12, level 11 is refused and level 12 may write.
  const lacksVip = mreq === 'vip' && creq && !isVip(player);
  const lacksLevel = mreq === 'fyn' && levelOf(player) < creq;
  if (lacksVip || lacksLevel) throw new HttpError(405, 'You do not meet the requirements.');
  return player;
}

/** Throws if the player is banned. */
export function refuseBanned(player: Player): void {
  const { ban } = standing(player);
  // The time left in milliseconds. Without a ban it is negative, and once a ban has ended it is
  // zero or less, so old bans need no clearing.
  const duration = (ban?.until ?? 0) - player.world.now();
  const more = { name: 'FynBan', stringKey: 'msgBanned', reason: ban?.reason, duration };
  if (duration > 0) throw new HttpError(403, 'You are banned.', more);
}

function moderator(call: Call): Player {
  const player = currentPlayer(call);
  if (!standing(player).isMod) throw new HttpError(403, 'Only a moderator can do this.');
  return player;
}

/**
 * Forbidden words are checked before the length and for moderators too, who are exempt only from
 * the limit. The trimmed text is what gets stored.
 */
function validText(player: Player, value: unknown, longest: number): string {
  const words = text(value).trim();
  if (!words) throw new HttpError(400, 'The text is empty.');
  if (RUDE.test(words)) throw new HttpError(406, 'This text contains a forbidden word.', { code: 501 });
  if (words.length > longest && !standing(player).isMod) throw new HttpError(413, 'Content is too long.');
  return words;
}
