/*
 * Tests the invitation screens in a real document, from typed text and taps to the arguments of
 * `onInvite`. Before each test the caches are filled with three friends, so the screen lists them
 * without a request; tests about loading empty the friend cache first. `onInvite` is a mock that
 * never finishes by itself: an invitation stays under way until `end` calls its `done` callback.
 * The helpers read only what the document shows.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { ApiError } from '../../../core/http.ts';
import { make } from '../../../platform/dom.ts';
import { theFriends, theRecents, theZelv } from '../../../vod/caches/people.ts';
import { theDisplays, thePresence } from '../../../vod/caches/profiles.ts';
import { requests } from '../../../vod/testing.ts';
import { User } from '../../../vod/user/user.ts';
import { Alert } from '../../../widgets/alert.ts';
import { press } from '../../../widgets/pressable.ts';
import { stage } from '../../../widgets/testing.ts';
import { Wait } from '../../../widgets/wait.ts';
import { kp_invite } from './invite.ts';
import { kp_zelv } from './zelv.ts';

/**
 * As a display name, this must appear literally in the list. If it were parsed as markup, the
 * name's text content would be empty.
 */
const HOSTILE = '<img src=x>';
const onInvite = vi.fn<kp_invite['options']['onInvite']>();
/**
 * About 17 minutes ahead, so cached lists do not expire during a test.
 */
const _expire = Date.now() + 1_000_000;

beforeEach(() => {
  vi.restoreAllMocks();
  onInvite.mockReset();
  stage();
  Alert.$alert = undefined;
  new User().userId = 'me';
  for (const cache of [theFriends, theRecents, theDisplays, thePresence, theZelv]) cache.reset();
  theFriends.set('me', { _expire, friends: ['moss', 'reed', 'evil'] });
  theRecents.set('me', []);
  for (const [id, display] of Object.entries({ moss: 'Moss', reed: 'Mossy Reed', evil: HOSTILE })) {
    theDisplays.set(id, { display });
    thePresence.set(id, { online: -1 });
  }
});

/**
 * Rows that do not match the typed text stay in the document but are hidden, so only the visible
 * ones count as found.
 */
const rows = (): HTMLElement[] =>
  [...document.querySelectorAll<HTMLElement>('.person')].filter((row) => row.checkVisibility());
const names = (): string =>
  rows()
    .map((row) => row.querySelector('.name')?.textContent)
    .join();
/**
 * Takes the first visible row that contains the name. 'Moss' would also fit 'Mossy Reed', so the
 * order of the rows matters for short names.
 */
const tap = (name: string): void => {
  const row = rows().find((one) => one.textContent?.includes(name));
  if (!row) throw new Error(`Nobody is called ${name}`);
  press(row);
};
/**
 * Setting a value from a script fires no event, so the input event is sent by hand.
 */
const type = (text: string): void => {
  const field = document.querySelector('input');
  if (field) field.value = text;
  field?.dispatchEvent(new Event('input'));
};
/** Ends the last invitation, with an error or without. */
const end = (error?: ApiError): void => onInvite.mock.lastCall?.[3](error);
const invited = (): string[] =>
  [...document.querySelectorAll('.invited .name')].map((one) => `${one.textContent}`);

// Text that can serve as an address or name adds a row of its own after the matching friends.
// 'MOSS ' is trimmed and lowercased to 'moss', which matches two friends and gives the third row.
// 'two words' matches nobody and is no valid recipient, so the list is empty.
test.each([
  ['', `${HOSTILE},Moss,Mossy Reed`],
  ['MOSS ', 'Moss,Mossy Reed,moss'],
  ['img', `${HOSTILE},img`],
  ['two words', ''],
  ['Ann@Farm.example', 'ann@farm.example'],
])('the text "%s" finds friends and other players to invite', (text, found) => {
  kp_invite.on(make('div'), { onInvite });
  type(text);
  expect(names()).toBe(found);
});

test('an invitation is sent once, and again only after a failure', () => {
  kp_invite.on(make('div'), { onInvite });
  tap('Mossy Reed');
  tap('Mossy Reed');
  expect(onInvite.mock.calls.map((call) => call.slice(0, 3))).toEqual([
    ['Mossy Reed', 'reed', { userId: 'reed' }],
  ]);
  // A 404 makes the row available again, so the next tap sends a second invitation. A 405 counts
  // as sent, so the tap after it is ignored and the total stays at two calls.
  end({ status: 404 });
  expect(invited()).toEqual([]);
  tap('Mossy Reed');
  end({ status: 405 });
  tap('Mossy Reed');
  expect([onInvite.mock.calls.length, invited()]).toEqual([2, ['Mossy Reed']]);

  // The row keeps the ten typed digits as its id, while the invitation itself gets the number with
  // a leading 1.
  type('5551234567');
  document.querySelector('input')?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
  return vi.waitFor(() => {
    expect(onInvite.mock.lastCall?.slice(1, 3)).toEqual(['5551234567', { phonenumber: '15551234567' }]);
  });
});

test('pressing Enter after a part of a friend’s name does not invite a stranger', async () => {
  kp_invite.on(make('div'), { onInvite });
  type('mo');
  document.querySelector('input')?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
  // The absence of a call cannot be waited for, so the test gives a late key handler 50 ms. 'mo'
  // is part of two friends' names, which blocks the invitation.
  await new Promise((done) => setTimeout(done, 50));
  expect(onInvite).not.toHaveBeenCalled();
});

test('after a failed request, the friend list does not count as empty and can be requested again', () => {
  theFriends.reset();
  const asked = requests();
  kp_invite.on(make('div'), { onInvite });
  // With an empty cache the screen has to ask the server, and the wait message stays up until
  // `asked[0]` is settled.
  expect(Wait.busy()).toBe(true);
  asked[0]?.refuse(500, { msg: 'A hiccup' });
  expect([Wait.busy(), Alert.$alert?.textContent, document.querySelector('.nobody')]).toEqual([
    false,
    expect.stringContaining('A hiccup'),
    null,
  ]);
  Alert.stop();
  // Pressing the tab loads its list anew. Only this second answer, an empty list, brings up the
  // note that nobody is there; after the error the note was not even in the document.
  const tab = document.querySelector<HTMLElement>('.tabs > *');
  if (tab) press(tab);
  asked[1]?.answer([]);
  expect(document.querySelector<HTMLElement>('.nobody')?.hidden).toBe(false);
});

test('a closed screen leaves nothing behind, and opening the game to anyone closes the screen', () => {
  theFriends.reset();
  // The request is never answered, so the screen is closed while it is still waiting for friends.
  requests();
  kp_invite.on(make('div'), { onInvite });
  dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
  expect([Wait.busy(), document.querySelector('.gc_fullscreen')]).toEqual([false, null]);

  theFriends.set('me', { _expire, friends: [] });
  const onRandom = vi.fn();
  kp_invite.on(make('div'), { onInvite, onRandom });
  const [addressBook, random] = document.querySelectorAll<HTMLElement>('.footer > *');
  expect(addressBook?.hidden).toBe(true);
  if (random) press(random);
  expect([onRandom.mock.calls.length, document.querySelector('.gc_fullscreen')]).toEqual([1, null]);
});

// Ann has no `userId`, so her `zelvId` identifies her. Bo has both, and the `userId` wins. This
// screen does not accept typed recipients, so an address that matches no friend leaves the list
// empty.
test('friends from the portal are invited by their account here, or by their account there', () => {
  const friends = [
    { display: 'Ann', zelvId: 'z1' },
    { display: 'Bo', zelvId: 'z2', userId: 'bo' },
  ];
  theZelv.set('me', { _expire, friends });
  kp_zelv.on(make('div'), { onInvite });
  tap('Ann');
  tap('Bo');
  expect(onInvite.mock.calls.map((call) => call.slice(1, 3))).toEqual([
    ['z1', { zelvId: 'z1' }],
    ['bo', { userId: 'bo' }],
  ]);
  type('ann@farm.example');
  expect(names()).toBe('');
});
