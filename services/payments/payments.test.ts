import { expect, test } from 'vitest';
import type { TubeMessage } from '../../src/vod/records.ts';
import { farmer, serve, who, world } from '../testing.ts';

const origin = serve();

/** Decides on the page of the payment service. */
const decide = (name: string, page: string, decision: string) =>
  fetch(`${origin()}${page}/${decision}`, { method: 'POST', headers: { cookie: `world=${name}` } });

test('credits come once the player has paid at the payment service, with what was promised', async () => {
  const ask = world('pay');
  const { me, act, barn } = await farmer(ask, 'fern');
  const notices = async () => {
    const { tubeId } = await who(ask, 'fern');
    const { body } = await ask<TubeMessage[]>('GET', `/1/tubes/${tubeId}`, undefined, 'fern');
    return body.map(({ system }) => system);
  };
  const points = async () => (await act('GET', '/user')).Wallet?.points;
  await act('POST', `/1/paypal/${me}`, { pk: 'PP_9_99_USD', pId: 'extra1' });
  const [open] = await notices();
  expect([open?.status, await points()]).toEqual([302, 100]);
  await decide('pay', open?.url ?? '', 'approve');
  expect(await notices()).toMatchObject([{ wallet: 1, status: 200 }, { promoPrizes: 1 }]);
  await decide('pay', open?.url ?? '', 'approve');
  expect([
    await points(),
    (await barn()).find(({ itemStringKey }) => itemStringKey === 'MagicWand')?.count,
  ]).toEqual([210, 2]);
  const { body } = await ask('GET', '/1/history/me?offset=0&size=25', undefined, 'fern');
  expect(body).toMatchObject([{ points: 110 }]);
  const refill = { pk: 'PPAP_4_99_USD', token: 'none' };
  expect((await act('POST', `/1/paypal/${me}`, refill)).status).toBe(406);
});

test('a subscription begins with the payment, renews itself, and ends after its last month', async () => {
  const ask = world('subscribe');
  const { act, account, wait } = await farmer(ask, 'fern');
  const isVip = async () => (await account()).isVIP;
  const { body } = await ask<{ redirect: string }>('POST', '/fynapi/1/subscription/vip_month', {}, 'fern');
  expect(await isVip()).toBe(0);
  await decide('subscribe', body.redirect, 'approve');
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
  await wait(31 * 86_400);
  expect(await isVip()).toBe(0);
});
