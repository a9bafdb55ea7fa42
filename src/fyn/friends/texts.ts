import { addTexts } from '../../core/strings.ts';

/** What is said of making friends, and of ending it. */
const texts = {
  bodyWannaAddFriend: 'Add {0} to your friends?',
  bodyFriendRequestSent: 'Your friend request is on its way!',
  bodyFriendRequestFailed: 'This did not work. Please try again later.',
  bodyAreNowFriends: 'You and {0} are friends now!',
  titleWannaRemoveFriend: 'Remove {0} from your friends?',
  bodyFriendRemoved: 'You are no longer friends.',
  titleWannaBlock: 'Block {0}?',
  msgBlockSuccess: 'You will not hear from this farmer any more.',
  msgAlreadyBlocked: 'You have blocked this farmer already.',
  msgBlockFail: 'This farmer could not be blocked. Please try again later.',
  msgUnblockSuccess: 'You can hear from this farmer again.',
  msgUnblockFail: 'This farmer is still blocked. Please try again later.',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
