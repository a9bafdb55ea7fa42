/*
 * Keeps the owner's note and the comments that visitors leave on a farm. The note is part of the
 * farm, while the comments have their own state for each player, with the newest first and a limit
 * on their number. Setting the note and clearing all comments require the owner. A new comment is
 * also sent to the owner as a notice, unless the owner wrote it.
 */
import type { FarmComment } from '../../src/fyn/api/records.ts';
import { refuseBanned } from '../forums/forums.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import type { Player } from '../people/player.ts';
import { send } from '../people/sessions.ts';
import { bodyFields, currentPlayer, HttpError, page, requireOwner, text } from '../server/router.ts';
import { newId, seconds } from '../server/values.ts';
import { stateOf } from '../server/world.ts';
import { farmOf, farmOwner } from './farm.ts';
import { countHelpers } from './help.ts';
import { plotCall } from './plotCall.ts';
import { addPlot } from './view.ts';

/** The owner's note on a farm, and the comments of visitors. */

const LONGEST_NOTE = 200;
const LONGEST_COMMENT = 400;
/**
 * The number of comments kept for each farm. One more pushes out the oldest.
 */
const KEPT = 200;

/** The latest first. */
const comments = stateOf((_: Player) => ({ list: [] as FarmComment[] }));

// The helpers are reduced to their ids for counting, then renamed, because the reply says
// `sourceGamesId` where the count says `gamesId`.
game.on('GET', '/user/:owner/recentHelpers', ({ world, params }) => {
  const { helpers } = farmOf(farmOwner(world, params.owner));
  const who = helpers.map(({ sourceGamesId }) => sourceGamesId);
  return countHelpers(who, who.length).recent.map(({ gamesId: sourceGamesId, count }) => ({
    sourceGamesId,
    count,
  }));
});

/** Trick-or-treating is not available locally: the response contains the plot without changes. */
game.on('GET', '/user/:owner/plot/:crd/tot', (call) => {
  const { owner, crd, plot, player } = plotCall(call);
  return { Accounts: addPlot(new Answer(), owner, crd, plot, player).Accounts };
});

game.on('POST', '/user/:owner/farmNote', (call) => {
  const player = requireOwner(call);
  // A longer note is cut and not refused. The reply contains the stored text, so the client learns
  // what was kept.
  const content = text(bodyFields(call).content).slice(0, LONGEST_NOTE);
  farmOf(player).note = content;
  return { content };
});

game.on('GET', '/1/user/:owner/comments', (call) => {
  const { list } = comments(farmOwner(call.world, call.params.owner));
  // `count` covers the whole list, while `comments` holds only the requested page.
  return { comments: page(call, list), count: list.length };
});

game.on('POST', '/1/user/:owner/comments', (call) => {
  const player = currentPlayer(call);
  const owner = farmOwner(call.world, call.params.owner);
  refuseBanned(player);
  // Trimming comes before cutting, so spaces at the start do not use up the limit, and a comment
  // of nothing but spaces counts as empty.
  const msg = text(bodyFields(call).msg).trim().slice(0, LONGEST_COMMENT);
  if (!msg) throw new HttpError(400, 'The comment is empty.');
  const timestamp = seconds(call.world.now());
  const comment: FarmComment = { _id: newId(), userId: player.userId, msg, timestamp };
  const { list } = comments(owner);
  list.unshift(comment);
  // `list` is the stored array itself, so it must be changed in place. With 201 comments, this
  // removes the one at index 200, and with fewer it does nothing.
  list.splice(KEPT);
  const data = { commentedOn: owner.userId, comment: msg };
  if (owner !== player) {
    send(owner, { userId: player.userId, targetId: owner.userId, system: { fynUpdate: 'comment', data } });
  }
  return { ...new Answer(), msg: { comment } };
});

/** Owners can delete any comment on their farm, others only their own. */
game.on('DELETE', '/1/user/:owner/comments/:comment', (call) => {
  const { owner, comment } = call.params;
  const { userId } = currentPlayer(call);
  // The state object is kept whole here, because the deletion below replaces its `list`.
  const all = comments(farmOwner(call.world, owner));
  const gone = all.list.find(({ _id }) => _id === comment);
  if (gone && owner !== userId && gone.userId !== userId)
    throw new HttpError(403, 'You can delete only your own comments.');
  // An unknown id leaves `gone` undefined and all comments in place, so deleting the same comment
  // twice also succeeds.
  all.list = all.list.filter((one) => one !== gone);
  return {};
});
game.on('DELETE', '/1/user/:owner/comments', (call) => {
  comments(requireOwner(call)).list = [];
  return {};
});
