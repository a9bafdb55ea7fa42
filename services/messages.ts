import { found, me, on, Refusal, record, text } from './router.ts';
import { newId } from './values.ts';

/** What players write to each other. */

const TYPED = 101;

/** Whom the other one does not want to hear learns nothing of it. */
on('POST', '/1/imsgs/*', (call) => {
  const { world, parts } = call;
  const player = me(call);
  const target = found(world.players.get(parts[0] ?? ''));
  const { text: words, type = TYPED, _echo } = record(call);
  if (!text(words).trim()) throw new Refusal(400, 'There is nothing to send.');
  const msg = { text: text(words), type: Number(type) };
  const message = { msgId: newId(), userId: player.userId, targetId: target.userId, msg };
  if (!target.ignores.includes(player.userId)) world.send(target, message);
  return _echo ? world.send(player, message) : { ...message, created: world.date() };
});
