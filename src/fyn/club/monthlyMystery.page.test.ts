import { beforeEach, expect, test, vi } from 'vitest';
import { empty, remove } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { http } from '../../vod/http.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { theUser } from '../../vod/users.ts';
import type { SubscriptionOffers } from '../api/endpoints/store.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import '../texts.ts';
import '../ui/texts.ts';
import { showMonthlyMystery } from './monthlyMystery.ts';

beforeEach(async () => {
  await newWorld('boxes');
  empty(document.body);
  fyn.api = createApi();
  await new Promise<void>((done, fail) => theUser.me('fern', () => done(), fail));
  http.apiKey = 'fern';
});

const buttons = (): string[] =>
  [...document.querySelectorAll('#monthlyMystery .row > button')].map((button) => button.textContent);
const press = (label: string): void => {
  const all = [...document.querySelectorAll('button')];
  const button = all.findLast(({ textContent }) => textContent.trim() === label);
  if (!button) return expect.fail(`There is no ${label}, but ${all.map(({ textContent }) => textContent)}.`);
  raise(button, 'gc.drag.click');
};

test('a box is not offered again if the response to its order is lost, and can be cancelled', async () => {
  showMonthlyMystery();
  await vi.waitFor(() => expect(buttons()).toEqual(['Subscribe', 'Subscribe', 'Subscribe']));
  await ask('POST', '/local/fail', { path: '/1/subscription/loot', status: 0, times: 1 });
  press('Subscribe');
  await vi.waitFor(() => expect(buttons()).toEqual(['End it']));
  press('End it');
  press('OK');
  await vi.waitFor(() => expect(buttons()).toEqual(['Subscribe', 'Subscribe', 'Subscribe']));
});

test('a failed cancellation is reported even if the player has closed the dialog', async () => {
  await ask('POST', '/fynapi/1/subscription/loot_small', {}, 'fern');
  showMonthlyMystery();
  await vi.waitFor(() => expect(buttons()).toContain('End it'));
  await ask('POST', '/local/fail', { path: '/1/subscription/', status: 500, delay: 300 });
  press('End it');
  press('OK');
  const dialog = document.getElementById('monthlyMystery');
  if (dialog) remove(dialog);
  await vi.waitFor(() => expect(document.getElementById('smokey')?.textContent).toBeTruthy());
});

test('a box that was ordered in another tab is shown, and not ordered again', async () => {
  showMonthlyMystery();
  await vi.waitFor(() => expect(buttons()).toEqual(['Subscribe', 'Subscribe', 'Subscribe']));
  await ask('POST', '/fynapi/1/subscription/loot_small', {}, 'fern');
  press('Subscribe');
  await vi.waitFor(() => expect(buttons()).toEqual(['End it']));
  const { subscriptions } = await ask<SubscriptionOffers>(
    'GET',
    '/fynapi/1/subscription?group=loot',
    undefined,
    'fern',
  );
  expect(subscriptions).toHaveLength(1);
});
