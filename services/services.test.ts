import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { TubeMessage, UserRecord } from '../src/vod/records.ts';
import { handle } from './plugin.ts';

let server: Server;
let origin = '';

beforeAll(async () => {
  server = createServer((request, response) =>
    handle(request, response, () => response.writeHead(404).end()),
  );
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(() => {
  server.closeAllConnections();
  server.close();
});

/** A world of its own for each test, and the way to ask it. */
function world(name: string) {
  return async <T = unknown>(
    method: string,
    path: string,
    body?: unknown,
    key?: string,
  ): Promise<{ status: number; body: T }> => {
    const headers = { cookie: `world=${name}`, ...(key && { 'api-key': key }) };
    const response = await fetch(origin + path, {
      method,
      headers,
      body: body === undefined ? undefined : JSON.stringify(body),
    });
    return { status: response.status, body: await response.json() };
  };
}

test('each way to sign in gives a player or says why not', async () => {
  const ask = world('sign-in');
  const { body: known } = await ask<{ user: UserRecord }>('GET', '/1/me', undefined, 'fern');
  const fern = known.user.userId;
  const cases: [string, object, number, string?][] = [
    ['login', { email: 'Fern@farm.example', password: 'farmfern' }, 200, fern],
    ['login', { userId: fern, password: 'farmfern' }, 200, fern],
    ['login', { email: 'fern@farm.example', password: 'wrong' }, 401],
    ['login', { email: 'nobody@farm.example', password: 'farmfern' }, 401],
    ['login', { email: 'no address', password: 'farmfern' }, 400],
    ['register', { email: 'fern@farm.example', password: 'other' }, 409],
    ['register', { email: 'new@farm.example' }, 400],
    ['register', { email: 'new@farm.example', password: 'abcd' }, 200],
    ['login', { email: 'new@farm.example', password: 'abcd' }, 200],
    ['register', { userName: 'nobody', password: 'abcd' }, 401],
    ['register', { deviceId: 'phone-1' }, 200],
    ['login', { pin: 'unknown' }, 401],
    ['register', { accessToken: 'token', facebookId: '1' }, 503],
  ];
  for (const [method, credential, status, userId] of cases) {
    const reply = await ask<UserRecord>('POST', `/1/users/${method}`, credential);
    expect([reply.status, JSON.stringify(credential)]).toEqual([status, JSON.stringify(credential)]);
    if (userId) expect(reply.body.userId).toBe(userId);
  }
});

test('a forgotten password ends in a link that works once', async () => {
  const ask = world('password');
  await ask('POST', '/1/users/password', { email: 'fern@farm.example' });
  const { body: mails } = await ask<{ text: string }[]>('GET', '/local/mails');
  const pin = mails[0]?.text.split('pin=')[1];
  expect((await ask('POST', '/1/users/login', { pin })).status).toBe(200);
  expect((await ask('POST', '/1/users/login', { pin })).status).toBe(401);
});

test('a message reaches the other player, again after an answer that broke off, and no one else', async () => {
  const ask = world('messages');
  const { body: moss } = await ask<{ user: UserRecord }>('GET', '/1/me?device=1', undefined, 'moss');
  const poll = (mark = '') =>
    ask<TubeMessage[]>('GET', `/1/tubes/${moss.user.tubeId}${mark}`, undefined, 'moss');
  const waiting = poll();
  await ask('POST', `/1/imsgs/${moss.user.userId}`, { text: 'Hello', type: 101 }, 'fern');
  const [first] = (await waiting).body;
  expect(first?.msg?.text).toBe('Hello');

  await ask('POST', '/local/fail', { path: '/1/tubes/', status: 0 });
  const broken = poll().catch(() => 'broken');
  await ask('POST', `/1/imsgs/${moss.user.userId}`, { text: 'Are you there?', type: 101 }, 'fern');
  expect(await broken).toBe('broken');
  expect((await poll()).body.map(({ msg }) => msg?.text)).toEqual(['Are you there?']);

  const elsewhere = world('elsewhere');
  expect((await elsewhere('GET', `/1/tubes/${moss.user.tubeId}`, undefined, 'moss')).status).toBe(409);
});

test('what nobody answers for is a 404 that a client can read', async () => {
  const ask = world('unknown');
  expect(await ask('GET', '/fynapi/1/nothing')).toMatchObject({ status: 404, body: { status: 404 } });
  await ask('POST', '/local/fail', { path: '/1/gameconfigs', status: 503, body: { msg: 'closed' } });
  expect(await ask('GET', '/1/gameconfigs')).toEqual({ status: 503, body: { msg: 'closed' } });
  expect((await ask('GET', '/1/gameconfigs')).status).toBe(200);
});
