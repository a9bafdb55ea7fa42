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

// Once a toast has gone, the next hint is due: it would take the place of what is tested.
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

test('who has a name and a face is asked for neither', async () => {
  enter(await new Promise((success, fail) => theUser.me('fern', success, fail)));
  showWelcome(false, done);
  await vi.waitFor(() => expect(done).toHaveBeenCalled());
  expect(document.getElementById('tutorialWelcome')).toBeNull();
});

test('a newcomer of whom the service has no profile yet is asked for a name all the same', async () => {
  await ask('POST', '/local/fail', { path: '/default', status: 200, body: {} });
  showWelcome(false, done);
  await appears('#startGame');
});

test.each([
  ['anna.smith', 'anna smith'],
  ['jo', ''],
  ['zelv.fan', ''],
])('who writes from %s@... is offered a name that passes, or none', async (address, offer) => {
  const credential = { email: `${address}@farm.example`, password: 'melons' };
  enter(await new Promise((success, fail) => theUser.register(credential, success, fail)));
  showWelcome(false, done);
  await appears('#startGame');
  expect(name().value).toBe(offer);
  press(find('#startGame'));
  if (offer) await vi.waitFor(() => expect(done).toHaveBeenCalled());
  else await appears('.named > .highlight');
});

test('a name that is taken and a service that is down take nothing of what was chosen', async () => {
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

test('a photo that nobody has approved yet stays the player’s own', async () => {
  showWelcome(false, done);
  await appears('#startGame');
  const files = new DataTransfer();
  const { src } = await picture(40, 40);
  files.items.add(new File([await (await fetch(src)).blob()], 'me.png', { type: 'image/png' }));
  // Nobody waits for the album.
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
