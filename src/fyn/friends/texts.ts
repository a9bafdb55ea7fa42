import { addTexts } from '../../core/strings.ts';

/** Texts about friends and invitations. */
const texts = {
  labelStatus: 'Farm',
  labelHelpful: 'Helpful',
  labelFavorite5: 'Favorites',
  progressOnline: 'Who is here?',
  progressStatus: 'How are their farms?',
  bodyNoFriendNamed: 'None of your friends is called that.',
  hintSearchAll: 'Tap "Search" to find any farmer.',
  bodyNobodyCalledSo: 'No farmer has exactly that name.',
  bodyNoFavorites: 'Which friends do you like best? They will show up here.',
  labelChooseFavorite: 'Choose favorites',
  titleChooseFavorite: 'Your favorites',
  titleChooseFriend: 'Choose a friend',
  titleFriendRequests: 'They would like to be your friends',
  msgFReq_1: '{0} farmer would like to be your friend',
  msgFReq_s: '{0} farmers would like to be your friends',
  buttonSelectAll: 'Select all',
  msgEInvite: 'I have a farm in Furrowfen. Come and farm with me! {url}\n{display}',
  msgInviteFB: '{display} would like to farm with you in Furrowfen!',
  msgInvited: 'Your invitations are on their way!',
  msgTwitterSuccess: 'Your followers will read it!',
  errorContact404: 'We could not find anybody in your address book.',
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
