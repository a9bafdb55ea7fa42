import { beforeEach, expect, test, vi } from 'vitest';
import { make } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { http } from '../../vod/http.ts';
import { newWorld, requests } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { createApi } from '../api/fynAPI.ts';
import { CONFIG } from '../config.ts';
import { fyn } from '../fyn.ts';
import { thePricePoint } from '../models/prices.ts';
import { WalletView } from './walletView.ts';
import '../texts.ts';
import '../ui/texts.ts';

beforeEach(() => void vi.restoreAllMocks());

test('tapping a tab again while it loads does not restart loading', async () => {
  await newWorld('wallet');
  fyn.api = createApi();
  CONFIG.paypal = 1;
  requests();
  const read = vi.spyOn(fyn.api, 'getUserPreApproval');
  const { element } = WalletView.on(make('div'));
  await vi.waitFor(() => expect(read).toHaveBeenCalledTimes(1));
  const [first, second] = element.querySelectorAll('[role=tab]');
  const tap = (tab?: Element): unknown => tab && raise(tab, 'gc.drag.click');
  tap(first);
  expect(read).toHaveBeenCalledTimes(1);
  vi.spyOn(fyn.api, 'getSubscription').mockImplementation(() => {});
  tap(second);
  const vip = element.querySelector('.walletArea > *');
  tap(second);
  await vi.waitFor(() => expect(vip?.id).toBe('vipSubscription'));
  tap(second);
  expect(vip?.isConnected).toBe(true);
  // Returning from another tab loads the content again.
  tap(first);
  await vi.waitFor(() => expect(read).toHaveBeenCalledTimes(2));
});

async function signIn(world: string): Promise<void> {
  await newWorld(world);
  http.apiKey = 'fern';
  new User().initUser(await new Promise((done, fail) => theUser.me('fern', done, fail)));
  fyn.api = createApi();
  CONFIG.paypal = 1;
}

test('only VIP players can buy today’s special', async () => {
  await signIn('special');
  const pay = vi.spyOn(fyn.api, 'payNow').mockImplementation(() => {});
  const { element } = WalletView.on(make('div'));
  const special = await vi.waitUntil(() => element.querySelector('[data-kind=dailyVipSpecial]'));
  raise(special, 'gc.drag.click');
  expect(pay).not.toHaveBeenCalled();
  fyn.user.isVIP = true;
  raise(special, 'gc.drag.click');
  expect(pay).toHaveBeenCalledOnce();
});

test('refills that the connection has prevented from loading appear when it is back', async () => {
  await signIn('offline');
  vi.spyOn(fyn.api, 'getUserPreApproval').mockImplementationOnce((_, _success, fail) =>
    fail({ status: 503, unreachable: true }),
  );
  const { element } = WalletView.on(make('div'));
  await vi.waitFor(() => expect(element.querySelector('.btnBuy')).toBeTruthy());
  expect(element.querySelector('.preApproval')).toBeNull();
  await vi.waitFor(() => expect(element.querySelector('.preApproval')).toBeTruthy());
});

test('while the connection is down, a wallet with a phone bill stays open and waits', async () => {
  await newWorld('phone');
  fyn.api = createApi();
  CONFIG.carrier = 1;
  vi.spyOn(thePricePoint, 'get').mockImplementationOnce((_, _success, fail) =>
    fail({ status: 503, unreachable: true }),
  );
  const { element } = WalletView.on(make('div'));
  CONFIG.carrier = 0;
  expect(element.isConnected).toBe(true);
});
