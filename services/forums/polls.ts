/*
 * Keeps one poll per thread and lets players create it, read it and vote. Votes are stored as user
 * IDs under each option, and the counts are worked out from these lists when the poll is read.
 */
import { game } from '../game/service.ts';
import { bodyFields, currentPlayer, found, HttpError, text } from '../server/router.ts';
import { DAY, seconds } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';
import { refuseBanned, writePost } from './forums.ts';

/** Polls, each of which belongs to a thread in the forums. */

interface Poll {
  /**
   * In seconds, so it must be multiplied by 1000 before it is compared with the world's time.
   */
  endDate: number;
  options: { item: string; voters: string[] }[];
}

/** By the ID of the thread. */
export const polls = stateOf((_: World) => new Map<string, Poll>());

game.on('PUT', '/1/forum/subject/:thread', (call) => {
  refuseBanned(currentPlayer(call));
  const { options, days } = bodyFields(call);
  // Blank options are dropped before counting, so two texts and a blank make a valid poll of two.
  // Anything but a list counts as no options.
  const texts = (Array.isArray(options) ? options : []).map((option) => text(option).trim()).filter(Boolean);
  if (texts.length < 2 || texts.length > 5) throw new HttpError(400, 'A poll needs two to five options.');
  const endDate = seconds(call.world.now() + Number(days ?? 1) * DAY);
  polls(call.world).set(call.params.thread, {
    endDate,
    options: texts.map((item) => ({ item, voters: [] })),
  });
  return {};
});

/** Each option lists the players who have voted for it. */
game.on('GET', '/1/user/:owner/forum/subject/:thread', ({ world, params }) => {
  const { endDate, options } = found(polls(world).get(params.thread));
  // The numbers start at 1, and each voter's ID becomes a key with the value 1.
  const shown = options.map(({ item, voters }, i) => [
    String(i + 1),
    { item, count: voters.length, ...Object.fromEntries(voters.map((id) => [id, 1])) },
  ]);
  return { endDate, poll: Object.fromEntries(shown) };
});
game.on('POST', '/1/user/:owner/forum/subject/:thread/vote', (call) => {
  const { userId } = currentPlayer(call);
  const { endDate, options } = found(polls(call.world).get(call.params.thread));
  // A vote for 1 means index 0.
  const option = found(options[Number(bodyFields(call).voteId) - 1]);
  if (endDate * 1000 < call.world.now())
    throw new HttpError(406, 'This poll is over.', { stringKey: 'labelClosed' });
  // The earlier vote is removed first, so a player can change their mind but never counts twice.
  for (const other of options) other.voters = other.voters.filter((id) => id !== userId);
  option.voters.push(userId);
  return {};
});

game.on('POST', '/1/forums/posts/:thread', (call) => writePost(call));
