import { expect, test, vi } from 'vitest';
import { now, setClock } from '../../core/clock.ts';
import { string } from '../../core/strings.ts';
import { page } from '../../platform/address.ts';
import { make, remove } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { theDisplays } from '../../vod/caches/profiles.ts';
import { http } from '../../vod/http.ts';
import { ask, newWorld, requests } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import type { PreApproval } from '../api/endpoints/store.ts';
import { createApi } from '../api/fynAPI.ts';
import { startPayment } from '../api/payment.ts';
import { pendingPayments } from '../api/pendingPayments.ts';
import type { GameError } from '../api/records.ts';
import { fyn, type TheGame } from '../fyn.ts';
import { announcePayment } from '../models/gameEvents.ts';
import { followPayment, NEEDS_PIN, payByPhone, resumePayment } from './payByPhone.ts';
import { continueRefill, payForPack, refillNow, setUpRefill } from './payments.ts';
import { WalletView } from './walletView.ts';
import '../ui/texts.ts';

const pack = { purchaseKey: 'PP_4_99_USD', points: 50, exactPrice: '4.99', currency: 'USD' };
const refill = { ...pack, purchaseKey: 'PPAP_4_99_USD' };
const agreement = { _id: 'agreed', status: 'ACTIVE', cur_payments: 0, max_amount_per_payment: 100 } as const;
const offer = { promoId: 'extra', endTime: Infinity, bonusCredits: 0, gifts: [] };
const sayYes = (): void => {
  const yes = document.querySelector('#confirmModal .button');
  if (yes) raise(yes, 'gc.drag.click');
};

test.each<[string, (view: WalletView) => void, order: object]>([
  [
    'a pack',
    (view) => payForPack(view, { point: pack, kind: 'default', refill: false, offer }),
    { url: '/fynapi/1/paypal/fern', pk: 'PP_4_99_USD', pId: 'extra' },
  ],
  [
    'a refill',
    (view) => {
      refillNow(view, { point: refill, kind: 'default', refill: true, offer }, agreement);
      sayYes();
    },
    { url: '/fynapi/1/paypal/fern', pk: 'PPAP_4_99_USD', pId: 'extra', token: 'agreed' },
  ],
  [
    'an agreement, for a year and up to 100 dollars at a time',
    setUpRefill,
    {
      url: '/1/paypal/ec/reference/user/fern',
      max: 100,
      starting_date: expect.stringMatching(/^2030-01-01/),
      ending_date: expect.stringMatching(/^2031-01-01/),
    },
  ],
  [
    'credits charged to the phone bill',
    (view) => payByPhone(view, { ...pack, purchaseKey: 'MB_4_99_USD' }),
    { url: '/1/transactions/fern', oneClick: 1, purchaseKey: 'MB_4_99_USD' },
  ],
])('paying sends exactly one order: %s', async (_, order, expected) => {
  await newWorld('orders');
  fyn.api = createApi();
  theUser.set({ userId: 'fern', phonenumber: '447700900123', verified: 1 });
  setClock(Date.UTC(2030, 0, 1, 12));
  theDisplays.set('fern', { display: 'Fern' });
  const orders: object[] = [];
  vi.spyOn(http, 'request').mockImplementation((method, url, _, body) => {
    if (method !== 'GET') orders.push({ url: url.split('?')[0], ...Object(body) });
    return { abort: () => {}, header: () => null };
  });
  order(WalletView.on(make('div')));
  await vi.waitFor(() => expect(orders).toEqual([expect.objectContaining(expected)]));
});

test('no waiting message appears if the player has paid before the response to the order', async () => {
  await newWorld('wallet');
  requests();
  vi.spyOn(fyn.api, 'payNow').mockImplementation((_, __, success) => success({}));
  const toastText = (): string | null | undefined => document.querySelector('#smokey')?.textContent;
  const buy = (): void =>
    payForPack(WalletView.on(make('div')), {
      point: { purchaseKey: 'PP_4_99_USD', points: 50 },
      kind: 'default',
      refill: false,
    });
  buy();
  expect(toastText()).toBeUndefined();
  pendingPayments().asking.write({ method: 'pack', since: now() });
  buy();
  await vi.waitFor(() => expect(toastText()).toContain('waiting for your payment'));
});

test.each([
  ['a refill', 'closes', 'an earlier payment succeeds', 0, false],
  ['a refill', 'closes', 'a late message is the first confirmation of an earlier payment', 5000, true],
  ['a refill', 'stays', 'a late message repeats the confirmation of an earlier payment', 5000, false],
  ['a phone bill', 'closes', 'an earlier payment succeeds', 0, false],
])('the confirmation of %s %s when %s', async (payment, result, _, age, isPending) => {
  document.body.replaceChildren();
  await newWorld('wallet');
  requests();
  if (isPending) pendingPayments().charging.write({ method: 'refill', since: now() - age });
  const view = WalletView.on(make('div'));
  if (payment === 'a refill') refillNow(view, { point: refill, kind: 'default', refill: true }, agreement);
  else {
    theUser.set({ userId: 'fern', phonenumber: '447700900123', verified: 1 });
    fyn.theGame = { carrierConfigs: { confirmPurchase: 1 } } as TheGame;
    payByPhone(view, pack);
    fyn.theGame = undefined;
  }
  const question = document.querySelector('#confirmModal');
  expect(question?.isConnected).toBe(true);
  announcePayment(now() - age);
  expect(question?.isConnected).toBe(result === 'stays');
});

test.each([
  ['closes', 'nothing', false],
  ['stays', 'a push message', true],
])(
  'the confirmation of a second refill %s when %s has preceded the slow response to the first one',
  async (result, _, isTold) => {
    document.body.replaceChildren();
    await newWorld('slow');
    fyn.api = createApi();
    const pending = requests();
    const ask = (): void =>
      refillNow(WalletView.on(make('div')), { point: refill, kind: 'default', refill: true }, agreement);
    ask();
    sayYes();
    const order = await vi.waitUntil(() => pending.find(({ url }) => url.startsWith('/fynapi/1/paypal/')));
    if (isTold) announcePayment();
    setClock(now() + 1000);
    ask();
    expect(document.querySelector('#confirmModal')).not.toBeNull();
    order.answer({});
    expect(document.querySelector('#confirmModal') ? 'stays' : 'closes').toBe(result);
  },
);

test.each<[string, GameError]>([
  ['is lost', { status: 503, unreachable: true }],
  ['is replaced by a proxy', { status: 200 }],
])(
  'if the response to a refill agreement %s, the player reads that it may exist, and the wallet loads again',
  async (_, error) => {
    await newWorld('unclear');
    theDisplays.set('fern', { display: 'Fern' });
    requests();
    vi.spyOn(fyn.api, 'startPreApproval').mockImplementation((...asked) =>
      asked[3]({ code: -1, msg: 'Server is currently busy.', ...error }),
    );
    const view = WalletView.on(make('div'));
    const load = vi.spyOn(view, 'load');
    setUpRefill(view);
    await vi.waitFor(() => expect(load).toHaveBeenCalled());
    expect(document.querySelector('#smokey')?.textContent).toContain('may have worked');
    document.querySelector('#smokey')?.remove();
  },
);

test('an undecided refill agreement leads back to its page, and a cancelled one shows a message', async () => {
  await newWorld('agreement');
  fyn.api = createApi();
  http.apiKey = 'fern';
  vi.spyOn(window, 'open').mockReturnValue(window);
  const { user } = await ask<{ user: { userId: string } }>('GET', '/1/me?device=1', undefined, 'fern');
  const own = `/1/paypal/ec/reference/user/${user.userId}`;
  await ask('POST', own, { max: 100 }, 'fern');
  const [open] = await ask<PreApproval[]>('GET', own, undefined, 'fern');
  if (!open) throw new Error('There is no agreement.');
  const expectText = (text: string): Promise<unknown> =>
    vi.waitFor(() => expect(document.body.textContent).toContain(text));
  continueRefill(WalletView.on(make('div')), open);
  await expectText(string('msgPaypalRedirect'));
  await ask('DELETE', `/1/paypal/ec/reference/${open._id}`, undefined, 'fern');
  continueRefill(WalletView.on(make('div')), open);
  await expectText(string('errorPreApproval406'));
});

const LOST = { status: 503, unreachable: true } as const;
const WRONG = { status: 406 };
test.each([
  [[LOST], 'refused'],
  [[WRONG], 'sent'],
  [[LOST, WRONG], 'refused'],
])('if PINs fail with %o, another order on the phone bill is %s', async (failures, result) => {
  document.body.replaceChildren();
  await newWorld('pin');
  theUser.set({ userId: 'fern' });
  new User();
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const pending = requests();
  const next = async (): Promise<(typeof pending)[number]> => {
    await vi.waitUntil(() => pending.length);
    return pending.shift() ?? expect.fail('There is no request.');
  };
  const bill = { guid: 'it', response: 202, action: NEEDS_PIN };
  for (const failure of failures) {
    // The player reopens the purchase for each PIN.
    document.body.replaceChildren();
    const { element } = followPayment('it');
    vi.advanceTimersByTime(2000);
    (await next()).answer(bill);
    const field = document.querySelector<HTMLInputElement>('.phoneDlg input');
    if (field) field.value = '1234';
    field?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
    (await next()).refuse(failure.status, failure);
    (await next()).answer(bill);
    remove(element);
  }
  const order = new Promise((done) =>
    startPayment(
      'bill',
      () => done('sent'),
      () => done('refused'),
    ),
  );
  if (result === 'refused') (await next()).answer([bill]);
  expect(await order).toBe(result);
  vi.useRealTimers();
});

test('if a proxy replaces the status of a payment, the payment does not count as failed', async () => {
  await newWorld('proxy');
  new User();
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const pending = requests();
  const { element } = followPayment('it');
  vi.advanceTimersByTime(2000);
  pending.shift()?.refuse(200, { status: 200, code: -1, detail: '<html>' });
  expect(element.isConnected).toBe(true);
  vi.advanceTimersByTime(2000);
  pending.shift()?.answer({ guid: 'it', response: 200 });
  expect(element.isConnected).toBe(false);
  vi.useRealTimers();
});

test('the payment dialog continues after the player returns from the phone company’s page', async () => {
  await newWorld('bill');
  new User();
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const pending = requests();
  const go = vi.spyOn(page, 'go').mockImplementation(() => {});
  const { element } = followPayment('it');
  vi.advanceTimersByTime(2000);
  pending.shift()?.answer({ guid: 'it', response: 202, action: 3028, render: 'https://phone.example/pay' });
  expect(go).toHaveBeenCalledWith('https://phone.example/pay');
  window.dispatchEvent(new Event('pageshow'));
  vi.advanceTimersByTime(2000);
  pending.shift()?.answer({ guid: 'it', response: 200 });
  expect(element.isConnected).toBe(false);
  vi.useRealTimers();
});

test('a confirmed phone number is known even if the player has closed the dialog', () => {
  document.body.replaceChildren();
  theUser.set({ userId: 'fern' });
  let confirm = (): void => {};
  vi.spyOn(http, 'request').mockImplementation((_method, _url, _headers, _body, success) => {
    confirm = () => success({} as never);
    return { abort: () => {}, header: () => null };
  });
  resumePayment({ pin: '447700900123' });
  const field = document.querySelector<HTMLInputElement>('.phoneDlg input');
  if (!field) throw new Error('There is no field for the PIN.');
  field.value = '1234';
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
  const dialog = document.querySelector<HTMLElement>('.phoneDlg');
  if (dialog) remove(dialog);
  confirm();
  expect(theUser.get().phonenumber).toBe('447700900123');
});
