/*
 * Runs the settings screen against a simulated world and checks that two changes do not disturb
 * each other. The player saves a new email address, and flips a switch before the screen shows
 * that address. The test passes only if the address appears and the switch is still off
 * afterwards.
 */
import { expect, test, vi } from 'vitest';
import { newWorld } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import type { UserSettings } from '../api/endpoints/account.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { showSettings } from './settingsView.ts';
import '../texts.ts';

/**
 * Throws instead of returning null. `vi.waitFor` repeats a callback until it stops throwing, so
 * `notice` can be passed to it directly.
 */
function find<E extends Element = HTMLElement>(selector: string): E {
  const found = document.querySelector<E>(selector);
  if (!found) throw new Error(`There is no ${selector}.`);
  return found;
}

test('a switch that the player changes while a new address is being saved keeps its state', async () => {
  await newWorld('settings');
  stage();
  new User().initUser(await new Promise((success, fail) => theUser.me('fern', success, fail)));
  fyn.api = createApi();
  showSettings();
  const notice = (): HTMLElement => find('[data-sid="PushNotifyMail"] .toggle');
  await vi.waitFor(notice);
  // Delays the response, so that it is outdated when it arrives.
  const { getUserSettings } = fyn.api;
  // Installed only after the switches are on the screen, so the first reading is not delayed. The
  // real method was taken out beforehand, because the mock would otherwise call itself.
  vi.spyOn(fyn.api, 'getUserSettings').mockImplementation((success, fail) =>
    getUserSettings((known: UserSettings) => setTimeout(success, 500, known), fail),
  );
  press(find('[data-id="email"]'));
  find<HTMLInputElement>('#email').value = 'fern@meadow.example';
  press(find('#submit'));
  await vi.waitFor(() => expect(document.getElementById('settingsEdit')).toBeNull());
  // The form has closed, but the new address is not awaited until the next line. The switch is
  // looked up again after that, since a redraw would have replaced the element.
  press(notice());
  await vi.waitFor(() => expect(find('[data-id="email"]').textContent).toContain('meadow'));
  expect(notice().ariaChecked).toBe('false');
});
