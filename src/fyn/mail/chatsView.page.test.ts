import { beforeEach, expect, test, vi } from 'vitest';
import { partOf } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { theIMsgs } from '../../vod/caches/messages.ts';
import type { TubeMessage } from '../../vod/records.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { Tuber } from '../../vod/tuber.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { Drag } from '../../widgets/drag.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { deliver } from '../models/gameEvents.ts';
import { showChats } from './chatsView.ts';
import '../texts.ts';

let friends: string[];
let count = 0;

function write(userId = '', text = 'Hello'): void {
  const created = new Date(Date.now() + ++count);
  const message: TubeMessage = {
    msgId: `${count}`,
    userId,
    targetId: theUser.userId,
    created,
    msg: { text },
  };
  theIMsgs.add(userId, message);
  deliver('chat', message);
}

const rows = (): HTMLElement[] => [...document.querySelectorAll<HTMLElement>('.chats > .chat')];
const top = (): string | undefined =>
  rows()[0]?.querySelector('.open')?.textContent?.replace(/\s+/g, ' ').trim();

beforeEach(async () => {
  vi.restoreAllMocks();
  await newWorld('chats');
  await ask('POST', '/local/friends', { to: 'fern', count: 60 });
  fyn.api = createApi();
  new User().initUser(await new Promise((done, fail) => theUser.me('fern', done, fail)));
  friends = (await ask<string[]>('GET', `/1/contacts/${theUser.userId}/friends`)).slice(-60);
  for (const friend of friends) write(friend);
  stage(390, 400).id = 'main';
  showChats();
  await vi.waitFor(() => expect(rows().length).toBeGreaterThan(0));
});

test('a new letter moves its conversation to the top, and the others keep their rows', async () => {
  const [first, second] = rows();
  write(friends[3], 'Good morning');
  write(friends[2], 'Rain is coming');
  await vi.waitFor(() => expect(top()).toBe('Farmer 3 Rain is coming'));
  expect(rows()[1]?.textContent).toContain('Good morning');
  expect(rows().slice(2, 4)).toEqual([first, second]);
  write(friends[3], 'Hello?');
  await vi.waitFor(() => expect(top()).toBe('Farmer 4 Hello?'));
  expect(rows()[0]?.querySelector('.count')?.textContent).toBe('3');
  expect(new Set(rows().map(({ id }) => id)).size).toBe(rows().length);
});

test.each(['', 'farmer'])(
  'a tap cannot hit a row that a new letter has just moved, searching for "%s"',
  async (word) => {
    const field = partOf(document.body, 'chatsHead', HTMLElement).querySelector('input');
    if (!field) return expect.fail('There is no field.');
    field.value = word;
    field.dispatchEvent(new InputEvent('input', { bubbles: true }));
    const hit = (): Element | null | undefined => {
      const { left, top } = rows()[2]?.getBoundingClientRect() ?? { left: 0, top: 0 };
      return document.elementFromPoint(left + 100, top + 20)?.closest('.chat');
    };
    await vi.waitFor(() => expect(hit()).toBe(rows()[2]));
    const hitAfterMove = new Promise((found) => {
      const observer = new MutationObserver(() => top()?.includes('Good morning') && found(hit()));
      observer.observe(partOf(document.body, 'chats', HTMLElement), { childList: true });
    });
    write(friends[3], 'Good morning');
    expect(await hitAfterMove).toBeFalsy();
    await vi.waitFor(() => expect(hit()).toBe(rows()[2]));
  },
);

test('a second tap on "Hide" does not reach the next conversation', () => {
  const [first, second] = rows();
  const { left, top } = first?.getBoundingClientRect() ?? { left: 0, top: 0 };
  const [clientX, clientY] = [left + 100, top + 20];
  const hide = partOf(document.body, 'hide', HTMLButtonElement);
  Drag.start();
  hide.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, clientX, clientY }));
  press(hide);
  Drag.stop();
  expect(rows()[0]).toBe(second);
  expect(document.elementFromPoint(clientX, clientY)?.closest('.chat')).toBeFalsy();
});

test('a conversation is found by the partner’s name, even if it is not in the visible part of the list', async () => {
  const field = document.querySelector<HTMLInputElement>('.chatsHead input');
  if (!field) return expect.fail('There is no field.');
  field.value = 'farmer 1';
  field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  await vi.waitFor(() => expect(rows()).toHaveLength(11));
  expect(rows().at(-1)?.textContent).toContain('Farmer 1');
});

test('if the response to a letter is lost, its text returns to the input field until it has arrived', async () => {
  const [partner = ''] = friends;
  showChats({ userId: partner });
  await vi.waitFor(() => expect(document.querySelector('.chatView .message')).not.toBeNull());
  const field = document.querySelector<HTMLInputElement>('.writing input');
  const send = document.querySelector<HTMLElement>('.writing .send');
  if (!field || !send) return expect.fail('There is nowhere to write.');
  await ask('POST', '/local/fail', { path: '/imsgs/', status: 502, body: 'Nobody is there.' });
  field.value = 'Good night';
  press(send);
  await vi.waitFor(() => expect(document.getElementById('smokey')?.textContent).toContain('may have worked'));
  // The text is still there if the player has opened another screen in the meantime.
  showChats();
  showChats({ userId: partner });
  const again = document.querySelector<HTMLInputElement>('.writing input');
  expect(again?.value).toBe('Good night');
  await vi.waitFor(() => expect(document.querySelector('.chatView .message')).not.toBeNull());
  const msg = { text: 'Good night' };
  deliver('chat', { msgId: 'back', userId: theUser.userId, targetId: partner, created: new Date(), msg });
  expect(again?.value).toBe('');
  expect(document.querySelector('.message.me')?.textContent).toContain('Good night');
});

test('a letter that is being sent is still visible when the player reopens the conversation, and only once when it has arrived', async () => {
  const [partner = ''] = friends;
  showChats({ userId: partner });
  const field = await vi.waitUntil(() => document.querySelector<HTMLInputElement>('.writing input'));
  await ask('POST', '/local/fail', { path: '/imsgs/', status: 200, delay: 300 });
  field.value = 'Good night';
  press(partOf(document.body, 'send', HTMLButtonElement));
  showChats();
  showChats({ userId: partner });
  const mine = (): string[] => [...document.querySelectorAll('.chatView .message.me')].map(({ id }) => id);
  expect(mine()).toEqual(['sent_Good night']);
  // After signing out, no response arrives. The letter would stay there forever.
  const session = fyn.api;
  fyn.api = createApi();
  showChats({ userId: partner });
  expect(mine()).toEqual([]);
  fyn.api = session;
  showChats({ userId: partner });
  await vi.waitFor(() => expect(mine()).toEqual([expect.stringMatching(/^letter_./)]));
});

test('the player is not asked to write the first letter while earlier ones may still be loading', async () => {
  const [partner = ''] = friends;
  theIMsgs.pull(partner, () => true);
  const greeting = (): boolean =>
    Boolean(document.querySelector('.chatView')?.textContent?.includes('Say hello'));
  showChats({ userId: partner });
  await vi.waitFor(() => expect(greeting()).toBe(true));
  Tuber.isDue = true;
  showChats({ userId: partner });
  // The conversation has finished loading.
  await vi.waitFor(() => expect(document.querySelector('#wait')).toBeNull());
  expect(greeting()).toBe(false);
  Tuber.isDue = false;
  raise(window, 'vod.caughtUp');
  expect(greeting()).toBe(true);
});
