import { forums } from '../forums/forums.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { friendsOf } from '../people/friends.ts';
import { type Player, players } from '../people/player.ts';
import { send } from '../people/sessions.ts';
import { bodyFields, currentPlayer, social, text } from '../server/router.ts';
import { stateOf, type World } from '../server/world.ts';

/** The news feed with the activities of a player's friends. */

const MAX_FEEDS = 100;
const MAX_TEXT_LENGTH = 200;

export interface Feed {
  created: number;
  userId: string;
  targetId?: string;
  msg: { feedType: string; [detail: string]: unknown };
}

const feeds = stateOf((_: Player) => [] as Feed[]);

export function addFeed(reader: Player, author: Player, msg: Feed['msg'], targetId?: string): void {
  // Players are not recommended to themselves.
  if (reader.userId === msg.farmerId) return;
  const list = feeds(reader);
  // Timestamps must be unique, because clients request the entries after the latest one they have.
  const created = Math.max(reader.world.now(), (list.at(-1)?.created ?? 0) + 1);
  list.push({ created, userId: author.userId, targetId, msg });
  if (list.length > MAX_FEEDS) list.shift();
  send(reader, { userId: author.userId, targetId: reader.userId, system: { hasNewFeeds: 1 } });
}

export function addFeedForFriends(author: Player, msg: Feed['msg'], targetId?: string): void {
  for (const id of friendsOf(author)) {
    const friend = players(author.world).get(id);
    if (friend) addFeed(friend, author, msg, targetId);
  }
}

/** The oldest entry comes first. */
social.on('GET', '/feeds/:owner/:channels', (call) => {
  const since = Number(call.query.get('la') ?? 0);
  return { feeds: feeds(currentPlayer(call)).filter(({ created }) => created > since) };
});

game.on('POST', '/user/broadcast', (call) => {
  const message = text(bodyFields(call).message).slice(0, MAX_TEXT_LENGTH);
  addFeedForFriends(currentPlayer(call), { feedType: 'broadcast', text: message });
  return {};
});

const SHARED: Record<string, (given: Record<string, unknown>, world: World) => Feed['msg']> = {
  farmer: ({ farmerId }) => ({ feedType: 'shareFarmer', farmerId }),
  auction: ({ auctionId }) => ({ feedType: 'shareAuction', callback: { CGI: { lstngd: auctionId } } }),
  forum: ({ subjectId }, world) => ({
    feedType: 'shareForum',
    subject: forums(world).threads.find(({ _id }) => _id === subjectId)?.subject,
    callback: { CGI: { sbjctd: subjectId } },
  }),
};

/** Shares something with all friends, or with one of them. */
game.on('POST', '/1/share/:what', (call) => {
  const player = currentPlayer(call);
  const given = bodyFields(call);
  const share = Object.hasOwn(SHARED, call.params.what) ? SHARED[call.params.what] : undefined;
  const msg = share && {
    ...share(given, call.world),
    text: text(given.message).slice(0, MAX_TEXT_LENGTH) || undefined,
  };
  const only = players(call.world).get(text(given.sendTo));
  if (msg && only) addFeed(only, player, msg, only.userId);
  else if (msg) addFeedForFriends(player, msg);
  return new Answer();
});

/** Announcements to all players. Only tests create them. */
export const news = stateOf((_: World) => [] as unknown[]);
game.on('GET', '/broadcast', ({ world }) => news(world));
