/*
 * Lets a client listen on its session's channel by GET; a POST stores its token and app, or on
 * unload closes the channel.
 */
import { bodyFields, currentSession, HttpError, network, text } from '../server/router.ts';
import { renewedFrom } from './sessions.ts';

/** The endpoints for the devices' message channels. */

network.on('GET', '/1/tubes/:tubeId', (call) => {
  const { world, params, query, response, request } = call;
  const session =
    renewedFrom(world, request.headers['api-key']?.toString(), params.tubeId) ?? currentSession(call);
  const { tubeId, apiKey } = session;
  // An outdated path gets the current pair in the error, before `present` is touched.
  if (params.tubeId !== tubeId) throw new HttpError(409, 'The device has a new channel.', { tubeId, apiKey });
  session.present = true;
  // The close only stamps the time; `present` stays true here.
  response.on('close', () => {
    session.seen = world.now();
  });
  return session.channel.listen(Number(query.get('la') ?? 0), response);
});

network.on('POST', '/1/tubes/:tubeId', (call) => {
  const session = currentSession(call);
  const { unload, token, app } = bodyFields(call);
  if (!unload) Object.assign(session, { token: text(token), app: text(app) });
  else {
    session.present = false;
    session.channel.close();
  }
  return {};
});
