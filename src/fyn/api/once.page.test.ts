import { beforeEach, expect, test, vi } from 'vitest';
import { now, setClock } from '../../core/clock.ts';
import { MINUTE } from '../../core/dates.ts';
import { newWorld, requests } from '../../vod/testing.ts';
import { theUser } from '../../vod/users.ts';
import { createApi } from './fynAPI.ts';
import type { GameError } from './records.ts';

let asked: ReturnType<typeof requests>;
const refused = vi.fn();
const nothing = (): void => {};

beforeEach(async () => {
  vi.restoreAllMocks();
  await newWorld('once');
  theUser.set({ userId: 'fern' });
  asked = requests();
});

const refuse = ({ stringKey, unreachable }: GameError): void => refused(stringKey ?? unreachable);
/** Each time as if the page were new. */
const refill = (): void =>
  createApi().payNow(theUser.userId, { pk: 'PPAP_4_99_USD', token: 'a' }, nothing, refuse);
const outcome = async (pay: () => void): Promise<unknown> => {
  const before = asked.length;
  refused.mockClear();
  pay();
  await vi.waitUntil(() => asked.length > before || refused.mock.lastCall);
  return refused.mock.lastCall?.[0] ?? 'sent';
};

test.each<[string, (order: (typeof asked)[number] | undefined) => void, unknown]>([
  ['is answered', (order) => order?.answer({}), 'sent'],
  ['is refused', (order) => order?.refuse(406, { status: 406 }), 'sent'],
  ['loses its answer', (order) => order?.refuse(503, { unreachable: true }), 'paypalStatus202'],
])('another payment can follow once the one before %s', async (_, end, next) => {
  expect(await outcome(refill)).toBe('sent');
  expect(await outcome(refill)).toBe('paypalStatus202');
  end(asked[0]);
  expect(await outcome(refill)).toBe(next);
});

test('a payment whose page has gone is told of after a minute, and holds up nobody else', async () => {
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('The storage is full.');
  });
  expect(await outcome(refill)).toBe('sent');
  expect(await outcome(refill)).toBe('paypalStatus202');
  theUser.set({ userId: 'moss' });
  expect(await outcome(refill)).toBe('sent');
  theUser.set({ userId: 'fern' });
  setClock(now() + MINUTE);
  expect(await outcome(refill)).toBe(true);
  expect(await outcome(refill)).toBe('sent');
});

test('no other pack is ordered until the page to pay for the first has opened', async () => {
  const order = (): void => createApi().payNow(theUser.userId, { pk: 'PP_4_99_USD' }, nothing, refuse);
  expect(await outcome(order)).toBe('sent');
  asked[0]?.answer({});
  expect(await outcome(order)).toBe('paypalStatus202');
  setClock(now() + 5000);
  expect(await outcome(order)).toBe('sent');
});

test('the same purchase with the money of the game waits for its answer, and no other does', async () => {
  const buy = (count: number) => (): void => createApi().doBuyItem(7, count, 'bb', nothing, refuse);
  expect(await outcome(buy(1))).toBe('sent');
  expect(await outcome(buy(1))).toBe('bodyUnderWay');
  expect(await outcome(buy(2))).toBe('sent');
  asked[0]?.answer({});
  expect(await outcome(buy(1))).toBe('sent');
});
