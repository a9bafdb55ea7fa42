import { beforeEach, expect, test, vi } from 'vitest';
import { raise } from '../../../platform/events.ts';
import { newWorld } from '../../../vod/testing.ts';
import { theUser } from '../../../vod/users.ts';
import { stage } from '../../../widgets/testing.ts';
import type { GameError } from '../../api/records.ts';
import type { Cost } from '../../models/store.ts';
import type { SendRequest } from '../screen/sendChange.ts';
import {
  askToBuy,
  buyAtConfirmedPrice,
  countPendingPurchases,
  type FetchPrice,
  type TrackPurchase,
} from './buyAtConfirmedPrice.ts';
import '../../texts.ts';

const cost = (amount: number): Cost => ({ payType: 'bbs', amount });

/**
 * A fake server that sells each item for 50 more than the last. It carries out a purchase when the test tells it to.
 */
function shop() {
  const paid: number[] = [];
  const ordered: (() => void)[] = [];
  const price = (): number => 50 * (paid.length + 1);
  const look: FetchPrice = (success) => void setTimeout(success, 20, cost(price()), paid.length);
  let lose = (_error: GameError): void => {};
  const send: SendRequest = (_, fail) => {
    ordered.push(() => paid.push(price()));
    lose = fail;
  };
  const buy = (tracked: TrackPurchase): void =>
    tracked(send)(
      () => {},
      () => {},
    );
  return {
    paid,
    ordered,
    lose: (error: GameError) => lose(error),
    pay: (amount: number) =>
      buyAtConfirmedPrice(cost(amount), { name: 'plot', context: 'Plot', fetchPrice: look, buy }),
    ask: (amount: number) => askToBuy(cost(amount), { name: 'plot', context: 'Plot', fetchPrice: look, buy }),
  };
}

beforeEach(async () => {
  await newWorld('asked');
  // Without a player, no hint appears. A hint would keep the question about a purchase from opening.
  theUser.set({});
  stage();
});

test('the player pays the price they have confirmed, even if the server is slow', async () => {
  const { paid, ordered, pay } = shop();
  // Until the response arrives, the farm shows the old price, even after a reload.
  pay(50);
  pay(50);
  await new Promise((done) => setTimeout(done, 1500));
  expect(ordered).toHaveLength(1);
  ordered.shift()?.();
  await expect.poll(() => document.body.textContent).toContain('100?The price has changed');
  const yes = document.querySelector('#yesConfirm');
  if (yes) raise(yes, 'gc.drag.click');
  await expect.poll(() => ordered).toHaveLength(1);
  ordered.shift()?.();
  expect(paid).toEqual([50, 100]);
});

test('a purchase confirmed by one player is not made for the next one', async () => {
  theUser.set({ userId: 'fern' });
  const buy = vi.fn();
  const look = vi.fn<FetchPrice>((success) => {
    theUser.set({ userId: 'moss' });
    success(cost(50), 0);
  });
  buyAtConfirmedPrice(cost(50), { name: 'barn', context: 'Zedo', fetchPrice: look, buy });
  await expect.poll(() => look).toHaveBeenCalled();
  expect(buy).not.toHaveBeenCalled();
  expect(countPendingPurchases('barn')).toBe(0);
});

test.each([
  [50, true],
  [100, false],
])(
  'while a purchase is pending, the question for the next one waits for its price (displayed: %i, has changed: %s)',
  async (displayed, hasChanged) => {
    const { ordered, pay, ask } = shop();
    pay(50);
    ask(displayed);
    await expect.poll(() => ordered).toHaveLength(1);
    expect(document.querySelector('#yesConfirm')).toBeNull();
    ordered.shift()?.();
    await expect.poll(() => document.body.textContent).toContain('100?');
    expect(document.body.textContent?.includes('The price has changed')).toBe(hasChanged);
  },
);

test('a purchase that never reaches the server blocks the next one only until its timeout', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const { ordered, pay } = shop();
  pay(50);
  await expect.poll(() => ordered).toHaveLength(1);
  pay(50);
  vi.advanceTimersByTime(30_000);
  await expect.poll(() => ordered).toHaveLength(2);
  vi.useRealTimers();
});

const UNKNOWN = { unreachable: true, stringKey: 'bodyMayHaveWorked' } as const;
test.each<[string, GameError, sent: number]>([
  ['a lost response', { status: 503, unreachable: true }, 1],
  ['a response that a proxy has replaced', { ...UNKNOWN, status: 500, code: -1 }, 1],
  ['a request that the browser has repeated', { ...UNKNOWN, status: 409 }, 1],
  ['an error of the server', { ...UNKNOWN, status: 500 }, 2],
])(
  'after %s, the next purchase waits only if the server may still carry out the first',
  async (_, error, sent) => {
    const { ordered, lose, pay } = shop();
    pay(50);
    await expect.poll(() => ordered).toHaveLength(1);
    lose(error);
    await new Promise((done) => setTimeout(done, 1500));
    pay(50);
    await new Promise((done) => setTimeout(done, 500));
    expect(ordered).toHaveLength(sent);
    if (sent > 1) return;
    ordered.shift()?.();
    await expect.poll(() => document.body.textContent).toContain('100?The price has changed');
  },
);
