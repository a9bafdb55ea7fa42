import { beforeEach, expect, test, vi } from 'vitest';
import { theDisplays, theProfiles } from '../../vod/caches/profiles.ts';
import type { UserRecord } from '../../vod/records.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { picture, stage } from '../../widgets/testing.ts';
import { showWelcome } from './welcome.ts';
import '../texts.ts';
// Vitest reports an error if the mocked module is still loading after the last test, so it is loaded here.
import './tutorial.ts';

// When a toast has closed, the next hint would appear and cover the form.
vi.mock('./tutorial.ts', () => ({ showTutorial: () => {} }));

const done = vi.fn();
const find = <E extends Element = HTMLElement>(selector: string): E => {
  const found = document.querySelector<E>(selector);
  if (!found) throw new Error(`There is no ${selector}.`);
  return found;
};
const appears = (selector: string): Promise<Element> => vi.waitFor(() => find(selector));
const name = (): HTMLInputElement => find('.named input');
const chosen = (): string | undefined => find('.genderBtns .active').textContent?.trim();

function enter(user: UserRecord): void {
  new User().initUser(user);
}

function send(text: string): void {
  name().value = text;
  press(find('#startGame'));
}

beforeEach(async () => {
  await newWorld('welcome');
  stage();
  done.mockClear();
  const credential = { email: 'nina@farm.example', password: 'melons' };
  enter(await new Promise((success, fail) => theUser.register(credential, success, fail)));
});

test('a player with a name and a picture is not asked for them', async () => {
  enter(await new Promise((success, fail) => theUser.me('fern', success, fail)));
  showWelcome(false, done);
  await vi.waitFor(() => expect(done).toHaveBeenCalled());
  expect(document.getElementById('tutorialWelcome')).toBeNull();
});

test('a new player without a profile on the server is asked for a name', async () => {
  await ask('POST', '/local/fail', { path: '/default', status: 200, body: {} });
  showWelcome(false, done);
  await appears('#startGame');
});

test.each([
  ['anna.smith', 'anna smith'],
  ['jo', ''],
  ['zelv.fan', ''],
])('for the email address %s@..., a valid name is suggested, or none', async (address, offer) => {
  const credential = { email: `${address}@farm.example`, password: 'melons' };
  enter(await new Promise((success, fail) => theUser.register(credential, success, fail)));
  showWelcome(false, done);
  await appears('#startGame');
  expect(name().value).toBe(offer);
  press(find('#startGame'));
  if (offer) await vi.waitFor(() => expect(done).toHaveBeenCalled());
  else await appears('.named > .highlight');
});

test('the form keeps its values if the name is taken or the server fails', async () => {
  showWelcome(false, done);
  showWelcome(false, done);
  await appears('#startGame');
  expect(document.querySelectorAll('#tutorialWelcome')).toHaveLength(1);
  expect(name().value).toBe('nina');
  press(find('.genderBtns > :last-child'));
  send('Moss');
  await appears('.named > .highlight');
  await ask('POST', '/local/fail', { path: '/default', status: 500, body: {} });
  send('Nina Melon');
  await appears('.later:not([hidden])');
  expect([name().value, chosen()]).toEqual(['Nina Melon', 'Male']);
  expect(done).not.toHaveBeenCalled();
  send('Nina Melon');
  await vi.waitFor(() => expect(done).toHaveBeenCalledTimes(1));
  expect(document.querySelector('#smokey:not(.leaving)')).toBeNull();
  const { [theUser.userId]: saved } = await ask<Record<string, object>>(
    'GET',
    `/1/profiles/${theUser.userId},/default`,
  );
  expect(saved).toMatchObject({ display: 'Nina Melon', sex: 0, avatarId: expect.stringMatching(/^m-/) });
});

test('a photo that has not been approved yet stays visible to the player', async () => {
  showWelcome(false, done);
  await appears('#startGame');
  const files = new DataTransfer();
  const { src } = await picture(40, 40);
  files.items.add(new File([await (await fetch(src)).blob()], 'me.png', { type: 'image/png' }));
  // The form does not wait for the album.
  await ask('POST', '/local/fail', { path: '/albums/', status: 200, late: 300 });
  const field = find<HTMLInputElement>('input[type=file]');
  field.files = files.files;
  field.dispatchEvent(new Event('change'));
  const photoOf = (cache: typeof theDisplays): object | undefined =>
    cache.getFromCache(theUser.userId, true) ?? undefined;
  await vi.waitFor(() => expect(photoOf(theDisplays)).toMatchObject({ pic: 1 }));
  const body = { _id: theUser.userId, display: 'Nina Melon', sex: 1 };
  await ask('POST', '/local/fail', { path: '/default', status: 200, body });
  send('Nina Melon');
  await vi.waitFor(() => expect(done).toHaveBeenCalled());
  for (const cache of [theDisplays, theProfiles]) {
    expect(photoOf(cache)).toMatchObject({ display: 'Nina Melon', pic: 1, photoId: expect.any(String) });
  }
});
