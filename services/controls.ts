import type { TubeMessage } from '../src/vod/records.ts';
import type { Player } from './player.ts';
import { type Call, fields, on, Refusal, record, text } from './router.ts';
import { newId } from './values.ts';

/** What tests may do to a world. `/local/reset` is the plug-in's own: it replaces the world. */

on('POST', '/local/clock', (call) => {
  const advance = record(call).advance;
  if (typeof advance !== 'number') throw new Refusal(400, 'Tell by how many milliseconds to advance.');
  call.world.ahead += advance;
  return { now: call.world.now() };
});

on('POST', '/local/message', (call) => {
  const message: Partial<TubeMessage> = fields(record(call).message);
  return call.world.send(addressee(call), message);
});

/** Changes what a player cannot change alone, such as the credits. */
on('POST', '/local/player', (call) => {
  const player = addressee(call);
  for (const [field, value] of Object.entries(record(call))) {
    if (['points', 'verified', 'created', 'isMod'].includes(field)) Object.assign(player, { [field]: value });
  }
  return {};
});

/** Gives a player another key and channel, as a sign-in elsewhere may. The old channel leads there once more. */
on('POST', '/local/rekey', (call) => {
  const player = addressee(call);
  const { tubeId, apiKey } = player;
  Object.assign(player, { tubeId: newId(), apiKey: newId(), former: { tubeId, apiKey } });
  player.channel.close();
  return {};
});

/** Status 0 breaks the answer off in the middle, and 200 without a body only makes it wait. */
on('POST', '/local/fail', (call) => {
  const { path, status, body, times, delay } = record(call);
  if (!text(path)) throw new Refusal(400, 'Name a path, or a part of one.');
  call.world.failures.push({
    path: text(path),
    status: Number(status ?? 500),
    body,
    times: Number(times ?? 1),
    delay: Number(delay ?? 0),
  });
  return {};
});

on('GET', '/local/mails', ({ world }) => world.notes.mails);
on('GET', '/local/bugs', ({ world }) => world.notes.bugs);
on('GET', '/local/reports', ({ world }) => world.notes.reports);

function addressee(call: Call): Player {
  const player = call.world.byKey(text(record(call).to));
  if (!player) throw new Refusal(400, 'Name a player by key.');
  return player;
}
