import type { TubeMessage } from '../../src/vod/records.ts';
import { bodyFields, currentPlayer, found, HttpError, network, text } from '../server/router.ts';
import { newId } from '../server/values.ts';
import { ignores } from './friends.ts';
import { type Player, players } from './player.ts';
import { send } from './sessions.ts';

/** Messages between players. */

/** The message type of text written by a player. */
export const TYPED = 101;

network.on('POST', '/1/imsgs/:id', (call) => writeTo(currentPlayer(call), call.params.id, bodyFields(call)));

/** Sends a message to a player. If they ignore the sender, they do not receive it, and the sender is not told. */
export function writeTo(player: Player, id: string, letter: Record<string, unknown>): TubeMessage {
  const { world } = player;
  const target = found(players(world).get(id));
  const { text: words, type = TYPED, _echo } = letter;
  if (!text(words).trim()) throw new HttpError(400, 'The message is empty.');
  const msg = { text: text(words), type: Number(type) };
  const message = { msgId: newId(), userId: player.userId, targetId: target.userId, msg };
  if (!ignores(target, player)) send(target, message);
  return _echo ? send(player, message) : { ...message, created: world.date() };
}
