/*
 * Sorts each message by the first content field it has, in the order game, system notice, team
 * message and plain message, and returns whether the message goes on to `handle`. Links to games
 * need a configuration from a cache, so the notices and hooks that depend on it run in callbacks,
 * possibly after `peek` has returned. These callbacks are wrapped in `forThisPlayer`, so an answer
 * meant for an earlier player has no effect. Profile changes are collected between `beginMsgs` and
 * `endMsgs` and saved once for the batch.
 */
import { now } from '../core/clock.ts';
import { DAY, date } from '../core/dates.ts';
import { guid } from '../core/digest.ts';
import { theGameConfigs, theGames } from './caches/games.ts';
import { theFRequests, theGMsgs, theIMsgs, theMessages } from './caches/messages.ts';
import { theAlbums, theFriends, theRecents } from './caches/people.ts';
import { theGInvites } from './caches/playerData.ts';
import { theDisplays, theProfiles, theStatus } from './caches/profiles.ts';
import type { GameConfig, GameRecord, SystemNotice, TubeMessage } from './records.ts';
import { Handler } from './tuber.ts';
import { forThisPlayer, theUser } from './users.ts';

/** Milliseconds. A notice about the player's profile that is newer than this follows a change made here. */
const OWN_CHANGE = 10_000;
const nothing = (): void => {};
/**
 * A message dated in the future gives a negative age and therefore counts as new.
 */
const age = ({ created }: TubeMessage): number => now() - date(created).getTime();

/**
 * Processes every message first: updates the caches and calls a hook that a game can override. Some hooks return
 * whether `handle` gets the message as well.
 */
export class MsgHandler extends Handler {
  readonly m_game: string;
  /**
   * Set when a profile change has deleted entries in memory that are still in the storage.
   */
  private mDirtyProfile = false;

  constructor(gameName = '') {
    super();
    this.m_game = gameName;
  }

  onGameCreated(_message: TubeMessage, _title: string, _game: string, _url: string): void {}
  onGameInvited(_message: TubeMessage, _title: string, _game: string, _url: string): void {}
  onInvited(_message: TubeMessage, _title: string, _game: string, _url: string): void {}
  onTurnNotification(_message: TubeMessage, _title: string, _url: string): void {}
  onFriendRequest(_message: TubeMessage): void {}

  onGuildInvite(_message: TubeMessage): boolean {
    return false;
  }

  onSystemMsg(_message: TubeMessage): boolean {
    return false;
  }

  onWalletMsg(_message: TubeMessage): boolean {
    return false;
  }

  /**
   * Stores only messages with a text, under the id of the team. A notice that someone has joined
   * has no text and leaves no trace here.
   */
  onGuildMsg(message: TubeMessage): boolean {
    if (message.guild?.text) theGMsgs.add(message.targetId ?? '', message);
    return false;
  }

  /** Returns what to store of an instant message. */
  processIMsg(message: TubeMessage): TubeMessage {
    // Called for letters that others send to the player, not for the player's own. An override may
    // return a copy, because `handle` still gets the message that came in.
    return message;
  }

  override beginMsgs(): void {
    this.mDirtyProfile = false;
  }

  override endMsgs(): void {
    if (this.mDirtyProfile) for (const cache of [theProfiles, theDisplays, theAlbums]) cache.save();
  }

  override peek(message: TubeMessage): boolean {
    // The message itself is changed, so the caches, the hooks and `handle` all see a real date and
    // an id.
    message.created = date(message.created);
    message.msgId ||= guid();
    if (message.game) return this.gameCreated(message, message.game);
    // A notice that is exactly a day old is still processed. An older one is dropped before it can
    // touch a cache or a hook.
    if (message.system) return age(message) <= DAY && this.system(message, message.system);
    if (message.guild) return this.onGuildMsg(message);
    return Boolean(message.msg) && this.content(message);
  }

  private gameCreated(message: TubeMessage, record: GameRecord): false {
    const { gameId = '' } = message;
    const { game } = record;
    // The game is stored before its configuration is requested, so it is known even if its type
    // has no configuration.
    theGames.set(gameId, record);
    this.withConfig(game, (config) => {
      const url = `${config.url}?gameId=${gameId}`;
      // This comes before the hook, so that the message already carries its link and game when an
      // override gets it.
      keepNotice(message, game, url);
      this.onGameCreated(message, config.title ?? '', game, url);
    });
    return false;
  }

  /**
   * The first field that matches decides, so a notice with an `inviteUrl` is treated as an
   * invitation whatever else it contains. Branches without a return of their own end in false,
   * which keeps the notice from `handle`.
   */
  private system(message: TubeMessage, notice: SystemNotice): boolean {
    const { userId = '' } = message;
    if (notice.inviteUrl) this.invited(message, notice);
    else if (notice.profile) this.profileChanged(message, notice.app);
    else if (notice.pid) photoChanged(message, notice.pending);
    else if (notice.friend || notice.sync) {
      theFriends.del(theUser.userId).save();
      // A `sync` notice only makes the friend list outdated. What follows is for a new friend.
      if (!notice.friend) return false;
      // The earlier request is answered, and must not block a later one.
      theFRequests.pull(theUser.userId, (request) => request.userId === userId);
      // The hook's result is not used in this branch: `handle` does not get the notice even if the
      // hook returns true.
      this.onSystemMsg(message);
    } else if (notice.buds) theRecents.addBuds(theUser.userId, notice.buds);
    else if (notice.frequest) {
      const ask = (friends: string[]): void => {
        if (friends.includes(userId)) return;
        theFRequests.add(theUser.userId, message, () => this.onFriendRequest(message));
      };
      // The request is sent only once, so it is shown even if the friend list cannot be read.
      const askAnyway = (): void => ask([]);
      // Either callback may come after another player has signed in. Without the wrappers, the
      // request would be added for that player, since `ask` reads the id of the player only when
      // it runs.
      theFriends.get(theUser.userId, forThisPlayer(ask), forThisPlayer(askAnyway));
    } else if (notice.wallet) return this.onWalletMsg(message);
    else if (notice.guildId) {
      theGInvites.add(message);
      return this.onGuildInvite(message);
    } else return this.onSystemMsg(message);
    return false;
  }

  private invited(message: TubeMessage, { data, title = '' }: SystemNotice): void {
    const { game, pin, gameId } = data ?? {};
    if (!game || !pin) return;
    this.withConfig(game, (config) => {
      // The id is copied first, so that the stored notice and the hook both have it. Its presence
      // also decides which hook is called: with one, the invitation is to an existing game.
      if (gameId) message.gameId = gameId;
      const url = `${config.url}?icode=${pin}`;
      keepNotice(message, game, url);
      if (gameId) this.onGameInvited(message, title, game, url);
      else this.onInvited(message, title, game, url);
    });
  }

  private profileChanged(message: TubeMessage, app: string | undefined): void {
    const { userId = '' } = message;
    if (app === 'status') return void theStatus.del(userId).save();
    // The caches already contain the player's own change.
    if (userId === theUser.userId && age(message) <= OWN_CHANGE) return;
    this.mDirtyProfile = true;
    // Deletes in memory only; `endMsgs` writes the caches once, however many profiles the batch
    // has changed. The status is saved at once above and does not need the flag.
    for (const cache of [theProfiles, theDisplays, theAlbums]) cache.del(userId);
  }

  private content(message: TubeMessage): boolean {
    const { msg, userId = '', targetId, gameId, chatId } = message;
    if (chatId) return true;
    // The order of these checks matters: an action needs a game id, and a move, which has the id
    // but no action, goes on to `handle` without being stored.
    if (gameId && msg?.action) return this.gameAction(message, gameId, msg.action);
    if (gameId) return true;
    if (!targetId) return false;
    // Chats are kept under the id of the other person, so the key is the recipient here and the
    // sender below. The player's own letter is marked as read, on the message itself.
    if (userId === theUser.userId) theIMsgs.add(targetId, Object.assign(message, { _read: 1 }));
    else if (targetId === theUser.userId) theIMsgs.add(userId, this.processIMsg(message));
    return true;
  }

  private gameAction(message: TubeMessage, gameId: string, action: string): false {
    const found = ({ game }: { game: string }): void =>
      this.withConfig(game, (config) => {
        const url = `${config.url}?gameId=${gameId}`;
        keepNotice(message, game, url);
        // Other actions, such as "end", leave a notice with a link but call no hook.
        if (action === 'turn') this.onTurnNotification(message, config.title ?? '', url);
      });
    // The message gives only the id, so the type of the game has to come from its record. If that
    // cannot be found, no notice is kept.
    theGames.get(gameId, forThisPlayer(found), nothing);
    return false;
  }

  /** Does nothing if the game has no configuration on the server. */
  private withConfig(game: string, callback: (config: GameConfig) => void): void {
    theGameConfigs.get(game, forThisPlayer(callback), nothing);
  }
}

/** Adds a message to the player's notices, with a link to its game. */
function keepNotice(message: TubeMessage, game: string, url: string): void {
  Object.assign(message, { _url: url, _game: game });
  theMessages.add(theUser.userId, message);
}

function photoChanged({ targetId = '' }: TubeMessage, pending: number | undefined): void {
  theAlbums.del(targetId).save();
  // Only an explicit 0 means approved. With 1, or with no value, the album alone is deleted,
  // because the profile shows no new photo yet.
  if (pending === 0) for (const cache of [theProfiles, theDisplays]) cache.del(targetId).save();
}
