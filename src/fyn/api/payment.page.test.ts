import { beforeEach, expect, test, vi } from 'vitest';
import { now, setClock } from '../../core/clock.ts';
import { MINUTE } from '../../core/dates.ts';
import type { ApiError } from '../../core/http.ts';
import { empty } from '../../core/records.ts';
import { newWorld, requests } from '../../vod/testing.ts';
import type { Transaction } from '../../vod/user/payments.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { createApi } from './fynAPI.ts';
import { openPaymentPage, type Payment, startPayment } from './payment.ts';
import { pendingPayments, recordPaidMessage } from './pendingPayments.ts';
import type { GameError } from './records.ts';

let pending: ReturnType<typeof requests>;

beforeEach(async () => {
  vi.restoreAllMocks();
  await newWorld('payment');
  theUser.set({ userId: 'fern' });
  new User();
  pending = requests();
});

/** Payment methods on the web, with the item reference of their entries in the transaction list. */
const ITEM_REFS = {
  refill: 'PPAP_4_99_USD',
  month: 'PPNP_4_99_USD',
  item: 'PP_0_99_USD',
  pack: 'PP_4_99_USD',
  bill: 'MB_4_99_USD',
};
type Method = keyof typeof ITEM_REFS;
type Listed = Partial<Transaction>;
const LIST = 'active=1';

/** Returns the next request: for the transaction list, or else an order. */
async function nextRequest(isList = false): Promise<(typeof pending)[number]> {
  const isThis = ({ url }: (typeof pending)[number]): boolean => url.includes(LIST) === isList;
  await vi.waitUntil(() => pending.some(isThis));
  const [found] = pending.splice(pending.findIndex(isThis), 1);
  return found ?? expect.fail('There is no request.');
}

/** Pays with a new client, as after a page reload, and returns the result that the player sees. */
function pay(method: Method): Promise<unknown> {
  const key = ITEM_REFS[method];
  const { userId } = theUser;
  const order = { oneClick: 1 as const, purchaseKey: key, redirect: '', languageId: 'en' };
  return new Promise((done) => {
    const fail = ({ stringKey, unreachable, status, message }: GameError): void =>
      done(stringKey ?? message ?? (unreachable ? 'unreachable' : status));
    const accepted = (): void => done('accepted');
    if (method === 'bill') createApi().payByPhone(userId, order, ({ guid }) => done(guid), fail);
    else if (method === 'month') createApi().giftSubscription(undefined, 7, accepted, fail);
    else if (method === 'item') createApi().doBuyItem(7, 1, 'pp', accepted, fail);
    else
      createApi().payNow(
        userId,
        { pk: key, ...(method === 'refill' && { token: 'a' }) },
        (reply) => done(empty(reply) ? 'accepted' : reply),
        fail,
      );
  });
}

const entry = (method: Method, listed: Listed): Listed => ({
  itemRef: ITEM_REFS[method],
  created: now(),
  guid: 'it',
  ...listed,
});
const SENT = 'sent';

test.each<[Method, listed: Listed | undefined, minutes: number, result: string]>([
  ['refill', { response: 200 }, 0, 'msgPreviousPaid'],
  ['refill', { response: 202 }, 2, 'paypalStatus202'],
  ['refill', { response: 202 }, 20, 'msgMayHavePaid'],
  ['refill', { response: 402 }, 0, SENT],
  ['refill', undefined, 0, 'paypalStatus202'],
  ['refill', undefined, 2, 'msgMayHavePaid'],
  ['bill', { response: 202, action: 3019 }, 0, SENT],
  ['bill', { response: 202 }, 0, 'paypalStatus202'],
  ['pack', { response: 202 }, 0, 'paypalStatus202'],
  ['pack', { response: 202 }, 2, SENT],
  // The device's clock was a day ahead when the first payment started.
  ['refill', undefined, -24 * 60, 'msgMayHavePaid'],
  ['pack', { response: 202 }, -24 * 60, SENT],
])(
  'after a %s payment that is listed as %o, %i minutes later, the next payment leads to: %s',
  async (method, listed, minutes, result) => {
    pay(method);
    await nextRequest();
    const old = entry(method, { response: 200, created: now() - MINUTE });
    const list = [...(listed ? [entry(method, listed)] : []), old];
    setClock(now() + minutes * MINUTE);
    const next = pay('refill');
    (await nextRequest(true)).answer(list);
    if (result !== SENT) expect(await next).toBe(result);
    else (await nextRequest()).refuse(402, { status: 402 });
    // A player who knows the outcome can pay again.
    if (result === 'paypalStatus202') return;
    pay('refill');
    await nextRequest();
  },
);

const LOST = { status: 503, unreachable: true } as const;
test.each<[Method, failure: ApiError, listed: Listed | undefined, result: unknown]>([
  ['refill', { status: 500 }, { response: 200 }, 'accepted'],
  ['refill', { status: 500 }, undefined, 500],
  ['refill', { status: 503, code: -1 }, undefined, 'msgMayHavePaid'],
  ['refill', { status: 200 }, { response: 200 }, 'accepted'],
  ['refill', { status: 200 }, undefined, 'msgMayHavePaid'],
  ['refill', LOST, { response: 200 }, 'accepted'],
  ['refill', LOST, { response: 202 }, 'paypalStatus202'],
  ['refill', LOST, undefined, 'msgMayHavePaid'],
  ['bill', LOST, { response: 202, action: 3019 }, 'it'],
  ['bill', LOST, { response: 402 }, 402],
  ['pack', LOST, { response: 202 }, 'accepted'],
  ['pack', LOST, undefined, 'unreachable'],
])(
  'a %s payment that fails with %o and is listed as %o leads to: %s',
  async (method, failure, listed, result) => {
    const paid = pay(method);
    (await nextRequest()).refuse(failure.status ?? 0, failure);
    (await nextRequest(true)).answer(listed ? [entry(method, listed)] : []);
    expect(await paid).toBe(result);
  },
);

test.each<[Listed[], string]>([
  [[], SENT],
  [[{ response: 200 }], 'msgPreviousPaid'],
])(
  'after one warning about an unknown outcome, the next payment depends on the transaction list: %o',
  async (listed, result) => {
    const lost = pay('refill');
    (await nextRequest()).refuse(503, LOST);
    (await nextRequest(true)).answer([]);
    expect(await lost).toBe('msgMayHavePaid');
    const list = listed.map((one) => entry('refill', one));
    setClock(now() + 18_000);
    const next = pay('refill');
    (await nextRequest(true)).answer(list);
    if (result === SENT) await nextRequest();
    else expect(await next).toBe(result);
  },
);

/** Long enough for a request that needs no delay. */
const soon = (): Promise<unknown> => new Promise((over) => setTimeout(over, 400));

test.each(['refill', 'month', 'item'] as const)(
  'a payment (%s) that is charged 16 s after its response was lost is not repeated after a page reload',
  async (method) => {
    const lost = pay(method);
    (await nextRequest()).refuse(503, LOST);
    (await nextRequest(true)).answer([]);
    expect(await lost).toBe('msgMayHavePaid');
    setClock(now() + 16_000);
    const next = pay(method);
    await soon();
    expect(pending).toEqual([]);
    (await nextRequest(true)).answer([entry(method, { response: 200 })]);
    expect(await next).toBe('msgPreviousPaid');
  },
);

test('if two tabs repeat a lost payment, the second one checks the transaction list after the first has paid', async () => {
  const lost = pay('refill');
  (await nextRequest()).refuse(503, LOST);
  (await nextRequest(true)).answer([]);
  await lost;
  setClock(now() + 18_000);
  const tabs = [pay('refill'), pay('refill')];
  const listRequest = await nextRequest(true);
  await soon();
  expect(pending).toEqual([]);
  listRequest.answer([]);
  (await nextRequest()).answer({});
  (await nextRequest(true)).answer([entry('refill', { response: 200 })]);
  expect(await Promise.all(tabs)).toEqual(['accepted', 'msgPreviousPaid']);
});

test('after an unknown outcome, the next payment is refused while the transaction list is unavailable', async () => {
  const { setTimeout: wait } = window;
  const soon = (run: TimerHandler, span = 0): number => wait(run, span / 20);
  vi.spyOn(window, 'setTimeout').mockImplementation(soon as typeof setTimeout);
  const lost = pay('refill');
  (await nextRequest()).refuse(503, LOST);
  (await nextRequest(true)).answer([]);
  expect(await lost).toBe('msgMayHavePaid');
  setClock(now() + 18_000);
  const next = pay('refill');
  (await nextRequest(true)).refuse(403, { status: 403 });
  expect(await next).toBe('paypalStatus202');
});

test('a second tab that requests the same payment at the moment of "paid" charges nothing more', async () => {
  const paid = pay('refill');
  (await nextRequest()).answer({});
  expect(await paid).toBe('accepted');
  // On a busy device, the second tab gets the lock late.
  void navigator.locks.request('orders', () => new Promise((over) => setTimeout(over, 700)));
  const second = pay('refill');
  (await nextRequest(true)).answer([entry('refill', { response: 200 })]);
  expect(await second).toBe('msgPreviousPaid');
  pay('refill');
  await nextRequest();
});

test.each([
  ['response', 'nobody', 0.1, 'msgPreviousPaid'],
  ['transaction list', 'nobody', 0.1, 'msgPreviousPaid'],
  ['response', 'nobody', 20, SENT],
  ['response', 'fern', 0.1, SENT],
  ['response', 'moss', 0.1, 'msgPreviousPaid'],
])(
  'if the %s confirms a payment in a hidden tab, and %s returns to it, the next payment %f minutes later leads to: %s',
  async (source, returning, minutes, result) => {
    const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
    const paid = pay('month');
    const order = await nextRequest();
    if (source === 'response') order.answer({});
    else {
      order.refuse(503, LOST);
      (await nextRequest(true)).answer([entry('month', { response: 200 })]);
    }
    expect(await paid).toBe('accepted');
    recordPaidMessage(now());
    await soon();
    hidden.mockRestore();
    if (returning !== 'nobody') {
      theUser.set({ userId: returning });
      document.dispatchEvent(new Event('visibilitychange'));
      theUser.set({ userId: 'fern' });
    }
    const paidEntry = entry('month', { response: 200 });
    setClock(now() + minutes * MINUTE);
    const second = pay('month');
    (await nextRequest(true)).answer([paidEntry]);
    if (result === SENT) await nextRequest();
    else expect(await second).toBe(result);
  },
);

test('a player who has paid and reloads the page at once can pay again', async () => {
  const paid = pay('refill');
  (await nextRequest()).answer({});
  await paid;
  const stored = { ...localStorage };
  await vi.waitFor(() => expect({ ...localStorage }).not.toEqual(stored));
  Object.assign(localStorage, stored);
  pay('refill');
  (await nextRequest(true)).answer([entry('refill', { response: 200 })]);
  await nextRequest();
});

test('a suspended tab that holds the lock does not prevent payments', async () => {
  vi.spyOn(AbortSignal, 'timeout').mockReturnValue(AbortSignal.timeout(10));
  const wake = new AbortController();
  const asleep = new Promise((done) => wake.signal.addEventListener('abort', done));
  void navigator.locks.request('orders', () => asleep);
  pay('refill');
  await nextRequest();
  wake.abort();
});

test('a silent phone company blocks other payment methods for a minute, and then an immediate charge first shows a warning', async () => {
  pay('bill');
  await nextRequest();
  const silent = [entry('bill', { response: 202 })];
  const resultOf = async (method: Method): Promise<unknown> => {
    const paid = pay(method);
    (await nextRequest(true)).answer(silent);
    return paid;
  };
  expect(await resultOf('pack')).toBe('paypalStatus202');
  setClock(now() + 2 * MINUTE);
  pay('pack');
  await nextRequest();
  expect(await resultOf('bill')).toBe('paypalStatus202');
  expect(await resultOf('refill')).toBe('msgMayHavePaid');
});

test('a PIN is sent while its purchase is pending', async () => {
  pay('bill');
  await nextRequest();
  const send = vi.fn();
  startPayment('bill', send, () => expect.fail('The PIN was not sent.'), 'it');
  await vi.waitFor(() => expect(send).toHaveBeenCalled());
  // The list may still ask for the PIN when the player orders again, or enters the PIN of another order.
  const listed = [entry('bill', { response: 202, action: 3019 })];
  const next = pay('bill');
  (await nextRequest(true)).answer(listed);
  expect(await next).toBe('paypalStatus202');
  const refuse = vi.fn();
  startPayment('bill', () => expect.fail('The second PIN was sent.'), refuse, 'other');
  (await nextRequest(true)).answer(listed);
  await vi.waitFor(() => expect(refuse).toHaveBeenCalledWith({ stringKey: 'paypalStatus202' }));
});

test.each<[string, (order: (typeof pending)[number]) => void, unknown]>([
  ['responds with an error', (order) => order.refuse(406, { status: 406 }), 406],
  ['sends a refusal as a successful response', (order) => order.answer({ msg: 'No' }), 'No'],
])('as soon as the service %s, the next payment can start', async (_, end, result) => {
  const paid = pay('refill');
  end(await nextRequest());
  expect(await paid).toBe(result);
  pay('refill');
  await nextRequest();
});

test('a payment blocks only its own player, until they are told of this payment, not of an earlier one', async () => {
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('The storage is full.');
  });
  pay('refill');
  await nextRequest();
  theUser.set({ userId: 'moss' });
  pay('refill');
  await nextRequest();
  theUser.set({ userId: 'fern' });
  recordPaidMessage(now());
  setClock(now() + 1000);
  const next = pay('refill');
  (await nextRequest(true)).answer([]);
  expect(await next).toBe('paypalStatus202');
  pay('refill');
  (await nextRequest(true)).answer([entry('refill', { response: 200 })]);
  await nextRequest();
  // A late message about the previous payment.
  recordPaidMessage(now() - MINUTE);
  setClock(now() + 1000);
  const last = pay('refill');
  (await nextRequest(true)).answer([entry('refill', { response: 200 })]);
  expect(await last).toBe('msgPreviousPaid');
});

test('the next player on the device is not told of a payment of the previous player', async () => {
  const onResult = vi.fn();
  pay('refill').then(onResult);
  (await nextRequest()).refuse(503, LOST);
  const listRequest = await nextRequest(true);
  theUser.set({ userId: 'moss' });
  listRequest.answer([]);
  await new Promise((over) => setTimeout(over, 100));
  expect(onResult).not.toHaveBeenCalled();
});

test('a payment page opens once, and only on the device where the player placed the order', async () => {
  const open = vi.fn((opened: () => void) => opened());
  openPaymentPage(open);
  pay('pack');
  await nextRequest();
  // A late message about another payment.
  recordPaidMessage(now());
  // Both tabs of a player receive the page, and the service may send it again.
  openPaymentPage(open);
  openPaymentPage(open);
  await vi.waitFor(() => expect(open).toHaveBeenCalledOnce());
  pay('pack');
  await nextRequest();
  // The tab that sent the order is closed.
  const key = Object.keys(localStorage).find((one) => one.startsWith('orders/payment/')) ?? '';
  localStorage[key] = JSON.stringify({ ...JSON.parse(localStorage[key]), since: now() - 1 });
  openPaymentPage(open);
  await vi.waitFor(() => expect(open).toHaveBeenCalledTimes(2));
});

test('two refused PINs for the same purchase do not block other payments', async () => {
  const enterPin = (): Promise<Payment> =>
    new Promise((sent, refused) => startPayment('bill', sent, refused, 'it'));
  const first = await enterPin();
  setClock(now() + 1000);
  const second = await enterPin();
  first.end();
  second.end();
  expect(pendingPayments().charging.read()).toBeUndefined();
});
