/*
 * Sends single messages through `MsgHandler.peek` and checks three things: what it returns, which
 * hook it calls, and what is different in the caches afterwards. A subclass records the hook
 * calls, and `changes` turns the state of the caches into a list of short strings that a table row
 * can state in full. The setup before each test fills the caches so that `changes` gives an empty
 * list until a message does something. Three further tests cover what the table cannot: a friend
 * list that fails, a change of player while an answer is awaited, and the saving at the end of a
 * batch.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { theGameConfigs, theGames } from './caches/games.ts';
import { theFRequests, theGMsgs, theIMsgs, theMessages } from './caches/messages.ts';
import { theAlbums, theFriends, theRecents } from './caches/people.ts';
import { theGInvites } from './caches/playerData.ts';
import { theDisplays, theProfiles, theStatus } from './caches/profiles.ts';
import { MsgHandler } from './msgHandler.ts';
import type { TubeMessage } from './records.ts';
import { newWorld } from './testing.ts';
import { theUser } from './users.ts';

const SECOND = 1000;
const HOUR = 3_600_000;
/**
 * The expiry lies a day ahead of the moment the module loads, so the entries stay current while
 * the tests run.
 */
const fresh = { _expire: Date.now() + 24 * HOUR };
const people = { profile: theProfiles, display: theDisplays, status: theStatus, album: theAlbums };

/** The player is "me", has one friend, plays game 7, and has "ann" in the caches. */
beforeEach(async () => {
  await newWorld('dispatch');
  // The handler compares senders and recipients with this id, so "me" in a row means the player,
  // and "someone", the default sender, is a stranger.
  theUser.set({ userId: 'me' });
  // Expected links and titles in the table come from here: type "fyn" gives "Farm" and links that
  // begin with "/play". A type without an entry, such as "other", has no configuration to be
  // found.
  theGameConfigs.set('fyn', { ...fresh, url: '/play', title: 'Farm' });
  theGames.set('7', { ...fresh, gameId: '7', game: 'fyn' });
  // The list has to contain "friend" for the row in which a request from an existing friend is
  // ignored.
  theFriends.set('me', { ...fresh, friends: ['friend'] });
  theRecents.set('me', []);
  for (const userId of ['me', 'ann']) {
    for (const cache of [theProfiles, theDisplays, theStatus])
      cache.set(userId, { ...fresh, display: 'Ann' });
    theAlbums.set(userId, { ...fresh, list: [] });
  }
});

/**
 * The overrides are fields, so they are set on the instance once the base constructor has
 * finished, and hide the methods of the base class. This works because the hooks are called only
 * later, from `peek`.
 */
class Hooks extends MsgHandler {
  readonly raised: string[] = [];
  /**
   * Returns true so that the hooks with a boolean result can pass it on, which makes `peek` return
   * true where it hands on the hook's answer. The hooks without a result discard it with `void`.
   */
  private note(...words: string[]): true {
    this.raised.push(words.join(' '));
    return true;
  }

  /**
   * The rest parameter leaves out the message and records the other arguments in their order:
   * title "Farm", game "fyn" and the link become "created Farm fyn /play?gameId=8".
   */
  override onGameCreated = (_: TubeMessage, ...what: string[]) => void this.note('created', ...what);
  override onGameInvited = (_: TubeMessage, ...what: string[]) => void this.note('invited', ...what);
  override onInvited = (_: TubeMessage, ...what: string[]) => void this.note('called', ...what);
  override onTurnNotification = (_: TubeMessage, ...what: string[]) => void this.note('turn', ...what);
  override onFriendRequest = () => void this.note('friend request');
  override onGuildInvite = () => this.note('team');
  override onSystemMsg = () => this.note('system');
  override onWalletMsg = () => this.note('wallet');
  /**
   * Replaces the text in a copy, so that a stored letter shows whether it went through this hook.
   * A letter to the player is stored as "processed", whereas one from the player keeps "Hello".
   */
  override processIMsg = (message: TubeMessage) => ({ ...message, msg: { text: 'processed' } });
}

/** Lists what the message caches contain, and which people are missing from their caches. */
function changes(): string[] {
  // The order in which the caches are read here is the order of the strings in the result. A row
  // that expects several changes has to list them in the same order, because the comparison is
  // exact.
  const kept: string[] = [];
  const list = (kind: string, messages: TubeMessage[]): void => {
    // The first of these that exists describes the message. A notice has a link, a letter or team
    // line has its text, and a friend request or team invitation has neither, so its sender is
    // shown.
    for (const { _url, msg, guild, userId } of messages)
      kept.push([kind, _url ?? msg?.text ?? guild?.text ?? userId].join(' '));
  };
  theMessages.get('me', (notices) => list('notice', notices));
  theFRequests.get('me', (requests) => list('request from', requests));
  theGMsgs.get('team', (lines) => list('team', lines));
  theGInvites.get((invites) => list('team of', Object.values(invites)));
  // Only the last message of a chat is listed. The word before the partner's id tells whether the
  // chat counts as new, which distinguishes letters received from letters sent.
  for (const chat of theIMsgs.actives())
    list(`${chat.new ? 'unread' : 'read'} ${chat.targetId}`, [chat.last]);
  theRecents.get(
    'me',
    (partners) => kept.push(...partners.map(({ userId }) => `partner ${userId}`)),
    () => {},
  );
  // Looks only at what the cache holds, so a deleted entry shows up as "no display ann". Both
  // people are in all four caches at the start, hence a string here means that the handler has
  // deleted something.
  const gone = Object.entries(people).flatMap(([kind, cache]) =>
    ['me', 'ann'].flatMap((userId) => (cache.getFromCache(userId) ? [] : [`no ${kind} ${userId}`])),
  );
  return [...kept, ...gone, ...(theFriends.getFromCache('me') ? [] : ['no friends'])];
}

/**
 * The status is not in these lists, since a profile change without an `app` leaves that cache
 * alone. The order is that of the keys in `people`.
 */
const ann = ['no profile ann', 'no display ann', 'no album ann'];
const own = ['no profile me', 'no display me', 'no album me'];
const invitation = { inviteUrl: 'x', title: 'Come' };

/**
 * What a row leaves out is expected not to happen: `peek` returns false, no hook is called, and
 * the caches stay as they were set up.
 */
interface Effect {
  passed?: true;
  raised?: string;
  changed?: string[];
}

// A row holds a name, the content of the message, its effect and, if it matters, its age in
// milliseconds. The ages lie on both sides of the handler's limits: 23 hours is within a day and
// 24 hours plus a second is not; 5 seconds is within the 10 for the player's own change, and 11 is
// not.
test.each<[string, Partial<TubeMessage>, Effect, number?]>([
  [
    'a new game',
    { gameId: '8', game: { gameId: '8', game: 'fyn' } },
    { raised: 'created Farm fyn /play?gameId=8', changed: ['notice /play?gameId=8'] },
  ],
  ['a game of unknown type', { gameId: '8', game: { gameId: '8', game: 'other' } }, {}],
  ['a notice that is older than a day', { system: { friend: 1 } }, {}, 24 * HOUR + SECOND],
  [
    'a notice that is less than a day old',
    { system: { anything: 1 } },
    { passed: true, raised: 'system' },
    23 * HOUR,
  ],
  [
    'an invitation to a game',
    { system: { ...invitation, data: { game: 'fyn', pin: 'p', gameId: '7' } } },
    { raised: 'invited Come fyn /play?icode=p', changed: ['notice /play?icode=p'] },
  ],
  [
    'an invitation to play',
    { system: { ...invitation, data: { game: 'fyn', pin: 'p' } } },
    { raised: 'called Come fyn /play?icode=p', changed: ['notice /play?icode=p'] },
  ],
  ['an invitation without a code', { system: { ...invitation, data: { game: 'fyn' } } }, {}],
  ['a change of another player’s profile', { userId: 'ann', system: { profile: 1 } }, { changed: ann }],
  ['a profile change just made by this player', { userId: 'me', system: { profile: 1 } }, {}, 5 * SECOND],
  [
    'an older profile change by this player',
    { userId: 'me', system: { profile: 1 } },
    { changed: own },
    11 * SECOND,
  ],
  [
    'a change of another player’s status',
    { userId: 'ann', system: { profile: 1, app: 'status' } },
    { changed: ['no status ann'] },
  ],
  [
    'a photo that awaits approval',
    { targetId: 'ann', system: { pid: '1', pending: 1 } },
    { changed: ['no album ann'] },
  ],
  ['an approved photo', { targetId: 'ann', system: { pid: '1', pending: 0 } }, { changed: ann }],
  ['a change of the friend list', { system: { sync: 1 } }, { changed: ['no friends'] }],
  ['a new friend', { system: { friend: 1 } }, { raised: 'system', changed: ['no friends'] }],
  [
    'a new recent partner',
    { system: { buds: [{ userId: 'bob', game: 'fyn' }] } },
    { changed: ['partner bob'] },
  ],
  [
    'a friend request',
    { userId: 'ann', system: { frequest: 1 } },
    { raised: 'friend request', changed: ['request from ann'] },
  ],
  ['a friend request from a friend', { userId: 'friend', system: { frequest: 1 } }, {}],
  ['a wallet notice', { system: { wallet: 1 } }, { passed: true, raised: 'wallet' }],
  [
    'an invitation to a team',
    { userId: 'ann', targetId: 'me', system: { guildId: 'team' } },
    { passed: true, raised: 'team', changed: ['team of ann'] },
  ],
  ['a message to the team', { targetId: 'team', guild: { text: 'Hello' } }, { changed: ['team Hello'] }],
  ['a notice about a new team member', { targetId: 'team', guild: { join: 1 } }, {}],
  ['a message in a chat room', { chatId: 'room', msg: { text: 'Hello' } }, { passed: true }],
  ['a move in a game', { gameId: '7', msg: { text: 'e4' } }, { passed: true }],
  [
    'a notice that it is the player’s turn',
    { gameId: '7', msg: { action: 'turn' } },
    { raised: 'turn Farm /play?gameId=7', changed: ['notice /play?gameId=7'] },
  ],
  [
    'another action in a game',
    { gameId: '7', msg: { action: 'end' } },
    { changed: ['notice /play?gameId=7'] },
  ],
  [
    'a letter from the player',
    { userId: 'me', targetId: 'ann', msg: { text: 'Hello' } },
    { passed: true, changed: ['read ann Hello'] },
  ],
  [
    'a letter to the player',
    { userId: 'ann', targetId: 'me', msg: { text: 'Hello' } },
    { passed: true, changed: ['unread ann processed'] },
  ],
  ['a letter without a recipient', { msg: { text: 'Hello' } }, {}],
  ['an empty message', {}, {}],
])(
  '%s updates the right caches and calls the right hook',
  (_, content, { passed = false, raised, changed = [] }, age = 0) => {
    const handler = new Hooks();
    // The content is spread last, so that a row can replace the default sender. Subtracting the
    // age from the current time gives the creation time that the handler measures from.
    const message = { msgId: '1', created: new Date(Date.now() - age), userId: 'someone', ...content };
    expect(handler.peek(message)).toBe(passed);
    // Comparing the whole array also proves that no second hook was called.
    expect(handler.raised).toEqual(raised ? [raised] : []);
    expect(changes()).toEqual(changed);
  },
);

test('a friend request is stored even if the friend list cannot be read', () => {
  // The spy keeps the request open: `get` returns without calling back, and the test later gives
  // the answer itself through the callbacks that the handler has passed.
  const friends = vi.spyOn(theFriends, 'get').mockReturnValue();
  const handler = new Hooks();
  handler.peek({ msgId: '1', created: new Date(), userId: 'ann', system: { frequest: 1 } });
  // The third argument is the callback for a failure. The handler then asks as if the player had
  // no friends, so the request must reach the cache.
  friends.mock.lastCall?.[2](500, {});
  friends.mockRestore();
  expect(changes()).toEqual(['request from ann']);
});

test('a friend request to one player is not shown to the next one', () => {
  const friends = vi.spyOn(theFriends, 'get').mockReturnValue();
  const handler = new Hooks();
  handler.peek({ msgId: '1', created: new Date(), userId: 'ann', system: { frequest: 1 } });
  // The player changes between the question and its answer. The empty friend list that follows
  // would let the request through, so only the check for the same player can keep the hook silent.
  theUser.set({ userId: 'next' });
  friends.mock.lastCall?.[1]([]);
  friends.mockRestore();
  expect(handler.raised).toEqual([]);
});

test('changed profiles are also deleted from the storage at the end of the batch', () => {
  // Both people must be in the storage first; otherwise their absence at the end would prove
  // nothing.
  for (const cache of [theProfiles, theDisplays, theAlbums]) cache.save();
  const handler = new MsgHandler();
  handler.beginMsgs();
  handler.peek({ msgId: '1', created: new Date(), userId: 'ann', system: { profile: 1 } });
  // The message has deleted "ann" from memory only. It is this call that writes the three caches,
  // so without it the storage would still contain her.
  handler.endMsgs();
  for (const cache of [theProfiles, theDisplays, theAlbums]) {
    const stored = JSON.parse(localStorage.getItem(cache._key) ?? '');
    expect(Object.keys(stored)).toEqual(['me']);
  }
});
