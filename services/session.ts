/*
 * Registers the routes that turn a proof of identity into a player and change the details by which
 * a player is found. Both sign-in routes share signIn; credential normalises the name given and
 * owner looks it up in the world. Tickets kept by the world link separate requests: one route
 * issues a code, another redeems it. Contact changes go through setContact, which mails such a
 * code for the updates route.
 */
import { unreachable } from './outside.ts';
import { EMAIL, hash, matches, newPlayer, PHONE, type Player, userRecord } from './player.ts';
import { type Call, me, on, own, Refusal, record, text } from './router.ts';
import { newId } from './values.ts';
import type { World } from './world.ts';

/** Who is asking: sign-in, sign-up and the account's own details. */

const ADDRESS = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;
/**
 * The order decides: credential takes the first of these that a request fills in.
 */
const NAMES = ['userId', 'phonenumber', 'userName', 'email'] as const;
/** Accounts that outside parties vouch for. */
const OUTSIDE = ['kikId', 'tangoId', 'accessToken'];

/** What names an account, such as its e-mail address. */
export type Credential = [field: (typeof NAMES)[number], value: string];

on('GET', '/1/me', (call) => {
  const player = me(call);
  Object.assign(player, { seen: call.world.now(), present: true });
  const { apiKey, app, token } = player;
  return { user: userRecord(player), device: { apiKey, app, token } };
});

on('POST', '/1/users/login', (call) => signIn(call, false));
on('POST', '/1/users/register', (call) => signIn(call, true));
on('POST', '/1/users/logout', (call) => {
  me(call).present = false;
  return {};
});
on('DELETE', '/1/devices/*', (call) => {
  const player = me(call);
  Object.assign(player, { token: undefined, present: false });
  player.channel.close();
  return {};
});

/** A forgotten password ends in a letter with a link that signs in. */
on('POST', '/1/users/password', (call) => {
  const { world } = call;
  const named = credential(record(call));
  if (!named) throw new Refusal(400, 'Please enter a valid email.');
  const player = owner(world, named);
  // A player named by phone number gets the link there; one named by userId, userName or email
  // gets it by email.
  const to = named[0] === 'phonenumber' ? player?.phonenumber : player?.email;
  if (!player || !to) throw new Refusal(404, 'We do not know this address.');
  const pin = world.issue({ purpose: 'sign-in', player });
  world.note('mails', { to, text: `Sign in with this link: /fyn5/?pin=${pin}` });
  return {};
});

on('PUT', '/1/users/*/*', (call) => {
  const player = own(call);
  const value = text(call.body);
  const field = call.parts[1];
  if (field === 'password') {
    if (!value) throw new Refusal(400, 'Please enter a password.');
    player.password = hash(value);
  } else if (field === 'email' || field === 'phonenumber') setContact(call.world, player, field, value);
  else if (field === 'promo') player.promo = value;
  else throw unreachable();
  return userRecord(player);
});
on('DELETE', '/1/users/*/facebookId', (call) => userRecord(own(call)));

/** Makes the player's account on the maker's portal, or joins one that exists to this player. */
on('POST', '/1/users/*', async (call) => {
  const player = own(call);
  const { userName, password, create } = record(call);
  const name = text(userName).trim();
  const holder = name ? owner(call.world, ['userName', name.toLowerCase()]) : undefined;
  if (!create && !holder) throw new Refusal(404, 'We do not know this name.');
  if (!create && !(await matches(text(password), holder?.password))) {
    throw new Refusal(401, 'Name and password do not match.');
  }
  if (holder && holder !== player) throw new Refusal(409, 'This name belongs to another account.');
  if (name && create) {
    player.userName = name;
    player.password ??= hash(text(password));
  }
  // Twelve hex digits are 48 bits, which a number holds exactly; an ID that begins with
  // 0000000000ff gives 255. An existing zelvId stays.
  player.zelvId ??= String(Number.parseInt(player.userId.slice(0, 12), 16));
  return userRecord(player);
});

/** A session on the portal, for the way there and back. */
on('POST', '/1/zelv', (call) => {
  const player = me(call);
  return { _id: call.world.issue({ purpose: 'portal', player }), zelvId: player.zelvId };
});
on('GET', '/1/zelv/*', ({ world, parts }) => byTicket(world, 'portal', parts[0]).userId);

/** What the player has entered, but not proved yet. */
on('GET', '/1/userupdates/me', (call) => {
  const player = me(call);
  // Tickets past their time are skipped. setContact leaves at most one per field, so the merge
  // yields the latest email and the latest number, or an empty object.
  const open = [...call.world.tickets.values()].filter(
    (ticket) => ticket.purpose === 'confirm' && ticket.player === player && ticket.until > call.world.now(),
  );
  return Object.assign({}, ...open.map(({ email, phonenumber }) => (email ? { email } : { phonenumber })));
});
on('POST', '/1/updates/*', ({ world, parts }) => {
  const ticket = world.redeem('confirm', parts[0] ?? '');
  if (!ticket) throw new Refusal(404, 'This link has been used or has expired.');
  const { player, email, phonenumber } = ticket;
  // The verified field holds flags, so adding EMAIL keeps a PHONE that was proved earlier. Here
  // the new address replaces the old one.
  if (email) Object.assign(player, { email, verified: player.verified | EMAIL });
  if (phonenumber) Object.assign(player, { phonenumber, verified: player.verified | PHONE });
  return {};
});

/**
 * Tries the proofs in a fixed order: a pin, a portal ticket, a device ID, and then an address with
 * its password. The first one given decides, even if the rest of the request would also sign in.
 */
async function signIn(call: Call, register: boolean): Promise<object> {
  const { world } = call;
  const given = record(call);
  if (OUTSIDE.some((field) => given[field])) throw unreachable();
  if (given.pin) return userRecord(byTicket(world, 'sign-in', text(given.pin), 401));
  if (given.zelv) return userRecord(byTicket(world, 'portal', text(given.zelv)));
  if (given.deviceId) return byDevice(world, text(given.deviceId));
  const named = credential(given);
  const password = text(given.password);
  if (!named || !password) throw new Refusal(400, 'Please enter an address and a password.');
  const player = owner(world, named);
  // Comes before the check of register, so signing up again with the right password simply signs
  // in.
  if (player && (await matches(password, player.password))) return userRecord(player);
  const [field, value] = named;
  // A new account needs an email or a phone number; an unknown userName or userId is refused here
  // even on sign-up.
  if (!register || field === 'userName' || field === 'userId') {
    throw new Refusal(401, 'Address and password do not match.');
  }
  if (player) throw new Refusal(409, 'There is an account with this address already.');
  const made = newPlayer(world.now(), { password: hash(password), promo: text(given.promo) || undefined });
  // Runs before world.add, so an address that is refused leaves no account behind.
  setContact(world, made, field, value);
  return { ...userRecord(world.add(made)), isNew: 1 };
}

export function credential(given: Record<string, unknown>): Credential | undefined {
  const field = NAMES.find((name) => given[name]);
  const value = field && text(given[field]).trim().toLowerCase();
  return value && (field !== 'email' || ADDRESS.test(value)) ? [field, value] : undefined;
}

/**
 * Lowers only the stored side, so the value must already be in lower case.
 */
export const owner = (world: World, [field, value]: Credential): Player | undefined =>
  world.find((player) => player[field]?.toLowerCase() === value);

function byTicket(world: World, purpose: 'sign-in' | 'portal', code = '', status = 404): Player {
  const ticket = world.redeem(purpose, code);
  if (!ticket) throw new Refusal(status, 'This link has been used or has expired.');
  return ticket.player;
}

/**
 * An unknown device gets an account at once, and the next request with the same ID finds it.
 */
function byDevice(world: World, deviceId: string): object {
  const known = world.find((player) => player.deviceId === deviceId);
  return userRecord(known ?? world.add(newPlayer(world.now(), { deviceId })));
}

/** The first address counts at once, a later one when a letter sent there has proved it. */
function setContact(world: World, player: Player, field: 'email' | 'phonenumber', typed: string): void {
  const value = typed.trim().toLowerCase();
  // A phone number is digits only and at least seven of them: 123456 is refused, 1234567 passes.
  if (!(field === 'email' ? ADDRESS : /^\d{7,}$/).test(value)) throw new Refusal(400, 'This is no address.');
  const holder = owner(world, [field, value]);
  if (holder && holder !== player) throw new Refusal(409, 'There is an account with this address already.');
  player[field] ??= value;
  // Earlier codes for the same field are dropped, so only the latest one counts; a ticket for the
  // other field stays.
  for (const [code, ticket] of world.tickets) {
    if (ticket.purpose === 'confirm' && ticket.player === player && ticket[field]) world.tickets.delete(code);
  }
  const code = field === 'email' ? newId() : newId().slice(0, 6);
  world.issue({ purpose: 'confirm', player, [field]: value }, code);
  const words = field === 'email' ? `Confirm your address: /fyn5/?upin=${code}` : `Your PIN is ${code}.`;
  world.note('mails', { to: value, text: words });
}
