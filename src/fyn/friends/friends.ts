import { isResponseLost } from '../../core/http.ts';
import { dict, serverText, string } from '../../core/strings.ts';
import { failureText } from '../../kp/errors.ts';
import { remove } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { theFRequests } from '../../vod/caches/messages.ts';
import { theFriends } from '../../vod/caches/people.ts';
import type { TubeMessage } from '../../vod/records.ts';
import { accept } from '../../vod/user/contacts.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { busyInBackground } from '../../widgets/busy.ts';
import type { GameError, GamesId } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { theAccount } from '../models/account.ts';
import { theBlocks } from '../models/blocks.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { drawNames } from '../ui/players/names.ts';
import { opening } from '../ui/screen/opening.ts';
import './texts.ts';

/** Adds and removes friends, and blocks players. */

type Question = 'bodyWannaAddFriend' | 'titleWannaRemoveFriend' | 'titleWannaBlock';

function ask(question: Question, userId: GamesId, yes: () => void): void {
  const answered = opening();
  drawNames(
    [userId],
    answered(({ [userId]: name }) => {
      // Several plots may be refused at the same time, but the player is asked only once.
      if (!document.getElementById('confirmModal')) confirm({ title: dict(question, name) }, yes);
    }),
  );
}

export const showAddFriend = (userId: GamesId): void =>
  ask('bodyWannaAddFriend', userId, () => addFriend(userId));

export const showRemoveFriend = (userId: GamesId): void =>
  ask('titleWannaRemoveFriend', userId, () => removeFriend(userId));

export const showBlock = (userId: GamesId): void => ask('titleWannaBlock', userId, () => block(userId));

/** Accepts an open request from the other player, or sends them one. */
export function addFriend(userId: GamesId): void {
  theFRequests.get(theUser.userId, (requests) => {
    const request = requests.find((one) => one.userId === userId && one.system?.rid);
    if (!request?.system?.rid) return requestFriend(userId);
    const answered = busyInBackground();
    acceptFriendRequest(
      request.system.rid,
      answered(() => {}),
      answered(() => requestFriend(userId)),
    );
  });
}

/**
 * Accepts a friend request. After a lost response, this calls `done` and not `refused`, because the request may have
 * been accepted.
 */
export function acceptFriendRequest(rid: string, done: () => void, refused = done): void {
  const me = theUser.userId;
  const isIt = ({ system }: TubeMessage): boolean => system?.rid === rid;
  const removeRequest = (): void => theFRequests.pull(me, isIt);
  // Read before the response: if the other player accepts at the same moment, the request leaves the list early.
  const userId = theFRequests.getFromCache(me)?.msgs.find(isIt)?.userId ?? '';
  const accepted = (friendId: GamesId): void => {
    drawNames([friendId], ({ [friendId]: name }) => smokeySimple(dict('bodyAreNowFriends', name)));
    // Friends can do more on a farm than strangers.
    theAccount.markOutdated(friendId);
    done();
  };
  accept(
    User.instance,
    rid,
    (friendId) => {
      removeRequest();
      accepted(friendId);
    },
    (status, error) => {
      // The request may have been accepted. If not, the player can try again.
      if (isResponseLost(error)) {
        handleLostResponse();
        return done();
      }
      const refuse = (): void => {
        smokeySimple(failureText('Accept', status, error));
        refused();
      };
      // After a server error, the request stays in the list.
      if (status >= 500) return refuse();
      removeRequest();
      // If the browser has repeated the request by itself, the first attempt has succeeded.
      theFriends.del(me).isFriend(me, userId, (isFriend) => (isFriend ? accepted(userId) : refuse()));
    },
  );
}

function requestFriend(userId: GamesId): void {
  const answered = busyInBackground();
  const sent = (): void => smokeySimple(string('bodyFriendRequestSent'));
  fyn.api.requestContact(userId, 'friends', answered(sent), answered(showRequestError));
}

/** Shows why a friend request failed. Errors with a name, such as an earlier request that is still open, are not shown. */
function showRequestError(error: GameError): void {
  const { name, stringKey, msg } = error;
  if (isResponseLost(error)) handleLostResponse();
  else if (!name) smokeySimple(string('bodyFriendRequestFailed'));
  else if (stringKey && ['FynBan', 'AccessDenied'].includes(name)) smokeySimple(serverText(stringKey, msg));
}

function removeFriend(userId: GamesId): void {
  const me = theUser.userId;
  const answered = busyInBackground();
  fyn.api.deleteContact(
    userId,
    'friends',
    answered(() => {
      theFriends.delFriend(me, userId).save();
      theAccount.markOutdated(userId);
      smokeySimple(string('bodyFriendRemoved'));
    }),
    answered((error) =>
      isResponseLost(error) ? handleLostResponse() : smokeySimple(string('bodyFriendRequestFailed')),
    ),
  );
}

export function block(userId: GamesId): void {
  const answered = busyInBackground();
  const blocked = (): void => {
    smokeySimple(string('msgBlockSuccess'));
    refreshFriendlyDisplay(userId);
  };
  theBlocks.block(
    userId,
    answered(blocked),
    answered((status, error) => {
      if (isResponseLost(error)) return handleLostResponse();
      if (status !== 304) return smokeySimple(string('msgBlockFail'));
      smokeySimple(string('msgAlreadyBlocked'));
      // The player was blocked on another device, so the cached lists are outdated.
      clearContactCaches();
      refreshFriendlyDisplay(userId);
    }),
  );
}

export function unblock(userId: GamesId): void {
  const answered = busyInBackground();
  const unblocked = (): void => {
    smokeySimple(string('msgUnblockSuccess'));
    refreshFriendlyDisplay(userId);
  };
  theBlocks.unblock(
    userId,
    answered(unblocked),
    answered((_, error) =>
      isResponseLost(error) ? handleLostResponse() : smokeySimple(string('msgUnblockFail')),
    ),
  );
}

/** Handles a lost response. Only the server knows the current friends and blocks, so the caches are cleared. */
function handleLostResponse(): void {
  clearContactCaches();
  // Friends see more of a farm and its barn.
  theAccount.expireAll();
  smokeySimple(string('bodyMayHaveWorked'));
}

function clearContactCaches(): void {
  for (const cache of [theFriends, theBlocks]) cache.del(theUser.userId).save();
}

/** Updates everything that may show the name of a player who was just blocked or unblocked. */
function refreshFriendlyDisplay(userId: GamesId): void {
  raise(window, 'fyn.player', userId);
  for (const layer of document.querySelectorAll('.modal-container:is(#farmSummary, #viewPlot)'))
    remove(layer);
  fyn.currentFarm?.refresh();
}
