/*
 * Ties the requests of a client to its player's channel: GET hands the open response to the
 * channel, and POST stores a token or, with `unload`, closes the channel.
 */
import { me, on, Refusal, record, text } from './router.ts';

/** The players' message channels. */

on('GET', '/1/tubes/*', (call) => {
  const { world, parts, query, response, apiKey } = call;
  // A former channel id with its former key finds its player here, so the refusal below can name
  // the current ones.
  const moved = world.find(({ former }) => former?.tubeId === parts[0] && former?.apiKey === apiKey);
  const player = moved ?? me(call);
  if (parts[0] !== player.tubeId) {
    throw new Refusal(409, 'The channel has moved.', { tubeId: player.tubeId, apiKey: player.apiKey });
  }
  player.present = true;
  response.on('close', () => {
    player.seen = world.now();
  });
  return player.channel.listen(Number(query.get('la') ?? 0), response);
});

on('POST', '/1/tubes/*', (call) => {
  const player = me(call);
  const { unload, token, app } = record(call);
  if (!unload) Object.assign(player, { token: text(token), app: text(app) });
  else {
    player.present = false;
    player.channel.close();
  }
  return {};
});
