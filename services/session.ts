import { hash, matches, newId, newPlayer, type Player, userRecord } from './player.ts';
import { type Call, me, on, Refusal, record, text } from './router.ts';
import type { World } from './world.ts';

/** Who is asking: sign-in, sign-up and the account's own details. */

const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;
const SHORTEST_PASSWORD = 4;
/** Accounts that outside parties vouch for: nobody can ask them here. */
const OUTSIDE = ['kikId', 'tangoId', 'accessToken', 'zelv'];

on('GET', '/1/me', (call) => {
  const player = me(call);
  player.seen = call.world.now();
  const { apiKey, app, token } = player;
  return { user: userRecord(player), device: { apiKey, app, token } };
});

on('POST', '/1/users/login', (call) => signIn(call, false));
on('POST', '/1/users/register', (call) => signIn(call, true));

on('POST', '/1/users/logout', ({ world, player }) => {
  if (player) player.seen = world.now();
  return {};
});

on('POST', '/1/users/password', (call) => {
  const player = byCredential(call.world, record(call));
  if (player === 'none') throw new Refusal(400, 'Please enter a valid email.');
  if (!player) throw new Refusal(404, 'We do not know this address.');
  const pin = newId();
  call.world.pins.set(pin, player.userId);
  call.world.mails.push({ to: player.email ?? '', text: `Sign in with this link: /fyn5/?pin=${pin}` });
  return {};
});

on('DELETE', '/1/devices/*', (call) => {
  const player = me(call);
  player.token = undefined;
  return {};
});

on('PUT', '/1/users/*/*', (call) => {
  const player = own(call);
  const value = text(call.body);
  const field = call.parts[1] ?? '';
  if (field === 'password') player.password = newPassword(value);
  else if (field === 'email') player.email = newAddress(call.world, player, value);
  else if (field === 'phonenumber') player.phonenumber = value;
  else if (field === 'promo') player.promo = value;
  else throw new Refusal(401, 'This account belongs to an outside party, which cannot be asked here.');
  return userRecord(player);
});

on('DELETE', '/1/users/*/facebookId', (call) => userRecord(own(call)));

/** Joins the account of the maker's portal to this one, or makes it. */
on('POST', '/1/users/*', (call) => {
  const player = own(call);
  player.zelvId ??= String(100_000 + call.world.players.size);
  return userRecord(player);
});

on('GET', '/1/icodes/*', ({ world, parts }) => {
  const code = world.icodes.get(parts[0] ?? '');
  if (!code) throw new Refusal(404, 'Sorry, the invite has expired.');
  return code;
});

on('POST', '/1/icodes', (call) => {
  me(call);
  const code = newId().slice(0, 8);
  call.world.icodes.set(code, record(call));
  return code;
});

on('GET', '/1/zelv/*', () => {
  throw new Refusal(404, 'The portal cannot be asked here.');
});
on('POST', '/1/zelv', (call) => ({ _id: newId(), zelvId: me(call).zelvId }));

/** The player whom a path names, when that is who asks. */
export function own(call: Call): Player {
  const player = me(call);
  if (call.parts[0] !== player.userId) throw new Refusal(403, 'This belongs to somebody else.');
  return player;
}

function signIn(call: Call, register: boolean): object {
  const { world } = call;
  const given = record(call);
  if (OUTSIDE.some((field) => given[field])) {
    throw new Refusal(401, 'This sign-in belongs to an outside party, which cannot be asked here.');
  }
  if (given.pin) return byPin(world, text(given.pin));
  if (given.deviceId) return byDevice(world, text(given.deviceId));
  const found = byCredential(world, given);
  const password = text(given.password);
  if (found === 'none' || !password) throw new Refusal(400, 'Please enter an address and a password.');
  if (found && matches(password, found.password)) return userRecord(found);
  if (found && register && !given.userName)
    throw new Refusal(409, 'There is an account with this address already.');
  if (found || !register || given.userName || given.userId)
    throw new Refusal(401, 'Address and password do not match.');
  const { email, phonenumber, promo } = given;
  const known = {
    email: email ? text(email).toLowerCase() : undefined,
    phonenumber: phonenumber ? text(phonenumber) : undefined,
    promo: promo ? text(promo) : undefined,
    password: newPassword(password),
  };
  return { ...userRecord(world.add(newPlayer(world.now(), known))), isNew: 1 };
}

/** The player whom a credential names; "none" when it names nobody at all. */
function byCredential(world: World, given: Record<string, unknown>): Player | undefined | 'none' {
  for (const field of ['userId', 'phonenumber', 'userName', 'email'] as const) {
    const value = text(given[field]).toLowerCase();
    if (field === 'email' && value && !EMAIL.test(value)) return 'none';
    if (value) return world.find((player) => player[field]?.toLowerCase() === value);
  }
  return 'none';
}

function byPin(world: World, pin: string): object {
  const player = world.players.get(world.pins.get(pin) ?? '');
  if (!player) throw new Refusal(401, 'This link has been used or has expired.');
  world.pins.delete(pin);
  return userRecord(player);
}

function byDevice(world: World, deviceId: string): object {
  const known = world.find((player) => player.deviceId === deviceId);
  return userRecord(known ?? world.add(newPlayer(world.now(), { deviceId })));
}

function newPassword(password: string): string {
  if (password.length < SHORTEST_PASSWORD) throw new Refusal(400, 'This password is too short.');
  return hash(password);
}

function newAddress(world: World, player: Player, email: string): string {
  if (!EMAIL.test(email)) throw new Refusal(400, 'Please enter a valid email.');
  const owner = world.find((other) => other.email === email.toLowerCase());
  if (owner && owner !== player) throw new Refusal(409, 'There is an account with this address already.');
  return email.toLowerCase();
}
