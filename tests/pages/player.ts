/*
 * Wraps callback-style functions for messages, friends and profiles in promises, and offers them
 * on `window` as `player`. All of them act for one shared user, `me`, so `start()` has to finish
 * first. Incoming friend requests reach `requests` through the listener that `start()` registers.
 */
import { theIMsgs } from '../../src/vod/caches/messages.ts';
import { theFriends } from '../../src/vod/caches/people.ts';
import { theDisplays } from '../../src/vod/caches/profiles.ts';
import { MsgHandler } from '../../src/vod/msgHandler.ts';
import type { TubeMessage } from '../../src/vod/records.ts';
import { Tuber } from '../../src/vod/tuber.ts';
import { accept, addFriend, delFriend } from '../../src/vod/user/contacts.ts';
import { postMsg } from '../../src/vod/user/messages.ts';
import { setProfile } from '../../src/vod/user/profile.ts';
import { User } from '../../src/vod/user/user.ts';

/** A client that receives a player's messages, without a game. */

const requests: TubeMessage[] = [];
class Listener extends MsgHandler {
  override onFriendRequest(message: TubeMessage): void {
    requests.push(message);
  }
}

const me = new User();
/**
 * Success resolves the promise. A failure status becomes the text of an error, so 404 rejects with
 * `Error('404')`.
 */
const promise = <T>(operation: (success: (value: T) => void, fail: (status: number) => void) => void) =>
  new Promise<T>((done, fail) => operation(done, (status) => fail(new Error(String(status)))));

const player = {
  start: () =>
    new Promise<string>((done) =>
      me.init(() => {
        // The listener is registered before the tube starts, so that no early friend request is
        // missed.
        Tuber.register(new Listener());
        Tuber.start();
        done(me.userId);
      }),
    ),
  write: (to: string, text: string) =>
    promise<TubeMessage>((...callbacks) => postMsg(me, to, text, ...callbacks)),
  /** Returns all messages between the player and another one. */
  messages: (peer: string) => (theIMsgs.getFromCache(peer)?.msgs ?? []).map(({ msg }) => msg?.text),
  unread: () => theIMsgs.count(),
  chooseAvatar: (avatarId: string) => promise((...callbacks) => setProfile(me, { avatarId }, ...callbacks)),
  avatarOf: (userId: string) =>
    promise<string | undefined>((done) => theDisplays.get(userId, ({ avatarId }) => done(avatarId))),
  friends: () => promise<string[]>((...callbacks) => theFriends.get(me.userId, ...callbacks)),
  removeFriend: (userId: string) => promise<void>((done, fail) => delFriend(me, userId, () => done(), fail)),
  addFriend: (address: string) => promise((...callbacks) => addFriend(me, address, ...callbacks)),
  requests: () => requests.map(({ userId }) => userId),
  // Accepts the newest request. Nothing is ever removed from `requests`, so a second call picks
  // the same one again unless another has arrived in between.
  accept: () => promise((...callbacks) => accept(me, requests.at(-1)?.system?.rid ?? '', ...callbacks)),
};

declare global {
  interface Window {
    player: typeof player;
  }
}
window.player = player;
