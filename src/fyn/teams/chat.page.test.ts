import { beforeEach, expect, test, vi } from 'vitest';
import { now } from '../../core/clock.ts';
import { string } from '../../core/strings.ts';
import { partOf } from '../../platform/dom.ts';
import { theGMsgs } from '../../vod/caches/messages.ts';
import { theGInvites } from '../../vod/caches/playerData.ts';
import { http } from '../../vod/http.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { deliver } from '../models/gameEvents.ts';
import { theGuilds } from '../models/guilds.ts';
import { TeamChat } from './chat.ts';
import '../texts.ts';

let chat: HTMLElement;

beforeEach(async () => {
  vi.restoreAllMocks();
  await newWorld('chat');
  fyn.api = createApi();
  new User();
  await new Promise<void>((done, fail) => theUser.me('moss', () => done(), fail));
  http.apiKey = 'moss';
  chat = TeamChat.on(stage()).element;
});

const leave = (): Promise<unknown> =>
  ask('DELETE', `/1/guilds/me/members/${theUser.userId}`, undefined, 'moss');

/** Sends a line and returns the input field. */
function write(line: string): HTMLInputElement {
  const field = chat.querySelector('input');
  if (!field) throw new Error('There is nowhere to write');
  field.value = line;
  press(partOf(chat, 'send', HTMLButtonElement));
  return field;
}

const lines = (): (string | null)[] =>
  [...chat.querySelectorAll('.msg')].map(({ textContent }) => textContent);

test('a line written while the team is loading is sent afterwards', async () => {
  const post = vi.spyOn(theGuilds, 'post');
  const field = write('Hello');
  expect([chat.textContent, field.value]).toEqual([expect.stringContaining('Hello'), '']);
  await vi.waitFor(() => expect(post).toHaveBeenCalledOnce());
  write('/create Night Owls');
  await vi.waitFor(() => expect(chat.textContent).toContain('You are in a team already.'));
  expect(chat.textContent).not.toContain('not in a team');
});

test.each([
  ['who has no team', leave],
  [
    'who has left their team on another device',
    async () => {
      await new Promise((done, fail) => theGuilds.mine(done, fail));
      await leave();
    },
  ],
])('a player %s gets their line back and sees the reason once', async (_, begin) => {
  await begin();
  const field = write('Hello');
  await vi.waitFor(() => expect(field.value).toBe('Hello'));
  await vi.waitFor(() => expect(chat.querySelector('.found')).not.toBeNull());
  expect(chat.textContent?.split('You are not in a team yet')).toHaveLength(2);
  expect(chat.textContent).not.toContain('Hello');
  write('Hello?');
  await vi.waitFor(() => expect(document.getElementById('smokey')?.textContent).toContain('not in a team'));
});

test('an accepted invitation is not offered again if the chat reopens before the response', async () => {
  vi.spyOn(theGuilds, 'accept').mockImplementationOnce(() => {});
  theGuilds.setGuild();
  const system = { guildId: 'owls', guildName: 'Owls' };
  theGInvites.add({ msgId: '1', userId: 'reed', targetId: theUser.userId, created: now(), system });
  const accept = await vi.waitUntil(() => chat.querySelector<HTMLElement>('.accept'));
  press(accept);
  chat = TeamChat.on(stage()).element;
  theGuilds.setGuild();
  await vi.waitUntil(() => chat.querySelector('.found'));
  expect(chat.querySelector('.accept')).toBeNull();
});

test('lines that arrive out of order are shown in the order in which they were written', () => {
  for (const [text, after] of Object.entries({ third: 3000, first: 1000, second: 2000 })) {
    const created = new Date(now() + after);
    deliver('team', { msgId: text, userId: 'reed', created, guild: { text } });
  }
  expect(lines()).toEqual(['first', 'second', 'third']);
});

test('a long chat loses only its oldest lines', () => {
  const texts = Array.from({ length: 60 }, (_, i) => `line ${i}`);
  for (const [i, text] of texts.entries())
    deliver('team', { msgId: text, userId: 'reed', created: new Date(now() + i), guild: { text } });
  expect(lines()).toEqual(texts.slice(10));
});

test('a new member is announced above their first line, although their name loads later', async () => {
  const userId = await ask<string>('GET', '/1/names/Fern');
  const created = now();
  deliver('team', { msgId: '1', userId, created: new Date(created), guild: { join: 1 } });
  deliver('team', { msgId: '2', userId, created: new Date(created + 1), guild: { text: 'Hello!' } });
  expect(lines()).toEqual(['Hello!']);
  await vi.waitFor(() => expect(lines()).toEqual(['Fern has joined the team!', 'Hello!']));
});

test('lines keep their order while each waits for the previous one to be sent', async () => {
  await new Promise((done, fail) => theGuilds.mine(done, fail));
  const post = vi.spyOn(theGuilds, 'post').mockImplementation(() => {});
  for (const line of ['first', 'second', 'third']) write(line);
  await vi.waitFor(() => expect(post).toHaveBeenCalled());
  await new Promise((done) => setTimeout(done, 50));
  post.mock.calls[0]?.[1]({});
  expect(lines()).toEqual(['first', 'second', 'third']);
});

test('without a connection, the player sees an error and the line is kept only in its input field', async () => {
  await new Promise((done, fail) => theGuilds.mine(done, fail));
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  vi.spyOn(window, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'));
  const field = write('Anybody there?');
  await vi.waitFor(() => expect(field.value).toBe('Anybody there?'));
  expect(chat.textContent).toContain(string('errorNetwork'));
  theGMsgs.get(theUser.userId, (kept) => expect(kept).toEqual([]));
});
