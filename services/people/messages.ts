import { found, me, network, Refusal, record, text } from '../ground/router.ts';
import { newId } from '../ground/values.ts';
import { ignores } from './friends.ts';
import { players } from './player.ts';
import { send } from './sessions.ts';

/** What players write to each other. */

const TYPED = 101;

/** Whom the other one does not want to hear learns nothing of it. */
network.on('POST', '/1/imsgs/:id', (call) => {
  const { world, params } = call;
  const player = me(call);
  const target = found(players(world).get(params.id));
  const { text: words, type = TYPED, _echo } = record(call);
  if (!text(words).trim()) throw new Refusal(400, 'There is nothing to send.');
  const msg = { text: text(words), type: Number(type) };
  const message = { msgId: newId(), userId: player.userId, targetId: target.userId, msg };
  if (!ignores(target, player)) send(target, message);
  return _echo ? send(player, message) : { ...message, created: world.date() };
});
