import { expect, test, vi } from 'vitest';
import { now } from '../../core/clock.ts';
import { make } from '../../platform/dom.ts';
import { newWorld, requests } from '../../vod/testing.ts';
import { ordersHere } from '../api/ways.ts';
import { fyn } from '../fyn.ts';
import { tellPaid } from '../models/news.ts';
import { buyPack, refillNow } from './payments.ts';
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
  ordersHere().asking.write({ way: 'pack', since: now() });
  buy();
  await vi.waitFor(() => expect(said()).toContain('waiting for your payment'));
});

test('the question for one more refill goes with its wallet, once the last one has gone through after all', async () => {
  await newWorld('wallet');
  requests();
  const point = { purchaseKey: 'PPAP_4_99_USD', points: 50 };
  const agreement = { _id: 'a', status: 'ACTIVE', cur_payments: 0, max_amount_per_payment: 100 } as const;
  refillNow(WalletView.on(make('div')), { point, kind: 'default', refill: true }, agreement);
  const question = document.querySelector('#confirmModal');
  expect(question?.isConnected).toBe(true);
  tellPaid();
  expect(question?.isConnected).toBe(false);
});
