import { beforeEach, expect, test, vi } from 'vitest';
import { raise } from '../../../platform/events.ts';
import { newWorld } from '../../../vod/testing.ts';
import { theUser } from '../../../vod/users.ts';
import { stage } from '../../../widgets/testing.ts';
import type { Cost } from '../../models/store.ts';
import type { Request } from '../screen/act.ts';
import { askToBuy, buyAsAsked, countAgreed, type Look, type Noted } from './buyAsAsked.ts';
import '../../texts.ts';

const cost = (amount: number): Cost => ({ payType: 'bbs', amount });

/** A service that sells each one for 50 more than the last, as soon as it is told to. Its answers take a moment. */
function shop() {
  const paid: number[] = [];
  const ordered: (() => void)[] = [];
  const price = (): number => 50 * (paid.length + 1);
  const look: Look = (success) => void setTimeout(success, 20, cost(price()), paid.length);
  let lose = (): void => {};
  const request: Request = (_, fail) => {
    ordered.push(() => paid.push(price()));
    lose = () => fail({ status: 503, unreachable: true });
  };
  const buy = (noted: Noted): void =>
    noted(request)(
      () => {},
      () => {},
    );
  return {
    paid,
    ordered,
    lose: () => lose(),
    pay: (amount: number) => buyAsAsked(cost(amount), { name: 'plot', context: 'Plot', look, buy }),
    ask: (amount: number) => askToBuy(cost(amount), { name: 'plot', context: 'Plot', look, buy }),
  };
}

beforeEach(async () => {
  await newWorld('asked');
  stage();
});

test('what the player has read is what they pay, however late the service acts', async () => {
  const { paid, ordered, pay } = shop();
  // The same old price stands on the farm until the answer has come, also on a page that is loaded anew.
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

test('what a player has said yes to is not bought by the next one', async () => {
  theUser.set({ userId: 'fern' });
  const buy = vi.fn();
  const look = vi.fn<Look>((success) => {
    theUser.set({ userId: 'moss' });
    success(cost(50), 0);
  });
  buyAsAsked(cost(50), { name: 'barn', context: 'Zedo', look, buy });
  await expect.poll(() => look).toHaveBeenCalled();
  expect(buy).not.toHaveBeenCalled();
  expect(countAgreed('barn')).toBe(0);
});

test('while one is on its way, the question for the next one waits for its price', async () => {
  const { ordered, pay, ask } = shop();
  pay(50);
  ask(50);
  await expect.poll(() => ordered).toHaveLength(1);
  expect(document.querySelector('#yesConfirm')).toBeNull();
  ordered.shift()?.();
  await expect.poll(() => document.body.textContent).toContain('100?');
  expect(document.body.textContent).not.toContain('The price has changed');
});

test('a purchase that has never reached the service is waited for as long as it may be on its way', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const { ordered, pay } = shop();
  pay(50);
  await expect.poll(() => ordered).toHaveLength(1);
  pay(50);
  vi.advanceTimersByTime(30_000);
  await expect.poll(() => ordered).toHaveLength(2);
  vi.useRealTimers();
});

test('the next one waits a moment for a purchase whose answer was lost: it may still be carried out', async () => {
  const { ordered, lose, pay } = shop();
  pay(50);
  await expect.poll(() => ordered).toHaveLength(1);
  lose();
  await new Promise((done) => setTimeout(done, 1500));
  pay(50);
  await new Promise((done) => setTimeout(done, 500));
  expect(ordered).toHaveLength(1);
  ordered.shift()?.();
  await expect.poll(() => document.body.textContent).toContain('100?The price has changed');
});
