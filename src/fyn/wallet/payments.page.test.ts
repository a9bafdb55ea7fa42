import { expect, test, vi } from 'vitest';
import { now } from '../../core/clock.ts';
import { make } from '../../platform/dom.ts';
import { newWorld, requests } from '../../vod/testing.ts';
import { ordersHere } from '../api/ways.ts';
import { fyn } from '../fyn.ts';
import { buyPack } from './payments.ts';
import { WalletView } from './walletView.ts';
import '../ui/texts.ts';

test('who has paid before the slow answer to their order is not asked to wait', async () => {
  await newWorld('wallet');
  requests();
  vi.spyOn(fyn.api, 'payNow').mockImplementation((_, __, taken) => taken({}));
  const said = (): string | null | undefined => document.querySelector('#smokey')?.textContent;
  const buy = (): void =>
    buyPack(WalletView.on(make('div')), {
      point: { purchaseKey: 'PP_4_99_USD', points: 50 },
      kind: 'default',
      refill: false,
    });
  buy();
  expect(said()).toBeUndefined();
  ordersHere().write({ way: 'pack', since: now() });
  buy();
  await vi.waitFor(() => expect(said()).toContain('waiting for your payment'));
});
