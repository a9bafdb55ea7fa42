import { afterEach, expect, test, vi } from 'vitest';
import { make } from '../../platform/dom.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import type { GameError } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { showModal } from '../ui/dialogs/modal.ts';
import { SettingsEdit } from './editForm.ts';
import { auditEmail, setEmail } from './email.ts';
import '../texts.ts';

afterEach(() => {
  stage();
  vi.restoreAllMocks();
});

const field = (id: string): HTMLInputElement => {
  const found = document.getElementById(id);
  if (found instanceof HTMLInputElement) return found;
  throw new Error(`There is no field #${id}`);
};
const submit = (): void => press(document.querySelector<HTMLElement>('#settingsEdit #submit') as HTMLElement);

test('a player without address and password is asked for both, and an accepted password is not sent again', async () => {
  new User();
  theUser.set({ userId: 'me' });
  vi.spyOn(fyn.api, 'getPending').mockImplementation((found: (found: object) => void) => found({}));
  const setPassword = vi.spyOn(fyn.api, 'setPassword').mockImplementation((...[, , done]) => done({}));
  const setEmail = vi
    .spyOn(fyn.api, 'setEmail')
    .mockImplementationOnce((_, __, fail: (error: GameError) => void) => fail({ status: 409 }))
    .mockImplementation((_, done) => done({}));
  auditEmail('Presents!');
  await vi.waitFor(() => field('passConfirm'));
  submit();
  const trouble = document.querySelector('#settingsEdit .error');
  expect(trouble?.textContent?.split('\n')).toHaveLength(2);
  field('email').value = 'me@farm';
  for (const id of ['pass', 'passConfirm']) field(id).value = 'carrot';
  submit();
  expect([trouble?.textContent, setPassword.mock.calls.length]).toEqual(['Please check the address.', 0]);
  field('email').value = 'me+game@farm.example';
  submit();
  expect(trouble?.textContent).toBe('Another account has this address.');
  submit();
  expect([setPassword.mock.calls.length, setEmail.mock.calls.length]).toEqual([1, 2]);
  expect([document.getElementById('settingsEdit'), theUser.get().email]).toEqual([
    null,
    'me+game@farm.example',
  ]);
});

test('pressing Enter several times sends an address once', () => {
  const sent = vi.spyOn(fyn.api, 'setEmail').mockImplementation(() => {});
  const form = SettingsEdit.on(make('div'), { button: 'Done', email: true, current: 'me@farm.example' });
  form.submitted.addListener(({ email }) => setEmail(form, email));
  for (let time = 0; time < 2; time++)
    field('email').dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
  expect(sent).toHaveBeenCalledOnce();
});

test('holding Enter in a field does not submit the next one', () => {
  SettingsEdit.on(make('div'), { button: 'Done', passConfirm: true });
  field('pass').value = 'carrot';
  field('pass').dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
  field('passConfirm').dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', repeat: true }));
  expect(document.querySelector('#settingsEdit .error')?.textContent).toBe('');
});

test('if a dialog is open, the player only sees the reason', async () => {
  showModal(document.createElement('p'));
  auditEmail('Presents!');
  await vi.waitFor(() => expect(document.getElementById('smokey')?.textContent).toBe('Presents!'));
  expect(document.getElementById('settingsEdit')).toBeNull();
});

test('the game does not ask for an address in the middle of a series of taps', async () => {
  new User();
  theUser.set({ userId: 'me' });
  vi.spyOn(fyn.api, 'getPending').mockImplementation((found: (found: object) => void) => found({}));
  const form = (): HTMLElement | null => document.getElementById('settingsEdit');
  for (const type of ['pointerdown', 'pointerup']) window.dispatchEvent(new PointerEvent(type));
  auditEmail();
  await new Promise((later) => setTimeout(later, 500));
  expect(form()).toBeNull();
  await vi.waitFor(() => expect(form()).not.toBeNull());
});
