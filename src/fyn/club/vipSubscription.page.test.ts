import { expect, test, vi } from 'vitest';
import { now } from '../../core/clock.ts';
import { MINUTE } from '../../core/dates.ts';
import { make, remove } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { http } from '../../vod/http.ts';
import { newWorld } from '../../vod/testing.ts';
import { theUser } from '../../vod/users.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { announcePayment } from '../models/gameEvents.ts';
import { drawVip, drawVipPack, fyn_vipSubscription } from './vipSubscription.ts';

test('if the response to an order is lost, the subscription is not offered again until its state is known', () => {
  const prices = [{ id: 'month', price: 5, billPeriod: 'month' as const }];
  const getSubscription = vi
    .spyOn(fyn.api, 'getSubscription')
    .mockImplementation((...asked) => asked[3]({ subscriptions: [], pricelist: prices }));
  vi.spyOn(fyn.api, 'startSubscription').mockImplementation((...asked) => {
    getSubscription.mockImplementation(() => {});
    asked[4]({ unreachable: true });
  });
  const place = make('div');
  document.body.append(place);
  const offers = { prices, months: [], perks: [], gifts: [], names: {}, reward: { credits: 20, items: [] } };
  drawVipPack(place, offers, () => {});
  const button = place.querySelector('.btnSetup') ?? expect.fail();
  const isOffered = (): boolean => button.checkVisibility({ visibilityProperty: true });
  expect(isOffered()).toBe(true);
  raise(button, 'gc.drag.click');
  expect(isOffered()).toBe(false);
});

test('the confirmation of a VIP month closes when an earlier payment succeeds, but not after a late message', async () => {
  await newWorld('vip');
  fyn.api = createApi();
  http.apiKey = 'fern';
  const place = make('div');
  document.body.append(place);
  drawVip(place, () => {});
  const button = await vi.waitUntil(() => place.querySelector('.btnBuy'));
  raise(button, 'gc.drag.click');
  const question = document.querySelector('#confirmModal');
  announcePayment(now() - MINUTE);
  expect(question?.isConnected).toBe(true);
  announcePayment();
  expect(question?.isConnected).toBe(false);
});

test('a failed cancellation says what has failed if the player has left the wallet', () => {
  const { userId } = theUser;
  const current = { id: 'paid', status: 'ACTIVE', price: 5, userId, payerId: userId };
  const prices = [{ id: 'month', price: 5, billPeriod: 'month' as const }];
  const cancel = vi.spyOn(fyn.api, 'cancelSubscription').mockImplementation(() => {});
  const place = make('div');
  document.body.append(place);
  fyn_vipSubscription.on(place, { offers: { current, prices, months: [], perks: [], gifts: [], names: {} } });
  raise(place.querySelector('.btnCancel') ?? expect.fail(), 'gc.drag.click');
  raise(document.getElementById('yesConfirm') ?? expect.fail(), 'gc.drag.click');
  remove(place);
  cancel.mock.calls[0]?.[2]({ status: 500 });
  expect(document.getElementById('smokey')?.textContent).toContain('Your subscription');
});
