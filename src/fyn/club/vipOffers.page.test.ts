/*
 * Checks which single months completeOffers lists, depending on the device, the payment agreement
 * and the barn. Both tests start from a fresh world and take real offers from its API, then mock
 * just the one answer that matters.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { GC } from '../../core/gc.ts';
import { http } from '../../vod/http.ts';
import { newWorld } from '../../vod/testing.ts';
import { theUser } from '../../vod/users.ts';
import type { PreApproval, SubscriptionOffers } from '../api/endpoints/store.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { type Stack, theInventory } from '../models/inventory.ts';
import { completeOffers } from './vipOffers.ts';
import '../texts.ts';

/**
 * Kept so that the switch to the phone app does not leak into the next test.
 */
const { ready } = GC.native;
afterEach(() => Object.assign(GC.native, { ready }));

test('the phone app sells single months only with an active payment agreement from the web', async () => {
  await newWorld('months');
  fyn.api = createApi();
  await new Promise<void>((done, fail) => theUser.me('fern', () => done(), fail));
  http.apiKey = 'fern';
  const offers = await new Promise<SubscriptionOffers>((done, fail) =>
    fyn.api.getSubscription('paypal', 'vip', undefined, done, fail),
  );
  const agreement = vi.spyOn(fyn.api, 'getUserPreApproval');
  // Without a status, the player has no agreement at all, which is an empty list and not a failed
  // request.
  const months = async (status?: PreApproval['status']): Promise<number> => {
    agreement.mockImplementation((_, found) =>
      found(status ? [{ _id: 'a', status, cur_payments: 0, max_amount_per_payment: 5 }] : []),
    );
    return (await completeOffers(offers)).months.length;
  };
  // Still on the web, where the months are sold without asking for an agreement.
  expect(await months()).toBe(1);
  GC.native.ready = 1;
  expect([await months('ACTIVE'), await months('CANCELED'), await months()]).toEqual([1, 0, 0]);
});

test('months in the barn are used from their own slot', async () => {
  await newWorld('slots');
  fyn.api = createApi();
  http.apiKey = 'fern';
  const offers = await new Promise<SubscriptionOffers>((done, fail) =>
    fyn.api.getSubscription('paypal', 'vip', undefined, done, fail),
  );
  const stacks = [
    { id: 'seeds', itemId: 47 },
    ...(offers.giftItems ?? []).map((gift) => ({ ...gift, id: 'months' })),
  ];
  // The mock ignores the filter and returns the seeds too, so the right slot is found only if
  // completeOffers compares the item ids itself.
  vi.spyOn(theInventory, 'search').mockImplementation((_, found) =>
    found(stacks as Partial<Stack>[] as Stack[]),
  );
  expect((await completeOffers(offers)).months).toMatchObject([{ slot: 'months' }]);
});
