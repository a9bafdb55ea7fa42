/*
 * Plays the payment flows end to end against a served origin: packs of credits, the startup offer,
 * a VIP subscription and a phone bill. Each test works in a world of its own name as the player
 * fern and reads the outcome back through HTTP routes. Orders are decided on the page whose URL
 * arrives in a notice or a redirect, and the later tests move the world's time forward to reach
 * renewals and delayed completions.
 */
import { expect, test } from 'vitest';
import { farmClient, newMessages, serve, who, world } from '../testing.ts';

const origin = serve();

/** Pays or cancels on the page of the payment service. */
const decide = (name: string, page: string, decision: string) =>
  fetch(`${origin()}${page}/${decision}`, { method: 'POST', headers: { cookie: `world=${name}` } });

test('the player receives credits and promised gifts once, after paying at the payment service', async () => {
  const ask = world('pay');
  const { me, act, barn } = await farmClient(ask, 'fern');
  const notices = async () => (await newMessages(ask, 'fern')).map(({ system }) => system);
  const points = async () => (await act('GET', '/user')).Wallet?.points;
  // The ID extra1 belongs to the pack at index 1 of PACKS, 110 credits for 9.99 with two wands, so
  // it goes with that pack's key.
  await act('POST', `/1/paypal/${me}`, { pk: 'PP_9_99_USD', pId: 'extra1' });
  const [open] = await notices();
  // The 302 notice only carries the page to visit. The balance is still 100 because the order's
  // approve callback has not run.
  expect([open?.status, await points()]).toEqual([302, 100]);
  await decide('pay', open?.url ?? '', 'approve');
  expect(await notices()).toMatchObject([{ wallet: 1, status: 200 }, { promoPrizes: 1 }]);
  // The first decision removed the order from its map, so this one finds nothing to approve and
  // must not credit again.
  await decide('pay', open?.url ?? '', 'approve');
  // 100 credits at the start and 110 from the pack make 210. The two wands are the pack's extra.
  expect([
    await points(),
    (await barn()).find(({ itemStringKey }) => itemStringKey === 'MagicWand')?.count,
  ]).toEqual([210, 2]);
  const { body } = await ask('GET', '/1/history/me?offset=0&size=25', undefined, 'fern');
  expect(body).toMatchObject([{ points: 110 }]);
  const refill = { pk: 'PPAP_4_99_USD', token: 'none' };
  expect((await act('POST', `/1/paypal/${me}`, refill)).status).toBe(406);
});

test('a new player receives everything that the startup offer has shown', async () => {
  const ask = world('newcomer');
  const { me, barn } = await farmClient(ask, 'fern');
  const { body: now } = await ask<{ now: number }>('POST', '/local/clock', {});
  await ask('POST', '/local/life', {});
  // Setting the creation time to the world's present puts the player inside the seven days in
  // which the startup offer is shown.
  await ask('POST', '/local/player', { to: 'fern', created: now.now });
  const { body: promotions } = await ask<Record<string, { items: object[]; properties?: object }[]>>(
    'GET',
    '/fynapi/1/promo/category/paypal',
    undefined,
    'fern',
  );
  expect(promotions.PP_9_99_USD).toContainEqual(
    expect.objectContaining({ properties: { isStartupPackage: 1 } }),
  );
  await newMessages(ask, 'fern');
  await ask('POST', `/2/paypal/${me}`, { itemRef: 'PP_9_99_USD' }, 'fern');
  const notice = (await newMessages(ask, 'fern')).find(({ system }) => system?.status === 302);
  await decide('newcomer', notice?.system?.url ?? '', 'approve');
  const count = async (key: string) =>
    (await barn()).find(({ itemStringKey }) => itemStringKey === key)?.count;
  // The pack has two wands of its own and the offer adds i + 1 = 2, which makes four. The offer
  // also contributes 3 * 2 = 6 of the eight fertilizers.
  expect([await count('MagicWand'), await count('Fertilizer')]).toEqual([4, 8]);
});

test('a subscription starts with the payment, renews itself, and after cancellation runs until the paid period ends', async () => {
  const ask = world('subscribe');
  const { act, account, wait } = await farmClient(ask, 'fern');
  const isVip = async () => (await account()).isVIP;
  const { body } = await ask<{ redirect: string }>('POST', '/fynapi/1/subscription/vip_month', {}, 'fern');
  expect(await isVip()).toBe(0);
  await decide('subscribe', body.redirect, 'approve');
  // The first period ends on day 30, so being VIP on day 31 proves that the renewal ran. It
  // extends the membership to day 60.
  await wait(31 * 86_400);
  expect(await isVip()).toBe(1);
  const { body: reply } = await ask<{ subscriptions: { id: string }[] }>(
    'GET',
    '/fynapi/1/subscription?group=vip',
    undefined,
    'fern',
  );
  await act('DELETE', `/1/subscription/${reply.subscriptions[0]?.id}`);
  expect(await isVip()).toBe(1);
  // This is day 62. The run due on day 60 finds the status CANCELED and delivers nothing, so the
  // membership has lapsed.
  await wait(31 * 86_400);
  expect(await isVip()).toBe(0);
});

test('paying by phone bill requires a verified number and the PIN that is sent to it', async () => {
  const ask = world('phone bill');
  const { userId } = await who(ask, 'fern');
  const credits = async () =>
    (await ask<{ points: number }>('GET', `/1/wallets/${userId}`, undefined, 'fern')).body.points;
  const bill = async (method: string, path = '', body?: unknown) =>
    ask<{ guid: string; response: number; action?: number }>(
      method,
      `/1/transactions/${userId}${path}`,
      body,
      'fern',
    );
  // Takes the word after "is" from the newest mail, so call it after the step that sends the PIN
  // and before another message follows.
  const pin = async () => {
    const { body } = await ask<{ text: string }[]>('GET', '/local/mails');
    return /is (\w+)\./.exec(body.at(-1)?.text ?? '')?.[1] ?? '';
  };
  const pack = { oneClick: 1, purchaseKey: 'MB_4_99_USD' };
  expect((await bill('POST', '', pack)).status).toBe(403);
  await ask('PUT', `/1/users/${userId}/phonenumber`, '447700900123', 'fern');
  await ask('POST', `/1/updates/${await pin()}`, {}, 'fern');

  const { guid } = (await bill('POST', '', pack)).body;
  const state = async () => (await bill('GET', `?guid=${guid}`)).body;
  expect(await state()).toMatchObject({ response: 202, action: 3019 });
  expect((await bill('PUT', `/${guid}/pin`, 'wrong')).status).toBe(406);
  const before = await credits();
  await bill('PUT', `/${guid}/pin`, await pin());
  // 5000 outlasts the carrier's DELAY of 3000 milliseconds, so the scheduled completion is due
  // before the state is read.
  await ask('POST', '/local/clock', { advance: 5000 });
  expect([await state(), (await credits()) - before]).toMatchObject([{ response: 200 }, 50]);
});
