/*
 * Tests the forum widgets through kp_forums, as a player would use them: elements are tapped,
 * fields are filled in, and the visible text and the requests are compared with what is expected.
 * http.request is replaced by a lookup in `answers`, and `asked` records the calls; both are set
 * up afresh before each test. A test changes `answers` before the step that needs the change. The
 * replacement calls back before it returns, so most tests need no waiting.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { Path } from '../../../core/path.ts';
import { theCategories, theForumSummary, theSubjects } from '../../../vod/caches/forums.ts';
import { theDisplays } from '../../../vod/caches/profiles.ts';
import { http } from '../../../vod/http.ts';
import type { Post, Subject } from '../../../vod/records.ts';
import { User } from '../../../vod/user/user.ts';
import { Alert } from '../../../widgets/alert.ts';
import { press } from '../../../widgets/pressable.ts';
import { pause, stage } from '../../../widgets/testing.ts';
import { type ForumsOptions, kp_forums } from './forums.ts';

/**
 * Serves as subject, author name and post text. The tests expect to find it in textContent, from
 * which it would vanish if it were parsed as an element.
 */
const HOSTILE = '<img src=x>';
const thread = (more: Partial<Subject> = {}): Subject => ({
  ...{ _id: 's', tId: 't', subject: HOSTILE, userId: 'u', count: 1, views: 1, created: '2026-01-01' },
  ...more,
});
const post = (i: number): Post => ({
  id: `p${i}`,
  userId: 'u',
  created: `2026-01-${i}`,
  msg: { text: `Post ${i}` },
});

/** The server's responses, by method and start of the path below the forums. One with a `status` is an error. */
let answers: Record<string, unknown>;
/**
 * Holds the calls in the order in which they were made, such as 'POST posts/s', with their parsed
 * bodies.
 */
let asked: [call: string, body: unknown][];

beforeEach(() => {
  vi.restoreAllMocks();
  Alert.stop();
  // Otherwise a test could be served with what an earlier one had loaded, and its own answers
  // would not be asked for.
  for (const cache of [theForumSummary, theCategories, theSubjects]) cache.reset();
  new User().userId = 'me';
  // The display names are put into the cache in advance, as `answers` has no entry for profiles.
  for (const id of ['u', 'me']) theDisplays.set(id, { display: `${HOSTILE} ${id}` });
  asked = [];
  answers = {
    'GET mods': false,
    'GET summaries': { c: { threads: 11, topics: { t: { threads: 11 } } } },
    'GET categories': [
      { _id: 'c', name: 'Talk (EN)' },
      { _id: 'd', name: 'Charla (ES)' },
    ],
    'GET topics': [{ _id: 't', cId: 'c', name: 'Tips' }],
    'GET subjects/t?': [thread()],
    'GET subjects/t/s': thread(),
    'GET posts': [post(1)],
  };
  vi.spyOn(http, 'request').mockImplementation((method, url: Path, _headers, body, success, fail) => {
    const call = `${method} ${url.replace('/1/forums/', '')}`;
    // A JSON body is parsed so that tests can compare objects. Other bodies, such as the undefined
    // one of a DELETE, are kept as they are.
    asked.push([call, typeof body === 'string' ? JSON.parse(body) : body]);
    // The first key with which the call starts wins. The question mark keeps the list of threads,
    // 'GET subjects/t?', apart from the single thread, 'GET subjects/t/s'. A call without a
    // matching key succeeds with undefined.
    const answer = Object.entries(answers).find(([start]) => call.startsWith(start))?.[1];
    // The type is checked first because `in` throws on primitive values, such as the `true` that
    // 'GET mods' can have.
    if (answer && typeof answer === 'object' && 'status' in answer)
      fail(Number(answer.status), { ...answer, status: Number(answer.status) });
    else success(structuredClone(answer) as never);
    return { abort() {}, header: () => null };
  });
});

/**
 * Collapses white space, so that line breaks in the templates do not matter. A missing element
 * gives '', which is how alert() tells that no message is shown.
 */
const words = (element: Element | undefined | null): string =>
  element?.textContent?.replace(/\s+/g, ' ').trim() ?? '';
/**
 * Leaves out hidden elements, such as the categories while a topic or thread is open.
 */
const all = (selector: string): HTMLElement[] =>
  [...document.querySelectorAll<HTMLElement>(selector)].filter((element) => element.checkVisibility());
/**
 * The index counts visible matches only. A missing element throws here, rather than letting a
 * later expectation fail for an unclear reason.
 */
function tap(selector: string, index = 0): void {
  const element = all(selector)[index];
  if (!element) throw new Error(`There is no ${selector}`);
  press(element);
}
/**
 * Setting `value` from a script fires no event, so the input event is sent by hand. If nothing
 * matches, nothing happens.
 */
function write(selector: string, text: string): void {
  const field = document.querySelector<HTMLInputElement>(selector);
  if (field) field.value = text;
  field?.dispatchEvent(new Event('input'));
}
const open = (options: Partial<ForumsOptions> = {}): kp_forums => kp_forums.on(stage(390, 800), options);
const alert = (): string => words(Alert.$alert?.querySelector('.body'));

test('the forums show the matching categories, even if it is unknown whether the player is a moderator', () => {
  answers['GET mods'] = { status: 500 };
  // 'Talk (EN)' contains the search text, 'Charla (ES)' does not, so one group remains. The age of
  // the thread depends on the current date and is therefore copied from the page into the expected
  // text.
  open({ search: 'EN' });
  expect(all('.group').map(words)).toEqual([
    `Talk (EN)11 threadsTips (11)${HOSTILE}0 replies by ${HOSTILE} u ${words(all('.poster')[0]).split(' u ')[1]} 1 view`,
  ]);
});

test('the initial topic is opened only once, and closing it leads back to all categories', async () => {
  open({ topicId: 't' });
  // The category publishes the topic after a short delay, hence the polling. The 11 threads of the
  // summary fill two pages.
  await expect.poll(() => all('.paging .page').map(words)).toEqual(['1', '2']);
  tap('.close');
  // Leaves enough time for the delayed opening to happen again, which it would if the topicId had
  // been kept.
  await pause(20);
  expect(all('.group > .title').map(words)).toEqual(['Talk (EN)11 threads', 'Charla (ES)0 threads']);
});

test('a topic that cannot be read shows an error and leads back', () => {
  open();
  // Changed only after the categories have loaded, since they use the same call for their first
  // threads.
  answers['GET subjects/t?'] = { status: 404 };
  tap('.row > .name');
  expect(alert()).toBe('Requested forum no longer exists.');
  // Dismissing the message closes the topic, which makes the forums load the categories again.
  Alert.stop();
  expect(all('.group > .title')).toHaveLength(2);
});

test('with the `hash` option, the forums only report where the player wants to go', () => {
  const forums = open({ hash: true });
  const events: string[] = [];
  forums.topic.addListener(({ _id }) => events.push(_id));
  forums.thread.addListener(({ _id }) => events.push(_id));
  forums.closed.addListener(() => events.push('back'));
  expect(all('.group')).toEqual([]);
  // With `hash`, creating the forums does not load the categories, so the test does it. The taps
  // that follow open nothing, which is why the second one still finds the categories.
  forums.refresh();
  tap('.row > .name');
  tap('.threads > .open');
  forums.openTopic({ _id: 't', cId: 'c', name: 'Tips' });
  tap('.thread > .open');
  tap('.close');
  expect(events).toEqual(['t', 's', 's', 'back']);
});

test('a reply is shown on the last page, even if the server does not list it yet', () => {
  answers['GET subjects/t?'] = [thread({ count: 10 })];
  answers['GET subjects/t/s'] = thread({ count: 10 });
  // The server still counts 10 posts and lists none on the second page. The reply makes 11, so
  // page 2 must be selected and show it alone.
  answers['GET posts'] = [];
  answers['POST posts/s'] = { ...post(11), userId: 'me', msg: { text: `${HOSTILE} :)` } };
  open().openThread(thread({ count: 10 }));
  tap('.footer > .gc_button');
  write('.forumPopup textarea', ` ${HOSTILE} :) `);
  tap('.forumPopup .footer > button');
  expect(asked.findLast(([call]) => call.startsWith('POST'))).toEqual([
    'POST posts/s',
    { text: `${HOSTILE} :)` },
  ]);
  expect(all('.said > .text').map(words)).toEqual([`${HOSTILE} :)`]);
  expect([words(all('.paging > .selected')[0]), all('.forumPopup')]).toEqual(['2', []]);
});

// The last column is the expected message; '' means that the thread is accepted. The lengths 256
// and 257 lie on either side of the limit for subjects.
test.each([
  ['without a subject', '', 'x', 'Subject cannot be empty!'],
  ['with an empty subject', '  ', 'x', 'Subject cannot be empty!'],
  ['with a long subject', 'x'.repeat(257), 'x', 'Content is too long.'],
  ['without a text', 'x', ' ', 'Forum post cannot be empty!'],
  ['of maximum length', 'x'.repeat(256), 'x'.repeat(500), ''],
])('a new thread %s is accepted, or rejected with a reason', (_, subject, text, message) => {
  // A new thread takes two requests: one creates it with its subject, the other adds the text as
  // its first post.
  answers['POST subjects/t'] = answers['POST posts/s'] = thread();
  open().openTopic({ _id: 't', cId: 'c', name: 'Tips' });
  tap('.footer > .gc_button');
  write('.forumPopup input', subject);
  write('.forumPopup textarea', text);
  tap('.forumPopup .footer > button');
  expect([alert(), all('.said').length]).toEqual([message, message ? 0 : 1]);
  expect(asked.some(([call]) => call.startsWith('POST'))).toBe(!message);
});

// The last column tells whether a thread exists afterwards. In the third case the subject is
// accepted and only the first post is refused, so the thread is opened nevertheless.
test.each<[string, Record<string, unknown>, string, number]>([
  ['no thread', { 'POST subjects/t': { status: 406, code: 501 } }, 'Please keep the post clean.', 0],
  [
    'no thread by a banned player',
    { 'POST subjects/t': { status: 403, reason: 'Rude', duration: 3_600_000 } },
    "You are banned from posting a message until 2026-05-01 13:00 for 'Rude'.",
    0,
  ],
  [
    'a thread without posts',
    { 'POST subjects/t': thread(), 'POST posts/s': { status: 406 } },
    'Sorry the thread is locked.',
    1,
  ],
])('after a rejected post, there is %s', (_, refusal, message, threads) => {
  // Months count from 0, so this is 1 May, 12:00. The ban of 3,600,000 ms is one hour, which gives
  // the 13:00 in the message.
  vi.setSystemTime(new Date(2026, 4, 1, 12));
  Object.assign(answers, refusal);
  open().openTopic({ _id: 't', cId: 'c', name: 'Tips' });
  tap('.footer > .gc_button');
  write('.forumPopup input', 'x');
  write('.forumPopup textarea', 'x');
  tap('.forumPopup .footer > button');
  vi.useRealTimers();
  // The form stays open while there is no thread, so that the player can correct the text, and is
  // gone once the thread exists: 1 - threads.
  expect([alert(), all('.said').length, document.querySelectorAll('.forumPopup').length]).toEqual([
    ...[message, threads, 1 - threads],
  ]);
});

test('a moderator can change a thread, and delete one even if its author cannot be banned', () => {
  answers['GET mods'] = true;
  answers['GET subjects/t?'] = [thread({ sticky: 1 }), thread({ _id: 'r' })];
  answers['PUT subjects/t/s/sticky'] = thread({ sticky: 0 });
  answers['POST bans'] = { status: 500 };
  open().openTopic({ _id: 't', cId: 'c', name: 'Tips' });
  tap('.mod > .sticky');
  expect(asked.find(([call]) => call.startsWith('PUT'))).toEqual(['PUT subjects/t/s/sticky', false]);
  expect(all('.mod > .sticky').map(words)).toEqual(['sticky', 'sticky']);
  // Index 1 is the thread `r`, so the deletion must not touch `s`, whose stickiness has just been
  // changed.
  tap('.mod > .delete', 1);
  tap('.forumPopup .bans');
  // With the ban ticked, an empty number must hold back the deletion too. 0 is a valid number and
  // lets both requests through.
  write('.forumPopup .minutes', '');
  tap('.forumPopup .footer > button');
  expect(asked.some(([call]) => call.startsWith('DELETE'))).toBe(false);
  write('.forumPopup .minutes', '0');
  tap('.forumPopup .footer > button');
  expect(alert()).toBe('This player could not be banned.');
  const acts = asked.filter(([call]) => /^(POST|DELETE)/.test(call));
  expect(acts).toEqual([
    ['POST bans', { userId: 'u', duration: 0, reason: 'In violation of Zelv Terms and Conditions' }],
    ['DELETE subjects/t/r', undefined],
  ]);
});

test('players report posts, and moderators delete them', () => {
  answers['POST reports'] = {};
  open().openThread(thread());
  tap('.said');
  tap('.forumPopup .footer > button');
  expect([alert(), asked.at(-1)]).toEqual([
    'We have submitted your complaint. Thank you.',
    ['POST reports/s/p1', {}],
  ]);
  // Whether the player is a moderator is looked up when the forums are created, so they are opened
  // anew. A moderator's post is not a button, and tapping it must open no popup.
  answers['GET mods'] = true;
  open().openThread(thread());
  tap('.said');
  expect([all('.mod').length, document.querySelector('.forumPopup')]).toEqual([1, null]);
});
