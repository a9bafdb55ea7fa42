import { newId, type Player } from './player.ts';
import { type Call, me, on, Refusal, record, text } from './router.ts';

const LONGEST_SUBJECT = 256;
const LONGEST_POST = 400;
const MINUTE = 60_000;

on('GET', '/1/forums/summaries', ({ world: { forums } }) =>
  Object.fromEntries(
    forums.categories.map(({ _id }) => {
      const topics = forums.topics.filter(({ cId }) => cId === _id);
      const threads = (tId: string): number =>
        forums.subjects.filter((subject) => subject.tId === tId).length;
      return [
        _id,
        {
          threads: topics.reduce((sum, topic) => sum + threads(topic._id), 0),
          topics: Object.fromEntries(topics.map((topic) => [topic._id, { threads: threads(topic._id) }])),
        },
      ];
    }),
  ),
);
on('GET', '/1/forums/categories', ({ world }) => world.forums.categories);
on('GET', '/1/forums/topics/auto/*', ({ world, parts }) => one(world.forums.topics, parts[0]));
on('GET', '/1/forums/topics/*', ({ world, parts }) =>
  world.forums.topics.filter(({ cId }) => cId === parts[0]),
);
on('GET', '/1/forums/mods/*', ({ world, parts }) => world.forums.mods.has(parts[0] ?? ''));

on('GET', '/1/forums/subjects/*', (call) =>
  page(
    call,
    call.world.forums.subjects.filter(({ tId }) => tId === call.parts[0]),
  ),
);
on('GET', '/1/forums/subjects/*/*', ({ world, parts }) => one(world.forums.subjects, parts[1]));
on('POST', '/1/forums/subjects/*', (call) => {
  const player = writer(call);
  const { forums } = call.world;
  const subject = written(record(call).subject, LONGEST_SUBJECT);
  const thread = {
    _id: newId(),
    tId: one(forums.topics, call.parts[0])._id,
    subject,
    userId: player.userId,
    posts: 0,
  };
  forums.subjects.unshift(thread);
  return thread;
});
on('PUT', '/1/forums/subjects/*/*/*', (call) => {
  moderator(call);
  const field = call.parts[2];
  if (field !== 'sticky' && field !== 'lock') throw new Refusal(404, 'Not found');
  return Object.assign(one(call.world.forums.subjects, call.parts[1]), { [field]: call.body === true });
});
on('DELETE', '/1/forums/subjects/*/*', (call) => {
  moderator(call);
  const { forums } = call.world;
  forums.subjects = forums.subjects.filter(({ _id }) => _id !== call.parts[1]);
  return {};
});

on('GET', '/1/forums/posts/*', (call) =>
  page(
    call,
    call.world.forums.posts.filter(({ sId }) => sId === call.parts[0]),
  ),
);
on('POST', '/1/forums/posts/*', (call) => {
  const player = writer(call);
  const { world } = call;
  const thread = one(world.forums.subjects, call.parts[0]);
  if (thread.lock) throw new Refusal(406, 'Sorry the thread is locked.');
  const words = written(record(call).text, LONGEST_POST);
  const post = { _id: newId(), sId: thread._id, userId: player.userId, text: words, created: world.date() };
  world.forums.posts.push(post);
  thread.posts = (thread.posts ?? 0) + 1;
  return post;
});
on('DELETE', '/1/forums/posts/*/*', (call) => {
  const { forums } = call.world;
  if (one(forums.posts, call.parts[1]).userId !== me(call).userId) moderator(call);
  forums.posts = forums.posts.filter(({ _id }) => _id !== call.parts[1]);
  return {};
});

on('POST', '/1/forums/bans', (call) => {
  moderator(call);
  const { userId, duration, reason } = record(call);
  call.world.forums.bans.set(text(userId), {
    until: call.world.now() + Number(duration) * MINUTE,
    reason: text(reason),
  });
  return {};
});
on('POST', '/1/forums/reports/*/*', (call) => {
  me(call);
  return {};
});

function one<T extends { _id: string }>(list: T[], id: string | undefined): T {
  const found = list.find(({ _id }) => _id === id);
  if (!found) throw new Refusal(404, 'Requested forum no longer exists.');
  return found;
}

function page<T>({ query }: Call, list: T[]): T[] {
  const offset = Number(query.get('offset') ?? 0);
  return list.slice(offset, offset + Number(query.get('size') ?? 10));
}

function writer(call: Call): Player {
  const player = me(call);
  const ban = call.world.forums.bans.get(player.userId);
  const duration = (ban?.until ?? 0) - call.world.now();
  if (ban && duration > 0) throw new Refusal(403, 'You are banned.', { reason: ban.reason, duration });
  return player;
}

function moderator(call: Call): void {
  if (!call.world.forums.mods.has(me(call).userId)) throw new Refusal(403, 'Only a moderator can do this.');
}

function written(value: unknown, longest: number): string {
  const words = text(value);
  if (!words) throw new Refusal(400, 'There is nothing to post.');
  if (words.length > longest) throw new Refusal(413, 'Content is too long.');
  return words;
}
