/*
 * Tests how players gain, keep and lose access to an account: signing in and up, forgotten
 * passwords, address changes, invitations and sessions on several devices. Every test sends its
 * requests through the `ask` function of a separately named world. Codes that a player would
 * receive by email are read back from `/local/mails` and cut out of the text of the latest mail,
 * so the request that sends a mail has to finish before `lastMail` is called.
 */
import { expect, test } from 'vitest';
import type { UserRecord } from '../../src/vod/records.ts';
import { type Ask, serve, who, world } from '../testing.ts';

serve();

interface Mail {
  to: string;
  text: string;
}
/**
 * Gives undefined if the world has not sent a mail yet.
 */
const lastMail = async (ask: Ask): Promise<Mail | undefined> =>
  (await ask<Mail[]>('GET', '/local/mails')).body.at(-1);

test('each way to sign in returns a player or a specific error', async () => {
  const ask = world('sign-in');
  const { userId } = await who(ask, 'fern');
  const cases: [string, object, number, string?][] = [
    ['login', { email: 'Fern@farm.example', password: 'farmfern' }, 200, userId],
    ['login', { userId, password: 'farmfern' }, 200, userId],
    ['register', { userName: 'fern', password: 'farmfern' }, 200, userId],
    ['login', { email: 'fern@farm.example', password: 'wrong' }, 401],
    ['login', { email: 'nobody@farm.example', password: 'farmfern' }, 401],
    ['login', { email: 'no address', password: 'farmfern' }, 400],
    ['register', { email: 'fern@farm.example', password: 'other' }, 409],
    ['register', { email: 'new@farm.example' }, 400],
    ['register', { email: 'new@farm.example', password: 'abc' }, 200],
    ['login', { email: 'new@farm.example', password: 'abc' }, 200],
    ['register', { phonenumber: '15550100', password: 'abc' }, 200],
    ['register', { userName: 'nobody', password: 'abc' }, 401],
    ['register', { deviceId: 'phone-1' }, 200],
    ['login', { pin: 'unknown' }, 401],
    ['register', { zelv: 'unknown' }, 404],
    ['register', { accessToken: 'token', facebookId: '1' }, 503],
  ];
  for (const [method, credential, status, id] of cases) {
    const reply = await ask<UserRecord>('POST', `/1/users/${method}`, credential);
    // The credentials are compared along with the status only so that a failure shows which row it
    // belongs to.
    expect([JSON.stringify(credential), reply.status]).toEqual([JSON.stringify(credential), status]);
    if (id) expect(reply.body.userId).toBe(id);
  }
});

test.each([
  ['device', { deviceId: 'phone-1' }],
  ['email address', { email: 'twin@farm.example', password: 'abc' }],
])('two simultaneous sign-ups with the same %s create only one account', async (name, credential) => {
  const ask = world(`one ${name}`);
  const signUp = () => ask<UserRecord>('POST', '/1/users/register', credential);
  // Both requests are sent before either is answered. The second must find the account that the
  // first is creating, or wait for it, instead of adding another.
  const [first, second] = await Promise.all([signUp(), signUp()]);
  expect([first.status, second.status]).toEqual([200, 200]);
  expect(second.body.userId).toBe(first.body.userId);
});

test('the sign-in link for a forgotten password works once and expires after a day', async () => {
  const ask = world('password');
  const remind = async (): Promise<string | undefined> => {
    await ask('POST', '/1/users/password', { email: 'fern@farm.example' });
    // Takes everything after 'pin=' up to the end of the mail, or undefined if the mail has no
    // such code.
    return (await lastMail(ask))?.text.split('pin=')[1];
  };
  const pin = await remind();
  expect((await ask('POST', '/1/users/login', { pin })).status).toBe(200);
  // The first login has used up the code.
  expect((await ask('POST', '/1/users/login', { pin })).status).toBe(401);
  // A fresh code, never used, so that only its age can cause the 401 below. It is valid for 24
  // hours, and the clock moves by 25.
  const late = await remind();
  await ask('POST', '/local/clock', { advance: 25 * 3_600_000 });
  expect((await ask('POST', '/1/users/login', { pin: late })).status).toBe(401);
  expect((await ask('POST', '/1/users/password', { email: 'nobody@farm.example' })).status).toBe(404);
});

test('a new email address takes effect once it is confirmed', async () => {
  const ask = world('address');
  const { userId } = await who(ask, 'fern');
  const set = (email: string) => ask('PUT', `/1/users/${userId}/email`, email, 'fern');
  // This address already belongs to another player.
  expect((await set('moss@farm.example')).status).toBe(409);
  await set('new@farm.example');
  // Until the confirmation, the account keeps the old address, and the new one appears only among
  // the pending updates.
  expect((await who(ask, 'fern')).email).toBe('fern@farm.example');
  expect((await ask('GET', '/1/userupdates/me', undefined, 'fern')).body).toEqual({
    email: 'new@farm.example',
  });
  const code = (await lastMail(ask))?.text.split('upin=')[1];
  await ask('POST', `/1/updates/${code}`, {});
  expect(await who(ask, 'fern')).toMatchObject({ email: 'new@farm.example', verified: 2 });
  // Moss is signed in, but may not change the address of another player.
  expect((await ask('PUT', `/1/users/${userId}/email`, 'x@y.example', 'moss')).status).toBe(403);
});

test('the code in an invitation email signs in its recipient, the code shown to the sender does not', async () => {
  const ask = world('invitation');
  const invite = { email: 'pal@farm.example', game: 'fyn', data: { gameId: 'g' } };
  const { body: code } = await ask<string>('POST', '/1/icodes', invite, 'fern');
  const { body: seen } = await ask('GET', `/1/icodes/${code}`);
  // The exact comparison also proves that the response contains no user, and so no API key.
  expect(seen).toEqual({ game: 'fyn', data: { gameId: 'g' } });
  const mail = await lastMail(ask);
  const { body } = await ask<{ user: UserRecord }>('GET', `/1/icodes/${mail?.text.split('icode=')[1]}`);
  expect(body.user.email).toBe('pal@farm.example');
  // The key from the response works for further requests, so opening the mailed code has really
  // signed the recipient in.
  expect((await who(ask, body.user.apiKey ?? '')).email).toBe('pal@farm.example');
});

test('each device has its own session, which ends on sign-out or when the password changes', async () => {
  const ask = world('devices');
  const signIn = async (password = 'farmfern') =>
    (await ask<{ apiKey: string; tubeId: string }>('POST', '/1/users/login', { userName: 'fern', password }))
      .body;
  const status = async (key: string) => (await ask('GET', '/1/me', undefined, key)).status;
  const letters = async ({ apiKey, tubeId }: { apiKey: string; tubeId: string }) =>
    (await ask<{ msg: { text: string } }[]>('GET', `/1/tubes/${tubeId}`, undefined, apiKey)).body.map(
      ({ msg }) => msg.text,
    );
  const [phone, laptop] = [await signIn(), await signIn()];
  const { userId } = await who(ask, phone.apiKey);
  await ask('POST', `/1/imsgs/${userId}`, { text: 'To both' }, 'moss');
  // Each session has its own channel, so reading the message on the phone does not take it from
  // the laptop.
  expect([await letters(phone), await letters(laptop)]).toEqual([['To both'], ['To both']]);

  await ask('PUT', `/1/users/${userId}/password`, 'other', phone.apiKey);
  // The session that changed the password continues, and the other one ends.
  expect([await status(phone.apiKey), await status(laptop.apiKey)]).toEqual([200, 401]);
  await ask('DELETE', `/1/devices/${phone.tubeId}`, undefined, phone.apiKey);
  expect(await status(phone.apiKey)).toBe(401);
  // No device of fern is signed in now, so the message is kept and handed to the next session that
  // opens.
  await ask('POST', `/1/imsgs/${userId}`, { text: 'For later' }, 'moss');
  expect(await letters(await signIn('other'))).toEqual(['For later']);
  // The key of an initial player stays valid after a password change. This check comes last
  // because using the key opens a session, which would have received the message meant for the
  // next sign-in.
  expect(await status('fern')).toBe(200);
});
