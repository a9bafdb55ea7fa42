/*
 * Serves the forums of a world: categories hold topics, topics hold threads, and threads hold
 * posts in a separate map under the thread's ID. Writing goes through a check for bans and
 * moderating through a check for the role, and both return the acting player. Each thread also
 * carries its own post count and the date of its last post, so routes that add or remove posts
 * must update the thread along with the map.
 */
import type { Category, Post, Subject, Topic } from '../src/vod/records.ts';
import type { Player } from './player.ts';
import { type Call, found, me, on, Refusal, record, text } from './router.ts';
import { DAY, MINUTE, newId } from './values.ts';

const LONGEST_SUBJECT = 256;
const LONGEST_POST = 400;
/** How long a ban lasts that is meant for good. */
const FOR_GOOD = 100 * 365 * DAY;

const CATEGORIES = {
  'Furrowfen (EN)': ['Farming tips', 'Looking for a team', 'Ideas'],
  'Furrowfen (ES)': ['Consejos', 'Busco equipo', 'Ideas'],
};

/** The forums of one world. The game finds its category by the name. */
export class Forums {
  readonly categories: Category[] = [];
  readonly topics: Topic[] = [];
  threads: Subject[] = [];
  readonly posts = new Map<string, Post[]>();

  /**
   * The weight falls along the list, so three topics get 3, 2 and 1 and their written order can be
   * restored from it.
   */
  constructor() {
    for (const [name, topics] of Object.entries(CATEGORIES)) {
      const category = { _id: newId(), name, description: 'From farmer to farmer' };
      this.categories.push(category);
      topics.forEach((topic, i) => {
        this.topics.push({ _id: newId(), cId: category._id, name: topic, weight: topics.length - i });
      });
    }
  }

  /** The threads of a topic: the sticky ones first, then by their last post. */
  of(topicId: string | undefined): Subject[] {
    // A thread without posts has no last access, so its creation date stands in.
    const last = ({ lastAccess, created }: Subject): string => lastAccess ?? created;
    // The filter makes a new array, so sorting it leaves the stored order alone. The dates are
    // compared as text, and only when both threads are equally sticky.
    return this.threads
      .filter(({ tId }) => tId === topicId)
      .sort((a, b) => (b.sticky ?? 0) - (a.sticky ?? 0) || last(b).localeCompare(last(a)));
  }
}

on('GET', '/1/forums/summaries', ({ world: { forums } }) =>
  Object.fromEntries(
    forums.categories.map(({ _id }) => {
      // Kept as pairs for now, because the sum below needs the counts before the pairs become an
      // object.
      const topics = forums.topics
        .filter(({ cId }) => cId === _id)
        .map((topic): [string, { threads: number }] => [topic._id, { threads: forums.of(topic._id).length }]);
      const threads = topics.reduce((sum, [, topic]) => sum + topic.threads, 0);
      return [_id, { threads, topics: Object.fromEntries(topics) }];
    }),
  ),
);
on('GET', '/1/forums/categories', ({ world }) => world.forums.categories);
// Here the last part is a topic's ID and the answer is one topic. In the next route it is a
// category's ID and the answer is a list.
on('GET', '/1/forums/topics/auto/*', ({ world, parts }) => one(world.forums.topics, parts[0]));
on('GET', '/1/forums/topics/*', ({ world, parts }) =>
  world.forums.topics.filter(({ cId }) => cId === parts[0]),
);
on('GET', '/1/forums/mods/*', ({ world, parts }) => Boolean(world.players.get(parts[0] ?? '')?.isMod));

on('GET', '/1/forums/subjects/*', (call) => page(call, call.world.forums.of(call.parts[0])));
/** Where only the thread is known, "auto" stands for its topic. */
on('GET', '/1/forums/subjects/*/*', (call) => {
  // The thread is found by its own ID alone, so the topic in the path is not used.
  const opened = thread(call, call.parts[1]);
  opened.views++;
  return opened;
});
on('POST', '/1/forums/subjects/*', (call) => {
  const { world, parts } = call;
  const player = writer(call);
  const made: Subject = {
    _id: newId(),
    tId: one(world.forums.topics, parts[0])._id,
    subject: written(player, record(call).subject, LONGEST_SUBJECT),
    userId: player.userId,
    count: 0,
    views: 0,
    created: world.date(),
  };
  world.forums.threads.push(made);
  return made;
});
on('PUT', '/1/forums/subjects/*/*/*', (call) => {
  moderator(call);
  const [, id, field] = call.parts;
  // The field name comes from the path and is used as a key below, so anything but these two must
  // be refused before the assignment.
  if (field !== 'sticky' && field !== 'lock') throw new Refusal(404, 'Not found');
  return Object.assign(thread(call, id), { [field]: call.body ? 1 : 0 });
});
on('DELETE', '/1/forums/subjects/*/*', (call) => {
  moderator(call);
  const gone = thread(call, call.parts[1]);
  const { forums } = call.world;
  // The posts are stored apart from the threads, so they have to be deleted separately.
  forums.threads = forums.threads.filter((other) => other !== gone);
  forums.posts.delete(gone._id);
  return {};
});

on('GET', '/1/forums/posts/*', (call) => page(call, posts(call)));
on('POST', '/1/forums/posts/*', (call) => {
  const player = writer(call);
  const subject = thread(call, call.parts[0]);
  if (subject.lock) throw new Refusal(406, 'Sorry the thread is locked.');
  const words = written(player, record(call).text, LONGEST_POST);
  const post = { id: newId(), userId: player.userId, created: call.world.date(), msg: { text: words } };
  // For a thread without posts the list is a fresh array that is not in the map, so the extended
  // list has to be stored.
  call.world.forums.posts.set(subject._id, [...posts(call), post]);
  // The new date also moves the thread up in its topic.
  Object.assign(subject, { count: subject.count + 1, lastAccess: post.created });
  return post;
});
on('PUT', '/1/forums/posts/*/*/msg', (call) => {
  const post = found(posts(call).find(({ id }) => id === call.parts[1]));
  // The moderator is passed on as the writer, so the length limit does not apply to the edit. The
  // post is changed in place and needs no storing.
  post.msg.text = written(moderator(call), record(call).text, LONGEST_POST);
  return post;
});
on('DELETE', '/1/forums/posts/*/*', (call) => {
  moderator(call);
  const subject = thread(call, call.parts[0]);
  const left = posts(call).filter(({ id }) => id !== call.parts[1]);
  call.world.forums.posts.set(subject._id, left);
  // Counted anew instead of reduced by one, so an unknown post ID leaves the count right.
  subject.count = left.length;
  return {};
});

on('POST', '/1/forums/bans', (call) => {
  moderator(call);
  const { userId, duration, reason } = record(call);
  const player = found(call.world.players.get(text(userId)));
  // A duration of 30 bans for 30 minutes. Zero or something that is not a number makes the product
  // falsy and selects the long ban.
  const time = Number(duration) * MINUTE || FOR_GOOD;
  player.ban = { until: call.world.now() + time, reason: text(reason) };
  return {};
});
on('POST', '/1/forums/reports/*/*', (call) => {
  const post = posts(call).find(({ id }) => id === call.parts[1]);
  call.world.note('reports', { from: me(call).userId, post });
  return {};
});

function one<T extends { _id: string }>(list: T[], id: string | undefined): T {
  const entry = list.find(({ _id }) => _id === id);
  if (!entry) throw new Refusal(404, 'Requested forum no longer exists.');
  return entry;
}

const thread = ({ world }: Call, id: string | undefined): Subject => one(world.forums.threads, id);
const posts = ({ world, parts }: Call): Post[] => world.forums.posts.get(parts[0] ?? '') ?? [];

/**
 * An offset of 20 and a size of 10 give the entries 20 to 29. Without parameters the first ten are
 * returned, and an offset past the end gives an empty list.
 */
function page<T>({ query }: Call, list: T[]): T[] {
  const offset = Number(query.get('offset') ?? 0);
  return list.slice(offset, offset + Number(query.get('size') ?? 10));
}

/** Who writes, unless a ban keeps them from it. */
function writer(call: Call): Player {
  const player = me(call);
  // Without a ban this is 0 minus the current time, which is negative and lets the player pass. A
  // ban that has run out does the same, so it never has to be removed.
  const duration = (player.ban?.until ?? 0) - call.world.now();
  if (duration > 0) throw new Refusal(403, 'You are banned.', { reason: player.ban?.reason, duration });
  return player;
}

function moderator(call: Call): Player {
  const player = me(call);
  if (!player.isMod) throw new Refusal(403, 'Only a moderator can do this.');
  return player;
}

/**
 * The text is trimmed before it is measured, so spaces alone count as empty. Moderators may exceed
 * the limit but may not post nothing.
 */
function written(player: Player, value: unknown, longest: number): string {
  const words = text(value).trim();
  if (!words) throw new Refusal(400, 'There is nothing to post.');
  if (words.length > longest && !player.isMod) throw new Refusal(413, 'Content is too long.');
  return words;
}
