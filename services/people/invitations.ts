import { sendEmailOrSms } from '../server/notes.ts';
import {
  bodyFields,
  currentPlayer,
  fields,
  found,
  HttpError,
  network,
  Redirect,
  readCookie,
  text,
} from '../server/router.ts';
import { newId, remember } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';
import { type Credential, credential, findAccount, signUpListeners } from './account.ts';
import { befriend } from './friends.ts';
import { addPlayer, type Player, players } from './player.ts';
import { openSession, send, userRecord } from './sessions.ts';

/** Ways to bring others into the game: codes, links with a token, and short links. */

/** Opens a game. An invitation that was sent to an address also signs in the owner of that address. */
export interface Invitation {
  game: string;
  data: unknown;
  to?: Credential;
}

export const invitations = stateOf((_: World) => new Map<string, Invitation>());
/** The senders of invitation links, by the token in the link. */
const tokens = stateOf((_: World) => new Map<string, { from: string; until: number }>());
const links = stateOf((_: World) => new Map<string, string>());

/** A code that was sent to an address proves access to the messages there, so it signs in the owner. */
network.on('GET', '/1/icodes/:code', ({ world, params }) => {
  const invitation = invitations(world).get(params.code);
  if (!invitation) throw new HttpError(404, 'Sorry, the invite has expired.');
  const { to, ...shown } = invitation;
  if (!to) return shown;
  const player = findAccount(world, to) ?? addPlayer(world, { [to[0]]: to[1] });
  return { ...shown, user: userRecord(openSession(player)) };
});

/** Invites the person named in the request. With "silent", it only returns the code, and the player passes it on. */
network.on('POST', '/1/icodes', (call) => {
  const { world } = call;
  const { userId } = currentPlayer(call);
  const given = bodyFields(call);
  const game = text(given.game);
  const invitation = { game, data: given.data };
  const code = remember(invitations(world), invitation, newId().slice(0, 8));
  if (call.query.has('silent')) return code;
  const named = credential(given);
  if (!named) throw new HttpError(400, 'The recipient is missing.');
  const friend = findAccount(world, named);
  const data = { ...fields(given.data), game, pin: code };
  if (friend) send(friend, { userId, system: { inviteUrl: `/fyn5/?icode=${code}`, title: game, data } });
  else if (named[0] === 'userId' || named[0] === 'userName') throw new HttpError(404, 'Not found');
  else {
    // The sender receives the code above, but never this one, because it signs in the recipient.
    const personal = remember(invitations(world), { ...invitation, to: named });
    sendEmailOrSms(world, named[1], `Come and play: /fyn5/?icode=${personal}`);
  }
  return code;
});

/** These invitations contain only hashes of addresses, so the local services cannot send them. */
network.on('POST', '/1/invites/:owner', () => ({}));

network.on('POST', '/token/', (call) => {
  const { token, expiry } = bodyFields(call);
  const until = call.world.now() + Number(expiry ?? 0) * 1000;
  return {
    token: remember(tokens(call.world), { from: currentPlayer(call).userId, until }, text(token) || newId()),
  };
});

/** A player who opens a friend's link becomes a friend of that player. Returns false if the link has expired. */
export function redeemLink(player: Player, code: string): boolean {
  const { world } = player;
  const token = tokens(world).get(code);
  if (!token || token.until < world.now()) return false;
  const friend = found(players(world).get(token.from));
  if (friend !== player) befriend(player, friend);
  return true;
}

/** In browsers, the root URL stores the token until the sign-up. It is valid for one new player only. */
signUpListeners.push((made, { request, response }) => {
  redeemLink(made, readCookie(request, 'invitation'));
  response.setHeader('Set-Cookie', 'invitation=; Path=/; Max-Age=0');
});

/** The phone app redeems links itself. */
network.on('GET', '/sa/api/:game/redeem/:token', (call) => {
  if (!redeemLink(currentPlayer(call), call.params.token))
    throw new HttpError(404, 'Sorry, the invite has expired.');
  return {};
});

network.on('POST', '/1/surl', (call) => {
  currentPlayer(call);
  const url = text(bodyFields(call).url);
  if (!/^https?:\/\//i.test(url) || !URL.canParse(url)) throw new HttpError(400, 'This is not a valid URL.');
  const code = remember(links(call.world), url, newId().slice(0, 8));
  // Behind a proxy, this server does not know the address that players see.
  return new URL(`/s/${code}`, url).href;
});
network.on('GET', '/s/:code', ({ world, params }) => new Redirect(found(links(world).get(params.code))));
