/*
 * Registers the routes through which players sign in, sign up and change their account details.
 * The ways of signing in meet in `signIn`, which finds or creates a player and then opens a
 * session for it. Proof that travels outside a session, such as a sign-in link, a portal code or
 * the confirmation of an address, is a ticket that one route creates and another redeems for the
 * same purpose. Accounts are looked up by a normalized `Credential`, so `credential` and
 * `findAccount` must agree on its lowercase form.
 */
import { unreachable } from '../outside/outside.ts';
import { sendEmailOrSms } from '../server/notes.ts';
import {
  bodyFields,
  type Call,
  currentPlayer,
  currentSession,
  HttpError,
  network,
  requireOwner,
  text,
} from '../server/router.ts';
import { newId, newPin } from '../server/values.ts';
import type { World } from '../server/world.ts';
import { EMAIL, hash, matches, PHONE } from './credentials.ts';
import { addPlayer, findPlayer, type Player } from './player.ts';
import { endSession, openSession, sessionsOf, userRecord } from './sessions.ts';
import { createTicket, openTickets, redeem, type Ticket, withdraw } from './tickets.ts';
import { zelvIdOf } from './zelv.ts';

/** Sign-in, sign-up, and the details of an account. */

const EMAIL_FORMAT = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;
/**
 * The order matters: `credential` uses the first of these fields that is filled in. A body with
 * both a phone number and an email address is looked up by the phone number.
 */
const ID_FIELDS = ['userId', 'phonenumber', 'userName', 'email'] as const;
/** Accounts of external providers. */
const EXTERNAL_ACCOUNTS = ['kikId', 'tangoId', 'accessToken'];

/** Called after each sign-up. */
export const signUpListeners: ((made: Player, call: Call) => void)[] = [];

/** Identifies an account, for example by its email address. */
export type Credential = [field: (typeof ID_FIELDS)[number], value: string];

network.on('GET', '/1/me', (call) => {
  const session = currentSession(call);
  // Undoes the effect of a logout on the `present` flag, because the logout route clears only this
  // flag and does not end the session.
  Object.assign(session, { seen: call.world.now(), present: true });
  const { apiKey, app, token } = session;
  return { user: userRecord(session), device: { apiKey, app, token } };
});

network.on('POST', '/1/users/login', (call) => signIn(call, false));
network.on('POST', '/1/users/register', (call) => signIn(call, true));
network.on('POST', '/1/users/logout', (call) => {
  currentSession(call).present = false;
  return {};
});
/** Ends the session. Its API key becomes invalid. */
network.on('DELETE', '/1/devices/:tubeId', (call) => {
  endSession(currentSession(call));
  return {};
});

/** Sends a link that signs in the player who has forgotten their password. */
network.on('POST', '/1/users/password', (call) => {
  const { world } = call;
  const named = credential(bodyFields(call));
  if (!named) throw new HttpError(400, 'Please enter a valid email.');
  const player = findAccount(world, named);
  // The message goes to the address stored in the account. Someone who enters a user name or user
  // ID is reached by email, so an account without an email address gets the 404 below even though
  // it exists.
  const to = named[0] === 'phonenumber' ? player?.phonenumber : player?.email;
  if (!player || !to) throw new HttpError(404, 'No account has this address.');
  const pin = createTicket(world, { purpose: 'sign-in', player });
  sendEmailOrSms(world, to, `Sign in with this link: /fyn5/?pin=${pin}`);
  return {};
});

network.on('PUT', '/1/users/:owner/:detail', (call) => {
  const player = requireOwner(call);
  const value = text(call.body);
  const { detail } = call.params;
  if (detail === 'password') setPassword(call, value);
  else if (detail === 'email' || detail === 'phonenumber') setContact(call.world, player, detail, value);
  else if (detail === 'promo') player.promo = value;
  else throw unreachable();
  return userRecord(currentSession(call));
});
// Changes nothing: after the owner check, the client gets its record back as it stands.
network.on('DELETE', '/1/users/:owner/facebookId', (call) => {
  requireOwner(call);
  return userRecord(currentSession(call));
});

/** Creates the player's account on the maker's portal, or links an existing one. */
network.on('POST', '/1/users/:owner', async (call) => {
  const player = requireOwner(call);
  const { userName, password, create } = bodyFields(call);
  const name = text(userName).trim();
  // `findAccount` expects a lowercase value, while `name` keeps its capitals for storage. "Fern"
  // is thus looked up as "fern", but saved as "Fern".
  const holder = name ? findAccount(call.world, ['userName', name.toLowerCase()]) : undefined;
  if (!create && !holder) throw new HttpError(404, 'No account has this name.');
  if (!create && !(await matches(text(password), holder?.password))) {
    throw new HttpError(401, 'Name and password do not match.');
  }
  // Linking works only with the player's own name. When linking, the password has been checked by
  // now, so a wrong one gives 401 before this conflict can show.
  if (holder && holder !== player) throw new HttpError(409, 'This name belongs to another account.');
  if (name && create) {
    player.userName = name;
    player.password ??= hash(text(password));
  }
  // An ID that exists is kept, so repeating the request does not change it.
  player.zelvId ??= zelvIdOf(player);
  return userRecord(currentSession(call));
});

/** Creates a single-use code that carries the session over to the portal and back. */
network.on('POST', '/1/zelv', (call) => {
  const player = currentPlayer(call);
  return { _id: createTicket(call.world, { purpose: 'portal', player }), zelvId: player.zelvId };
});
network.on('GET', '/1/zelv/:code', ({ world, params }) => byTicket(world, 'portal', params.code).userId);

/** Returns contact details that the player has entered but not confirmed yet. */
network.on('GET', '/1/userupdates/me', (call) =>
  Object.assign(
    {},
    ...openTickets(currentPlayer(call)).map(({ email, phonenumber }) =>
      email ? { email } : { phonenumber },
    ),
  ),
);
network.on('POST', '/1/updates/:pin', ({ world, params }) => {
  const ticket = redeem(world, 'confirm', params.pin);
  if (!ticket) throw new HttpError(404, 'This link has been used or has expired.');
  const { player, email, phonenumber } = ticket;
  // The new address replaces the old one only here. The flags are combined bit by bit, so that
  // confirming one contact keeps the other: a verified phone number (1) plus an email address (2)
  // gives 3.
  if (email) Object.assign(player, { email, verified: player.verified | EMAIL });
  if (phonenumber) Object.assign(player, { phonenumber, verified: player.verified | PHONE });
  return {};
});

/** Every sign-in opens a new session. */
async function signIn(call: Call, register: boolean): Promise<object> {
  const { world } = call;
  const given = bodyFields(call);
  // Must come first, so that a request with an external account is turned down even if it also
  // contains a PIN or a device ID.
  if (EXTERNAL_ACCOUNTS.some((field) => given[field])) throw unreachable();
  const enter = (player: Player): object => userRecord(openSession(player));
  if (given.pin) return enter(byTicket(world, 'sign-in', text(given.pin), 401));
  if (given.zelv) return enter(byTicket(world, 'portal', text(given.zelv)));
  // Ignores `register`: an unknown device gets a new account even through the login route. This
  // path neither runs the sign-up listeners nor sets `isNew`.
  if (given.deviceId) return enter(byDevice(world, text(given.deviceId)));
  const named = credential(given);
  const password = text(given.password);
  if (!named || !password) throw new HttpError(400, 'Please enter an address and a password.');
  const player = findAccount(world, named);
  // Registering again with the right password simply signs in. An account without a password, such
  // as one made for a device, never matches here.
  if (player && (await matches(password, player.password))) return enter(player);
  const [field, value] = named;
  // An unknown address and a wrong password give the same answer at login. A user name or user ID
  // cannot start an account, because `setContact` needs an address to which it can send a code.
  if (!register || field === 'userName' || field === 'userId') {
    throw new HttpError(401, 'Address and password do not match.');
  }
  if (player) throw new HttpError(409, 'There is an account with this address already.');
  const made = addPlayer(world, { password: hash(password), promo: text(given.promo) || undefined });
  setContact(world, made, field, value);
  // The listeners run once the contact is set, but before the session opens and the response is
  // sent, so they can still set headers such as cookies.
  for (const listener of signUpListeners) listener(made, call);
  return { ...enter(made), isNew: 1 };
}

export function credential(given: Record<string, unknown>): Credential | undefined {
  const field = ID_FIELDS.find((name) => given[name]);
  const value = field && text(given[field]).trim().toLowerCase();
  return value && (field !== 'email' || EMAIL_FORMAT.test(value)) ? [field, value] : undefined;
}

/**
 * Only the stored side is lowercased here, so callers must pass a lowercase value. A player
 * without this field never matches.
 */
export const findAccount = (world: World, [field, value]: Credential): Player | undefined =>
  findPlayer(world, (player) => player[field]?.toLowerCase() === value);

function byTicket(world: World, purpose: Ticket['purpose'], code: string, status = 404): Player {
  const ticket = redeem(world, purpose, code);
  if (!ticket) throw new HttpError(status, 'This link has been used or has expired.');
  return ticket.player;
}

const byDevice = (world: World, deviceId: string): Player =>
  findPlayer(world, (player) => player.deviceId === deviceId) ?? addPlayer(world, { deviceId });

/** Sets a new password and signs the player out on all other devices. */
function setPassword(call: Call, value: string): void {
  if (!value) throw new HttpError(400, 'Please enter a password.');
  const session = currentSession(call);
  // Stores the promise of the hash without waiting for it. `matches` awaits it, so a sign-in that
  // follows at once still compares with the new password.
  session.player.password = hash(value);
  for (const other of sessionsOf(session.player)) if (other !== session) endSession(other);
}

/** Sets an email address or phone number. The first one takes effect immediately, a later one once it is confirmed. */
export function setContact(
  world: World,
  player: Player,
  field: 'email' | 'phonenumber',
  typed: string,
): void {
  const value = typed.trim().toLowerCase();
  // Phone numbers are digits only, at least seven of them: "5550100" passes, whereas "+5550100"
  // and "555 0100" do not.
  if (!(field === 'email' ? EMAIL_FORMAT : /^\d{7,}$/).test(value))
    throw new HttpError(400, 'This is not a valid address.');
  const holder = findAccount(world, [field, value]);
  // Players may enter their own address again, which sends them a new code.
  if (holder && holder !== player) throw new HttpError(409, 'There is an account with this address already.');
  player[field] ??= value;
  // Has to precede `createTicket`, so that it cannot affect the new ticket.
  withdraw(player, field);
  const code = field === 'email' ? newId() : newPin();
  // The ticket carries the value itself. That is how the confirming route knows what to store when
  // the address was not the player's first.
  createTicket(world, { purpose: 'confirm', player, [field]: value }, code);
  sendEmailOrSms(
    world,
    value,
    field === 'email' ? `Confirm your address: /fyn5/?upin=${code}` : `Your PIN is ${code}.`,
  );
}
