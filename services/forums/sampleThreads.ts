/*
 * Fills a world's forums from a constant table of threads. addSampleThreads walks the table in
 * order and gives each entry a starting time, and begin turns the entry into a thread record, its
 * list of posts and, where the entry has one, a poll. The three are stored separately in the state
 * behind forums(world) and polls(world), tied together by the thread's id. The topics are looked
 * up there by name, so they have to exist before the threads are added.
 */
import type { Post, Subject } from '../../src/vod/records.ts';
import { MASCOT } from '../people/initialPlayers.ts';
import type { Player } from '../people/player.ts';
import { found } from '../server/router.ts';
import { DAY, HOUR, MINUTE, newId, seconds, seededId, writeTime } from '../server/values.ts';
import type { World } from '../server/world.ts';
import { forums, standing } from './forums.ts';
import { polls } from './polls.ts';

/** Sample threads for the forums. */

const POLL = '{"isVote":1}';
/**
 * Spread into an entry, these marks put the mascot in place of the author that begin would pick,
 * for the thread and for all its posts.
 */
const STAFF = { blue: 1, userId: MASCOT } as const;

interface SampleThread extends Partial<Pick<Subject, 'blue' | 'userId' | 'sticky' | 'lock'>> {
  /**
   * Either the full name of a topic or the part of its name that stands in double quotes.
   */
  topic: string;
  subject: string;
  posts: string[];
  /** The options of a poll with their votes, and in how many days it ends. */
  poll?: { options: Record<string, number>; days: number };
}

const TIPS = [
  'Plant what is ripe when you are back: an hour for lunch, a night for pumpkins.',
  'Wheat never lets you down :)',
  'Strawberries, if you have friends who water.',
  'Do not forget the bugs. They eat a third of it.',
  '@Moss is right about the wheat.',
];
const QUESTIONS = [
  'How often do cows want to be fed?',
  'Where do I find fertilizer?',
  'My hens are on strike :(',
  'Is a second barn worth it?',
  'What to do with 400 radishes?',
  'Bees and melons',
  'Best land for a beginner',
  'Does rain help?',
  'Trading honey for wool, and wool for honey, and other ways to end a long winter evening on the farm',
  'Goodbye, and thanks for all the carrots',
];

/**
 * The order sets the age, oldest first. The ten questions get 1, 2, 3, 4, 1, 2, 3, 4, 1 and 2
 * posts, each list starting with the first tip.
 */
const SAMPLE_THREADS: SampleThread[] = [
  ...QUESTIONS.map((subject, i) => ({ topic: 'Farming tips', subject, posts: TIPS.slice(0, 1 + (i % 4)) })),
  {
    topic: 'Farming tips',
    subject: 'Which crop pays best?',
    posts: [...TIPS, ...TIPS, ...TIPS],
  },
  {
    topic: 'Farming tips',
    subject: 'Be kind to one another',
    ...STAFF,
    sticky: 1,
    lock: 1,
    posts: [
      '<h3>Welcome!</h3><p>Say <b>what you like</b>, and say it nicely. The rules are short:</p><ul><li>No shouting.</li><li>No trading of accounts.</li></ul><p><a href="https://farm.example/rules">All of them</a></p>',
      '<p>How many turnips are well again:</p><div id="pandemicChart"></div>',
    ],
  },
  {
    topic: 'Looking for a team',
    subject: 'Early Birds have a place',
    posts: ['We fish at night and farm by day. Come in!', 'Which level do you need?'],
  },
  { topic: 'Ideas', subject: 'A pond for ducks', posts: ['Ducks!', 'Ducks!!'] },
  {
    topic: 'What do you think?',
    subject: 'Which season do you like best?',
    posts: [POLL],
    ...STAFF,
    poll: { options: { Spring: 12, Summer: 7, '<b>Autumn</b>': 19, Winter: 4 }, days: 7 },
  },
  {
    topic: 'What do you think?',
    subject: 'Should the cow have a hat?',
    posts: [POLL, 'Of course.'],
    poll: { options: { Yes: 31, 'A small one :)': 9 }, days: -1 },
  },
  { topic: 'VIP lounge', subject: 'Golden corn', posts: ['Mine is ripe. Whose else?'] },
];

export function addSampleThreads(
  world: World,
  { moderator, others }: { moderator: Player; others: Player[] },
): void {
  standing(moderator).isMod = true;
  // Threads start three hours apart. With 17 entries the first one begins 51 hours ago and the
  // last one 3 hours ago, so the longest thread, whose 15 posts span 70 minutes, also ends in the
  // past.
  for (const [i, sample] of SAMPLE_THREADS.entries())
    begin(world, sample, others, world.now() - (SAMPLE_THREADS.length - i) * 3 * HOUR);
}

function begin(world: World, sample: SampleThread, people: Player[], time: number): void {
  // What remains in marks goes into the thread record as it is, so a new optional field of
  // SampleThread needs no change here.
  const { topic, subject, posts, poll, ...marks } = sample;
  const all = forums(world);
  // Picks authors without chance, so the same people give the same authors. In "Bees and melons",
  // 15 characters long, four people yield index 3 for the first post and index 0 for the second.
  const author = (i: number): string => found(people[(subject.length + i * 5) % people.length]).userId;
  const tId = found(all.topics.find(({ name }) => name === topic || name.includes(`"${topic}"`)))._id;
  const written = posts.map((text, i): Post => {
    const { blue, userId } = marks;
    return {
      id: newId(),
      userId: userId ?? author(i),
      created: writeTime(time + i * 5 * MINUTE),
      msg: { text },
      blue,
    };
  });
  // The marks are spread last so that a given userId replaces author(0).
  const thread: Subject = {
    _id: seededId(subject),
    tId,
    subject,
    userId: author(0),
    count: posts.length,
    views: subject.length * 3,
    created: writeTime(time),
    lastAccess: written.at(-1)?.created,
    ...marks,
  };
  all.threads.push(thread);
  all.posts.set(thread._id, written);
  if (!poll) return;
  // A poll stores voters instead of totals, so each vote becomes a new id that belongs to no
  // player.
  const options = Object.entries(poll.options).map(([item, votes]) => ({
    item,
    voters: Array.from({ length: votes }, newId),
  }));
  // The end counts from now, not from the thread's start: -1 day gives a poll that is already
  // over.
  polls(world).set(thread._id, { endDate: seconds(world.now() + poll.days * DAY), options });
}
