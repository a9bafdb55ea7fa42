/*
 * Checks the forums with the network replaced by spies: names of topics, paging, drafts of new
 * threads, cached threads and polls. Most spies answer at once, so the screens can be checked
 * right after a step without waiting. Where the order of answers matters, a test collects the
 * callbacks and calls them itself, or leaves a request without an answer. Spies are restored
 * before each test, and the common ones are set again.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { Path } from '../../core/path.ts';
import { make } from '../../platform/dom.ts';
import { ANY_TOPIC, theForumSummary, theSubjects, theTopics } from '../../vod/caches/forums.ts';
import { theDisplays } from '../../vod/caches/profiles.ts';
import { http } from '../../vod/http.ts';
import type { Subject, Topic } from '../../vod/records.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import type { ForumPoll } from '../api/endpoints/account.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { theBlocks } from '../models/blocks.ts';
import { Poll } from './poll.ts';
import { topicName } from './shared.ts';
import { SurveyDialog } from './survey.ts';
import { kp_fyn_threads } from './threads.ts';
import '../shell/texts.ts';
import '../ui/texts.ts';

const thread: Subject = { _id: 's', tId: 't', subject: 'Rain', userId: 'u', count: 1, views: 1, created: '' };
/**
 * A plain topic, in which a test overrides just the fields it is about.
 */
const topic = (more: Partial<Topic> = {}): Topic => ({ _id: 't', cId: 'c', name: 'Tips', ...more });
/**
 * Reduces each run of white space to one blank, so the layout of the templates does not affect the
 * comparisons.
 */
const words = (element: Element): string => element.textContent?.replace(/\s+/g, ' ').trim() ?? '';

beforeEach(() => {
  vi.restoreAllMocks();
  fyn.api = createApi();
  new User();
  // Requests through `get` are accepted but never answered, so a test depends only on what it
  // mocks itself.
  vi.spyOn(User.instance, 'get').mockReturnValue({ abort() {}, header: () => null });
  vi.spyOn(theBlocks, 'get').mockImplementation((success) => success({}));
  vi.spyOn(theDisplays, 'get').mockImplementation((_: unknown, found: (people: never) => void) =>
    found({ u: { display: 'Fern' } } as never),
  );
});

// A JSON name is unpacked only if it also has `isVote`; other JSON, broken JSON and a bare number
// stay as they are. Markup is stripped from a name, and a level of 0 gives no badge.
test.each<[Partial<Topic>, string]>([
  [{ name: '{"isVote":1,"tName":"Hats?"}' }, 'Hats?'],
  [{ name: '{"tName":"Hats?"}' }, '{"tName":"Hats?"}'],
  [{ name: '{' }, '{'],
  [{ name: '5' }, '5'],
  [{ name: '<b>Tips</b><img src=x onerror=alert(1)>' }, 'Tips'],
  [{ mreq: 'fyn', creq: 12 }, 'Tips Min. Level 12'],
  [{ mreq: 'fyn', creq: 0 }, 'Tips'],
])('a topic like %o is called %s', (more, name) => {
  expect(words(make('p', '', topicName(topic(more))))).toBe(name);
});

test('the page that was requested last is shown, even if the responses arrive out of order', () => {
  // Holds the success callbacks in the order of the requests: index 0 is the first page, 1 the
  // second and 2 the third.
  const answers: ((threads: Subject[]) => void)[] = [];
  vi.spyOn(theTopics, 'get').mockImplementation((_, found) => found(topic() as never));
  // Enough threads for the three pages that the test turns through.
  const summary = { c: { threads: 30, topics: { t: { threads: 30 } } } };
  vi.spyOn(theForumSummary, 'get').mockImplementation((found) => found(summary));
  vi.spyOn(theSubjects, 'all').mockImplementation((_, _offset, _size, found) => void answers.push(found));
  const place = stage(300, 500);
  kp_fyn_threads.on(place, { topicId: 't', page: 0 });
  // The first page has to be answered before the loop, which needs its page buttons.
  answers[0]?.([thread]);
  for (const page of [1, 2]) {
    const button = place.querySelectorAll<HTMLElement>('.page')[page];
    if (button) press(button);
  }
  // The third page was requested last but is answered first. The late answer for the second must
  // then change nothing.
  answers[2]?.([{ ...thread, subject: 'Third page' }]);
  answers[1]?.([{ ...thread, subject: 'Second page' }]);
  expect(words(place)).toContain('Third page');
  // The button counts pages from one, while the address counts them from zero.
  expect(place.querySelector('.selected')?.textContent).toBe('3');
  expect(location.hash).toBe('#/forum/tid/t/page/2');
});

test('the text of a thread that is being sent is not offered again, and returns if the thread is refused', () => {
  vi.spyOn(theTopics, 'get').mockImplementation((_, found) => found(topic() as never));
  vi.spyOn(theForumSummary, 'get').mockImplementation((found) =>
    found({ c: { threads: 0, topics: { t: { threads: 0 } } } }),
  );
  vi.spyOn(theSubjects, 'all').mockImplementation((_, _offset, _size, found) => found([]));
  // Calls no callback, so the thread stays on its way until the test refuses it below.
  const send = vi.spyOn(User.instance, 'post').mockReturnValue({ abort() {}, header: () => null });
  const place = stage(300, 500);
  kp_fyn_threads.on(place, { topicId: 't', page: 0 });
  const tap = (selector: string): void => {
    // Takes the last match in the document, so with several dialogs open the one added last is
    // tapped.
    const found = [...document.querySelectorAll<HTMLElement>(selector)].at(-1);
    if (found) press(found);
  };
  /** Opens the form and returns its fields. */
  const open = (): [HTMLInputElement | null, HTMLTextAreaElement | null] => {
    tap('.actions button');
    return [document.querySelector('.postDialog input'), document.querySelector('.postDialog textarea')];
  };
  const fields = open();
  for (const field of fields) {
    if (!field) return expect.fail('There is no form');
    field.value = 'Rain';
    // Setting a value from a script fires no event, so the form would not notice the text without
    // this one.
    field.dispatchEvent(new Event('input'));
  }
  tap('.postDialog #post');
  expect(send).toHaveBeenCalledOnce();
  // Closes the form and opens it again, to read what a new form offers.
  const written = (): (string | undefined)[] => {
    tap('.close');
    return open().map((field) => field?.value);
  };
  expect(written()).toEqual(['', '']);
  // The fourth argument of `post` is its failure callback. Calling it refuses the thread that was
  // sent above.
  send.mock.lastCall?.[3]?.(400, { status: 400 });
  expect(written()).toEqual(['Rain', 'Rain']);
});

test('reopening a thread shows all posts that were written in the meantime', () => {
  let count = 10;
  // Plays a server that knows one thread: an address with a query gets a list, any other the
  // thread itself. The count is read at each request, so a later answer carries the newer one.
  vi.spyOn(http, 'request').mockImplementation((_method, url: Path, _headers, _body, found) => {
    const now = { ...thread, count };
    found((url.includes('?') ? [now] : now) as never);
    return { abort() {}, header: () => null };
  });
  const nothing = (): void => {};
  const seen: number[] = [];
  const open = (): void => theSubjects.get(ANY_TOPIC, 's', (found) => seen.push(found.count), nothing);
  open();
  count++;
  // Reading the list brings the count of 11. The thread kept from the first opening, with 10, must
  // not be shown after that.
  theSubjects.all('t', 0, 10, nothing, nothing);
  open();
  expect(seen).toEqual([10, 11]);
});

/**
 * Besides the text and the count, an option has a key for each player who chose it. Here that is
 * somebody else, so the player may still vote.
 */
const options = { 1: { item: 'Yes', count: 1, somebody: 1 }, 2: { item: 'No', count: 2 } };
// An end of 9e9 lies ahead and 1 lies in the past, as both are seconds since 1970. Shares are
// rounded, so 1 and 2 of 3 votes give 33% and 67%, and a poll without votes has to show 0%
// although the total is zero.
test.each<[string, ForumPoll, RegExp, number]>([
  ['that is open', { endDate: 9e9, poll: options }, /^YesVoteNoVoteVotes: 3Ends in/, 2],
  [
    'that is over',
    { endDate: 1, poll: options },
    /^Yes 33% 1 of 3 No 67% 2 of 3 Votes: 3 ?This poll is over/,
    0,
  ],
  [
    'that the player has voted in',
    { endDate: 9e9, poll: { 1: { item: 'Yes', count: 1, [theUser.userId]: 1 } } },
    /^Yes 100% 1 of 1 Votes: 1Ends in/,
    0,
  ],
  ['without votes', { endDate: 1, poll: { 1: { item: 'Yes', count: 0 } } }, /^Yes 0% 0 of 0/, 0],
])('a poll %s shows the right content', (_, poll, says, buttons) => {
  vi.spyOn(fyn.api, 'getForumPoll').mockImplementation((_user, _thread, found) => found(poll));
  const place = stage(300, 500);
  const post = { id: 'p', userId: 'u', created: '', msg: { text: '' } };
  Poll.on(place, { thread, post, gate: (action) => action });
  expect(words(place)).toMatch(says);
  expect(place.querySelectorAll('button')).toHaveLength(buttons);
});

test('a poll whose options could not be sent is completed instead of created again', () => {
  stage();
  const post = vi.spyOn(User.instance, 'post').mockImplementation((_path, _body, success) => {
    success(thread as never);
    return { abort() {}, header: () => null };
  });
  // The first attempt to send the options fails, and later ones succeed.
  const polls = vi
    .spyOn(fyn.api, 'createForumPoll')
    .mockImplementationOnce((_thread, _poll, _done, fail) => fail({ status: 500 }))
    .mockImplementation((_thread, _poll, done) => done({}));
  const dialog = SurveyDialog.on(make('div'), { topic: topic() });
  // Put into the document by hand, so that `isConnected` can tell below whether the dialog is
  // still open.
  document.body.append(dialog.element);
  const created = vi.fn();
  dialog.created.addListener(created);
  const fields = dialog.element.querySelectorAll('input');
  for (const [i, field] of fields.entries()) field.value = `Text ${i}`;
  const create = dialog.element.querySelector<HTMLElement>('#create');
  if (create) press(create);
  // After the failure nothing is announced, and the dialog stays open for another try.
  expect([created.mock.calls.length, dialog.element.isConnected]).toEqual([0, true]);
  if (create) press(create);
  expect(created).toHaveBeenCalledExactlyOnceWith(thread);
  // The counts cover both taps together. The second request for the poll has to carry the options
  // again.
  expect([post.mock.calls.length, polls.mock.calls.length]).toEqual([2, 2]);
  expect(polls.mock.calls[1]?.[1]).toMatchObject({ options: ['Text 1', 'Text 2'], days: 1 });
});
