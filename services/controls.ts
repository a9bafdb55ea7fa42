import type { TubeMessage } from '../src/vod/records.ts';
import { newId } from './player.ts';
import { on, Refusal, record, text } from './router.ts';
import { send } from './tube.ts';

/** What tests may do to a world. `reset` is the plug-in's own: it replaces the world. */

on('POST', '/local/clock', (call) => {
  call.world.ahead += Number(record(call).advance ?? 0);
  return { now: call.world.now() };
});

on('POST', '/local/message', (call) => {
  const { to, message } = record(call);
  const player = call.world.byKey(text(to));
  if (!player || typeof message !== 'object') throw new Refusal(400, 'Name a player by key, and a message.');
  return send(call.world, player, message as Partial<TubeMessage>);
});

/** Gives a player another key and channel, as a sign-in elsewhere may. The old channel leads there once more. */
on('POST', '/local/rekey', (call) => {
  const player = call.world.byKey(text(record(call).to));
  if (!player) throw new Refusal(400, 'Name a player by key.');
  const { tubeId, apiKey } = player;
  Object.assign(player, { tubeId: newId(), apiKey: newId(), former: { tubeId, apiKey } });
  call.world.polls.get(tubeId)?.answer([]);
  return {};
});

/** Status 0 breaks the answer off in the middle. */
on('POST', '/local/fail', (call) => {
  const { path, status, body, times, delay } = record(call);
  call.world.failures.push({
    path: text(path),
    status: Number(status ?? 500),
    body,
    times: Number(times ?? 1),
    delay: Number(delay ?? 0),
  });
  return {};
});

on('GET', '/local/mails', ({ world }) => world.mails);
on('GET', '/local/bugs', ({ world }) => world.bugs);
