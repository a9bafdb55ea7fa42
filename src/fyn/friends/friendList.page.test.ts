import { beforeEach, expect, test, vi } from 'vitest';
import { make } from '../../platform/dom.ts';
import { theFriends } from '../../vod/caches/people.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { stage } from '../../widgets/testing.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { addFavorite } from '../ui/players/favorites.ts';
import { fyn_friends } from './friendList.ts';
import '../texts.ts';

let list: fyn_friends;
let element: HTMLElement;

const shown = (): string =>
  [...element.querySelectorAll('.playerRow .name')].map((name) => name.textContent?.trim()).join();
const shows = (names: string | RegExp): Promise<void> =>
  vi.waitFor(() => expect(shown()).toEqual(typeof names === 'string' ? names : expect.stringMatching(names)));
const idOf = (name: string): Promise<string> => ask('GET', `/1/names/${name}`);

beforeEach(async () => {
  vi.restoreAllMocks();
  await newWorld('friendList');
  fyn.api = createApi();
  new User().initUser(await new Promise((done, fail) => theUser.me('fern', done, fail)));
  element = make('ul');
  element.style.cssText = 'height:400px;overflow:auto';
});

function open(): void {
  stage(390, 400, element);
  list = fyn_friends.on(element);
}

test('many friends load page by page without duplicates, and can be filtered by name', async () => {
  await ask('POST', '/local/friends', { to: 'fern', count: 200 });
  open();
  await shows(/^Farmer 1,Farmer 2,.*Farmer 10,/);
  while (element.children.length < 100) {
    element.scrollTop = element.scrollHeight;
    await new Promise(requestAnimationFrame);
  }
  const names = shown().split(',');
  expect(new Set(names).size).toBe(names.length);
  list.setOptions({ filter: 'mer 19' });
  await shows(/^Farmer 19,Farmer 190,.*Farmer 199$/);
  list.setOptions({ filter: 'nobody' });
  await vi.waitFor(() => expect(element.textContent).toContain('None of your friends'));
});

test('changes of favourites and friends show immediately', async () => {
  open();
  await shows(/Moss.*Reed|Reed.*Moss/);
  // Even if the response is lost.
  await ask('POST', '/local/fail', { path: '/friends/fav/', status: 0 });
  addFavorite(await idOf('Reed'));
  await vi.waitFor(() => expect(element.querySelector('.fav')?.textContent).toContain('Reed'));
  list.setOptions({ sortBy: 'fav' });
  await shows('Reed');
  // The filter searches all friends, not only the favourites.
  list.setOptions({ filter: 'mo' });
  await shows('Moss');
  list.setOptions({ filter: '' });
  await shows('Reed');
  list.setOptions({ sortBy: 'online' });
  await shows(/Moss/);

  const moss = await idOf('Moss');
  theFriends.delFriend(theUser.userId, moss);
  await shows('Reed');
  theFriends.addFriend(theUser.userId, moss);
  await shows('Moss,Reed');
});

test('a tap cannot hit a row that a new friend has just moved', async () => {
  const moss = await idOf('Moss');
  open();
  await shows(/Moss/);
  theFriends.delFriend(theUser.userId, moss);
  await shows('Reed');
  const hit = (): Element | null | undefined => {
    const { left, top } = element.querySelector('.playerRow')?.getBoundingClientRect() ?? { left: 0, top: 0 };
    return document.elementFromPoint(left + 20, top + 20)?.closest('.playerRow');
  };
  await vi.waitFor(() => expect(hit()).not.toBeFalsy());
  const hitAfterMove = new Promise((found) => {
    new MutationObserver(() => found(hit())).observe(element, { childList: true });
  });
  theFriends.addFriend(theUser.userId, moss);
  expect(await hitAfterMove).toBeFalsy();
  await vi.waitFor(() => expect(hit()?.textContent).toContain('Moss'));
});

test('if the friends fail to load, the player can try again instead of seeing an empty list', async () => {
  await ask('POST', '/local/fail', { path: '/friends', status: 503, times: 9 });
  open();
  await vi.waitFor(() => expect(element.querySelector('.last button')).not.toBeNull());
  expect(element.querySelector('.emptyList')).toBeNull();
});
