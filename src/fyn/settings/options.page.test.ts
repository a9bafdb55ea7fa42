import { expect, test, vi } from 'vitest';
import { GC } from '../../core/gc.ts';
import { http } from '../../vod/http.ts';
import { theStaticVars } from '../../vod/staticVars.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { theUser } from '../../vod/users.ts';
import type { UserSettings } from '../api/endpoints/account.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { gameOptions, type Option, serverOptions } from './options.ts';

async function signIn(): Promise<void> {
  await new Promise<void>((done, fail) => theUser.me('fern', () => done(), fail));
  http.apiKey = 'fern';
  fyn.api = createApi();
  fyn.user.isVIP = true;
}

/** Returns all options, from the device and from the server. */
const options = (): Promise<Option[]> =>
  new Promise((done, fail) =>
    fyn.api.getUserSettings((settings) => {
      const { push, user } = serverOptions(settings);
      gameOptions(true, (game) => done([...game, ...push, ...user]));
    }, fail),
  );

const states = (all: Option[]): Record<string, boolean> =>
  Object.fromEntries(all.map(({ id, on }) => [id, on]));

test('all options keep their state after a reload, and after signing out and in again', async () => {
  await newWorld('options');
  GC.native.hardware = vi.fn();
  await signIn();
  const before = await options();
  expect(Object.keys(states(before))).toEqual(
    expect.arrayContaining(['snow', 'hw', 'heirloom', 'PushNotifyMail']),
  );
  const switched = Object.fromEntries(before.map(({ id, on }) => [id, !on]));
  const failed = vi.fn();
  for (const { on, set } of before) set(!on, failed);
  await vi.waitFor(async () => expect(states(await options())).toEqual(switched));
  theUser.reset();
  theStaticVars.forget().init();
  await signIn();
  await vi.waitFor(async () => expect(states(await options())).toEqual(switched));
  expect(failed).not.toHaveBeenCalled();
});

test('after several taps on a switch, the last one counts, and is visible even before the response', async () => {
  await newWorld('options');
  await signIn();
  const settings = (): Promise<UserSettings> =>
    new Promise((done, fail) => fyn.api.getUserSettings(done, fail));
  const known = await settings();
  const mail = (): Option | undefined => serverOptions(known).push.find(({ id }) => id === 'PushNotifyMail');
  const put = vi.spyOn(fyn.api, 'putUserSetting');
  await ask('POST', '/local/fail', { path: '/configs', status: 200, delay: 300 });
  mail()?.set(false, () => {});
  expect(mail()?.on).toBe(false);
  mail()?.set(true, () => {});
  // The second request has overtaken the first, so it is sent again.
  await vi.waitFor(() => expect(put).toHaveBeenCalledTimes(3));
  await vi.waitFor(async () => expect(await settings()).toMatchObject({ PushNotifyMail: 0 }));
});
