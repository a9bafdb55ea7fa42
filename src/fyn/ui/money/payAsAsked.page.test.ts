/*
 * Checks that a purchase with a rising price is paid only at the price the player agreed to, and
 * not while an earlier one is unanswered. The fake shop answers price questions at once but keeps
 * replies to payments until `answer` is called, so a test decides how long an order stays under
 * way.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { raise } from '../../../platform/events.ts';
import { newWorld } from '../../../vod/testing.ts';
import { stage } from '../../../widgets/testing.ts';
import type { ActionReply } from '../../api/records.ts';
import type { Cost } from '../../models/store.ts';
import { type Look, type Noted, payAsAsked } from './payAsAsked.ts';
import '../../texts.ts';

const cost = (amount: number): Cost => ({ payType: 'bbs', amount });
const said = (): string => document.body.textContent ?? '';

/** A service whose price grows with each purchase, and which answers when it is told to. */
function shop() {
  let price = 50;
  const paid: number[] = [];
  const waiting: (() => void)[] = [];
  const look: Look = (success) => success(cost(price));
  const request = (success: (reply: ActionReply) => void): void => {
    paid.push(price);
    // The price rises with the request, not with its answer, so the farm can show an old price
    // meanwhile.
    price += 50;
    waiting.push(() => success({}));
  };
  const buy = (noted: Noted): void =>
    noted(request)(
      () => {},
      () => {},
    );
  return {
    paid,
    answer: () => waiting.shift()?.(),
    pay: (amount: number) => payAsAsked(cost(amount), { name: 'plot', context: 'Plot', look, buy }),
  };
}

beforeEach(async () => {
  // The first test leaves its second purchase unanswered; the next one needs a world where `plot`
  // is not under way.
  await newWorld('asked');
  stage();
});

test('what the player has read is what they pay, whatever they have bought meanwhile', () => {
  const { paid, answer, pay } = shop();
  pay(50);
  // The same old price stands on the farm until the answer has come.
  pay(50);
  expect(said()).toContain('under way');
  answer();
  pay(50);
  expect(paid).toEqual([50]);
  expect(said()).toMatch(/Buy this for.*100.*The price has changed/s);
  const yes = document.querySelector('#yesConfirm');
  // Saying yes runs the whole check again with 100, which now matches the shop's price.
  if (yes) raise(yes, 'gc.drag.click');
  expect(paid).toEqual([50, 100]);
});

test('a page that is loaded anew before the answer sells nothing at the old price', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const { paid, pay } = shop();
  pay(50);
  // 100 is the right price by now, but the unanswered order still blocks it.
  pay(100);
  expect(paid).toEqual([50]);
  // After 30 seconds without an answer, the order no longer blocks a purchase.
  vi.advanceTimersByTime(30_000);
  pay(100);
  expect(paid).toEqual([50, 100]);
  vi.useRealTimers();
});
