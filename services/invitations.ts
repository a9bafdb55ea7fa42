import { befriend } from './friends.ts';
import { newPlayer, userRecord } from './player.ts';
import { fields, found, Moved, me, on, Refusal, record, text } from './router.ts';
import { credential, owner } from './session.ts';
import { newId, remember } from './values.ts';

/** Ways to bring others into the game: codes, links with a token, and short links. */

/** A code that was sent to an address proves that whoever has it reads the letters there. */
on('GET', '/1/icodes/*', ({ world, parts }) => {
  const invitation = world.icodes.get(parts[0] ?? '');
  if (!invitation) throw new Refusal(404, 'Sorry, the invite has expired.');
  const { to, ...shown } = invitation;
  if (!to) return shown;
  const player = owner(world, to) ?? world.add(newPlayer(world.now(), { [to[0]]: to[1] }));
  return { ...shown, user: userRecord(player) };
});

/** Invites whom the request names. With "silent", the player hands the code on himself. */
on('POST', '/1/icodes', (call) => {
  const { world } = call;
  const { userId } = me(call);
  const given = record(call);
  const game = text(given.game);
  const invitation = { game, data: given.data };
  const code = remember(world.icodes, invitation, newId().slice(0, 8));
  if (call.query.has('silent')) return code;
  const named = credential(given);
  if (!named) throw new Refusal(400, 'Please name somebody.');
  const friend = owner(world, named);
  const data = { ...fields(given.data), game, pin: code };
  if (friend)
    world.send(friend, { userId, system: { inviteUrl: `/fyn5/?icode=${code}`, title: game, data } });
  else if (named[0] === 'userId' || named[0] === 'userName') throw new Refusal(404, 'Not found');
  else {
    // The player learns the code above, but never the one that signs the other one in.
    const personal = remember(world.icodes, { ...invitation, to: named });
    world.note('mails', { to: named[1], text: `Come and play: /fyn5/?icode=${personal}` });
  }
  return code;
});

on('POST', '/token/', (call) => {
  const { token, expiry } = record(call);
  const until = call.world.now() + Number(expiry ?? 0) * 1000;
  return { token: remember(call.world.tokens, { from: me(call).userId, until }, text(token) || newId()) };
});

/** Whoever comes by a friend's link becomes that player's friend. */
on('GET', '/sa/api/*/redeem/*', (call) => {
  const player = me(call);
  const token = call.world.tokens.get(call.parts[1] ?? '');
  if (!token || token.until < call.world.now()) throw new Refusal(404, 'Sorry, the invite has expired.');
  const friend = found(call.world.players.get(token.from));
  if (friend !== player) befriend(call.world, player, friend);
  return {};
});

on('POST', '/1/surl', (call) => {
  me(call);
  const url = text(record(call).url);
  if (!/^https?:\/\//i.test(url)) throw new Refusal(400, 'This is no link.');
  const code = remember(call.world.links, url, newId().slice(0, 8));
  return `http://${call.request.headers.host}/s/${code}`;
});
on('GET', '/s/*', ({ world, parts }) => new Moved(found(world.links.get(parts[0] ?? ''))));
