import { beforeEach, expect, test, vi } from 'vitest';
import { raise } from '../../platform/events.ts';
import { theProfiles } from '../../vod/caches/profiles.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { showProfiles } from './profileView.ts';
import '../texts.ts';

let place: HTMLElement;

beforeEach(async () => {
  await newWorld('profile');
  place = stage();
  place.id = 'main';
  fyn.api = createApi();
  new User().initUser(await new Promise((done, fail) => theUser.me('fern', done, fail)));
});

test('a profile that fails to load is not shown as empty, because the next change would save it that way', async () => {
  await ask('POST', '/local/fail', { path: '/profiles/', status: 503 });
  showProfiles();
  const again = await vi.waitUntil(() => place.querySelector<HTMLElement>('.emptyList .button'));
  expect(place.textContent).toContain('Settings');
  expect(place.querySelector('.profileFields')).toBeNull();
  press(again);
  const isShown = (): Promise<void> =>
    vi.waitFor(() => expect(place.querySelector('.profileFields')?.textContent).toContain('Age'));
  await isShown();

  // Cached data is enough.
  theProfiles.expire(theUser.userId);
  await ask('POST', '/local/fail', { path: '/profiles/', status: 503 });
  showProfiles();
  await isShown();
});

test('of two changes, neither is reverted by a response that lacks it', async () => {
  showProfiles();
  await vi.waitUntil(() => place.querySelector('#countryId select'));
  await ask('POST', '/local/fail', { path: '/default', status: 200, delay: 200 });
  await ask('POST', '/local/fail', { path: '/default', status: 200, late: 600 });
  const field = (id: string): HTMLSelectElement | null => place.querySelector(`#${id} select`);
  for (const [id, value] of Object.entries({ countryId: 'DZ', sex: '0' })) {
    Object.assign(field(id) ?? {}, { value });
    field(id)?.dispatchEvent(new Event('change', { bubbles: true }));
  }
  await new Promise((done) => setTimeout(done, 1000));
  expect([field('countryId')?.value, field('sex')?.value]).toEqual(['DZ', '0']);
});

test('a change that is still being saved appears after the player has left and returned', async () => {
  const country = (): Promise<HTMLSelectElement> =>
    vi.waitUntil(() => place.querySelector<HTMLSelectElement>('#countryId select'));
  showProfiles();
  const choice = await country();
  await ask('POST', '/local/fail', { path: '/default', status: 200, delay: 500 });
  choice.value = 'DZ';
  choice.dispatchEvent(new Event('change', { bubbles: true }));
  place.replaceChildren();
  showProfiles();
  await vi.waitFor(async () => expect((await country()).value).toBe('DZ'));
  // A new photo does not replace a field that the player may be using.
  const field = await country();
  raise(window, 'fyn.player', theUser.userId);
  expect(await country()).toBe(field);
});
