/*
 * Checks the conversation widget, the list of conversations and the swipe that opens the hide
 * button, all on a real page. `write` puts messages into the shared cache, from which the widgets
 * read them, while `type`, `tap` and raised drag events stand for the player. Results are read
 * from the document or from the signals of the widgets. The user, the caches and the stage are
 * shared, so they are set up again before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { now } from '../../../core/clock.ts';
import { MINUTE } from '../../../core/dates.ts';
import { make } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { theIMsgs } from '../../../vod/caches/messages.ts';
import { theFriends } from '../../../vod/caches/people.ts';
import { theHiddenChats } from '../../../vod/caches/playerData.ts';
import { theDisplays } from '../../../vod/caches/profiles.ts';
import type { MessageContent, TubeMessage } from '../../../vod/records.ts';
import { requests } from '../../../vod/testing.ts';
import { User } from '../../../vod/user/user.ts';
import { Alert } from '../../../widgets/alert.ts';
import { press } from '../../../widgets/pressable.ts';
import { stage } from '../../../widgets/testing.ts';
import { kp_chat } from './chat.ts';
import { type ChatsOptions, kp_chats } from './chats.ts';
import { kp_swiper } from './swiper.ts';

/**
 * Used both as a name and as a message. If either were inserted as markup, its text would be
 * missing from the results.
 */
const HOSTILE = '<img src=x>';
const _expire = Date.now() + 1_000_000;
/**
 * Ada is neither a friend nor a writer of messages, so no list may show her.
 */
const NAMES = { moss: 'moss', bert: 'Bert', anna: 'anna', evil: HOSTILE, ada: 'Ada' };

beforeEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  Alert.stop();
  stage();
  // Messages from this id count as the player's own.
  new User().userId = 'me';
  for (const cache of [theIMsgs, theHiddenChats, theDisplays]) cache.reset();
  theFriends.set('me', { _expire, friends: ['moss', 'bert', 'anna'] });
  for (const [id, display] of Object.entries(NAMES)) theDisplays.set(id, { display, _expire });
});

let count = 0;
/**
 * Stores a message under the id of the other player, whoever wrote it. `age` is in minutes and
 * decides the order of conversations. Each `msgId` must be new, because a chat skips ids that it
 * already knows.
 */
function write(from: string, to: string, msg: MessageContent, age = 0): TubeMessage {
  const created = new Date(now() - age * MINUTE);
  const message = { msgId: `m${count++}`, userId: from, targetId: to, created, msg };
  theIMsgs.add(from === 'me' ? to : from, message);
  return message;
}
const words = (selector: string): string[] =>
  [...document.querySelectorAll(selector)].map(({ textContent }) => textContent.replace(/\s+/g, ' ').trim());
function type(text: string): void {
  const field = document.querySelector('input');
  if (field) field.value = text;
  // Setting `value` from a script fires no event, so the widget has to be told.
  field?.dispatchEvent(new Event('input'));
}
function tap(selector: string): void {
  const element = document.querySelector<HTMLElement>(selector);
  if (!element) throw new Error(`There is no ${selector}`);
  press(element);
}

test('a conversation shows names and messages as plain text, and links only to pages of the game', () => {
  write('evil', 'me', { text: HOSTILE, url: '/forum/tid/5?x=1' });
  // This address also starts with a slash but leads to another host, so no link may appear.
  write('me', 'evil', { text: 'Go away', url: '//evil.example' });
  kp_chat.on(make('div'), { targetId: 'evil', portrait: 1 });
  expect(words('.title, .message .msg')).toEqual([HOSTILE, `${HOSTILE} /forum/tid/5`, 'Go away']);
  const order = [...document.querySelectorAll('.message > *')].map(({ tagName }) => tagName);
  // By default, the other player's portrait comes before the bubble and the player's own comes
  // after it.
  expect(order).toEqual(['CANVAS', 'DIV', 'DIV', 'CANVAS']);
  expect(document.querySelector('.msg a')?.getAttribute('href')).toBe('/forum/tid/5?x=1');

  const second = make('div');
  // The first chat with this player is still on the page, so `create` returns before it adds
  // anything.
  kp_chat.on(second, { targetId: 'evil' });
  expect(second.childElementCount).toBe(0);
  const closed = vi.fn();
  const [first] = document.getElementsByClassName('lounge');
  if (first) kp_chat.of(first)?.closed.addListener(closed);
  tap('.exit');
  expect([closed.mock.calls.length, document.querySelector('.gc_fullscreen')]).toEqual([1, null]);
});

test('a sent message is shown at once and only once, and returns to the text field after a failure', () => {
  const chat = kp_chat.on(make('div'), { targetId: 'moss' });
  const asked = requests();
  const field = document.querySelector('input');
  // The blank text is trimmed to nothing and not sent, which leaves two requests.
  for (const text of [' ', 'One', 'Two']) {
    type(text);
    tap('#buttonPost');
  }
  expect([words('.me .msg'), field?.value, asked.length]).toEqual([['One', 'Two'], '', 2]);
  const back: TubeMessage = { msgId: 'one', userId: 'me', created: now(), msg: { text: 'One' } };
  // The message arrives through the channel before the response to its request. For a moment there
  // are two rows, until the response brings the known id "one" and the provisional row is removed.
  chat.addPost(back);
  asked[0]?.answer({ ...back });
  // The field is empty, so the failed text can return to it without overwriting anything newly
  // typed.
  asked[1]?.refuse(500, { msg: 'A hiccup' });
  expect([words('.me .msg'), field?.value, words('.gc_alert .body')]).toEqual([
    ['One'],
    'Two',
    [expect.stringContaining('A hiccup')],
  ]);
});

function open(options: Partial<ChatsOptions> = {}): kp_chats {
  const place = make('div');
  document.body.append(make('div', '', place));
  place.style.height = '600px';
  return kp_chats.on(place, options);
}
const names = (): string[] => words('.active .name');

test('conversations come first, then the friends by name, and a search finds both', () => {
  write('bert', 'me', { text: 'See you at lunch' }, 5);
  // Ten unread letters are one more than is counted exactly, hence "9+". They are newer than
  // Bert's, so this conversation comes first.
  for (let i = 0; i < 10; i++) write('evil', 'me', { text: 'Psst :)' });
  const chats = open();
  expect([names(), words('.badge'), words('.active > .person')[2]]).toEqual([
    [HOSTILE, 'Bert', 'anna', 'moss'],
    ['9+', '1'],
    'anna<Start chat>',
  ]);
  // Matches Bert's message, not his name, and ignores case.
  type('LUNCH');
  expect(names()).toEqual(['Bert']);
  type('');
  const events: string[] = [];
  chats.badge.addListener(() => events.push(`read ${theIMsgs.count('evil')}`));
  chats.chat.addListener((userId) => events.push(userId));
  tap('.person');
  // The letters are already marked as read when `badge` is published, and `chat` follows after it.
  expect([events, words('.badge')]).toEqual([['read 0', 'evil'], ['1']]);
});

test('a hidden conversation stays away until the next message, and many messages cause one update', () => {
  write('anna', 'me', { text: 'Hello' });
  const chats = open({ enableHide: 1, hideEmpty: 1 });
  const complete = vi.fn();
  chats.complete.addListener(complete);
  tap('.hidebutton');
  // With `hideEmpty`, friends without a conversation are left out too, so nothing remains.
  expect([names(), words('.emptylist'), complete.mock.calls.length]).toEqual([[], ['List is empty.'], 1]);
  chats.destroy();
  stage();
  vi.useFakeTimers();
  const all = open();
  // Anna is a friend, yet she does not return to the list as one while her conversation is hidden.
  expect(names()).toEqual(['Bert', 'moss']);
  write('anna', 'me', { text: 'Hello?' });
  for (let i = 0; i < 3; i++) all.queue();
  all.complete.addListener(complete);
  vi.advanceTimersByTime(99);
  expect(names()).toEqual(['Bert', 'moss']);
  vi.advanceTimersByTime(500);
  // The listener also counted the first list, so 2 means a single update for all calls of `queue`.
  expect([names(), complete.mock.calls.length]).toEqual([['anna', 'Bert', 'moss'], 2]);
});

// The first move with a clear direction decides for the whole gesture. With 3 across and 3 down
// nothing is decided yet; 4 across and 1 down begins the swipe, and the later 9 down no longer
// matters.
test.each([
  ['more vertically than horizontally scrolls the list', [2, 9], [5, 0], []],
  ['equally far in both directions can still swipe', [3, 4, 1], [3, 1, 9], ['begun', 4, 1, 'released']],
])('a finger that first goes %s', (_, across, down, expected) => {
  const element = make('div');
  const swiper = kp_swiper.on(element);
  const events: unknown[] = [];
  swiper.begun.addListener(() => events.push('begun'));
  swiper.moved.addListener(({ dx }) => events.push(dx));
  swiper.released.addListener(() => events.push('released'));
  const e = new Event('touchstart');
  raise(element, 'gc.drag.start', { e, x: 0, y: 0, handled: false, bubble: true });
  for (const [i, dx] of across.entries())
    raise(element, 'gc.drag.move', { e, x: 0, y: 0, dx, dy: down[i] ?? 0 });
  raise(element, 'gc.drag.end', { e, x: 0, y: 0, dx: 0, dy: 0, mxy: [] });
  expect(events).toEqual(expected);
});

// A quick last step outweighs the distance: after 100 to the left, 4 back closes the button
// although the finger is still 96 to the left. After a slow last step the position decides, so 59
// opens it and 29 does not.
test.each([
  ['continues to the end', -60, -4, true],
  ['goes back at the end', -100, 4, false],
  ['stops beyond the middle', -60, 1, true],
  ['stops before the middle', -30, 1, false],
  ['goes back only slightly at the end', -30, 3, true],
])('the hide button opens or closes after a swipe that %s', (_, distance, last, isOpen) => {
  write('anna', 'me', { text: 'Hello' });
  open({ enableHide: 1 }).element.style.width = '324px';
  const [row, button] = [
    document.querySelector('.person'),
    document.querySelector<HTMLElement>('.hidebutton'),
  ];
  if (!row || !button) throw new Error('There is no row.');
  const e = new Event('touchstart');
  raise(row, 'gc.drag.start', { e, x: 0, y: 0, handled: false, bubble: true });
  for (const dx of [distance, last]) raise(row, 'gc.drag.move', { e, x: 0, y: 0, dx, dy: 0 });
  raise(row, 'gc.drag.end', { e, x: 0, y: 0, dx: last, dy: 0, mxy: [] });
  // Without a width, `parseInt` returns NaN, which is not greater than 0 and so counts as closed.
  expect(Number.parseInt(button.style.width, 10) > 0).toBe(isOpen);
});
