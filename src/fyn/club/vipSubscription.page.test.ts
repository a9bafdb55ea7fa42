import { expect, test, vi } from 'vitest';
import { make } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { fyn } from '../fyn.ts';
import { drawVipPack } from './vipSubscription.ts';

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
