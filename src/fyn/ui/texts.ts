import { addTexts } from '../../core/strings.ts';

/** What all screens say alike. */
const texts = {
  labelOkay: 'OK',
  labelNeverMind: 'Never mind',
  labelDontShowAgain: "Don't ask again",
  labelVip: 'Become a VIP',
  labelBackBtn: 'Back',
  labelNotFound: 'We could not find this.',
  buttonRetry: 'Try again',
  titleUhOh: 'Uh-oh!',
  errorTitle: 'Sorry!',
  errorServerTrouble: 'Something went wrong on our side. Please try again.',
  bodyServerBusy: 'The farm is very busy right now. Please try again in a moment.',
  bodyUserNotFound: 'We could not find this farmer.',
  bodyMissingItems: 'We could not find this item.',
  bodyDoesNotNeedHelp: 'Nothing to do here any more: somebody was faster.',
  bodyInsufficientVC: 'You need more credits for this.',
  bodyNotEnoughCredits: 'You need more barn bucks for this.',
  bodyVipOnly: 'This is for VIP players.',
  bodyVerifiedOnly: 'Please confirm your e-mail address first.',
  bodyInvalidSelection: 'This cannot be chosen here.',
  bodyNoPreapproval: 'Please set up a payment first.',
  bodyTooSoonToCancel: 'You can cancel this in {0}.',
  bodyUnityAdsFailed: 'There is no video right now. Please try again later.',
  msgFWBOnly: 'This is for members of the farm club. Join now?',
  errorFriendPlantings: "You have planted all you can on friends' farms for now.",
  titleCompletedUserQuest: 'Quest completed!',
  bodyCompletedUserQuest: 'Your reward: {0} × {1}',
  bodyLevelUp: 'You have reached level {0}!',
  buttonGMsg: 'Team motto',
  labelLocked: 'Locked',
  titleLevelUp: 'Level up',
  labelSuperGift: 'Super gift: {0} of {1} harvests',
  labelBasic: 'Basic',
  labelPremium: 'Premium',
  labelLvl: 'lvl {0}',
  labelAllEmotes: 'All',
  labelOwned: 'Yours',
  titleHeirloomItem: 'An heirloom!',
  titleRareItem: 'A rare find!',

  // Large numbers.
  labelThousand: 'thousand',
  labelMillion: 'million',
  labelBillion: 'billion',
  labelTrillion: 'trillion',
  labelQuadrillion: 'quadrillion',

  // Times, in their largest units.
  labelTimeD: '{0}D',
  labelTimeDHM: '{0}d {1}h {2}m',
  labelTimeDH: '{0}d {1}h',
  labelTimeHMS: '{0}h {1}m {2}s',
  labelTimeHM: '{0}h {1}m',
  labelTimeMS: '{0}m {1}s',
  labelTimeM: '{0}m',
  labelTimeS: '{0}s',
  labelY_1: '{0} year',
  labelY_s: '{0} years',
  labelM_1: '{0} month',
  labelM_s: '{0} months',
  labelYM_1: '1 year and {0} month',
  labelYM_s: '1 year and {0} months',
  labelB: '{0}B',
  labelM: '{0}M',
  labelK: '{0}K',
  bodyFraction: '{0} of {1}',
  labelItemCount: '{0} ({1})',

  // Lists, fields and choices.
  labelLoading: 'Loading...',
  labelSearch: 'Search',
  bodyEmptyList: 'There is nothing here yet.',
  bodySearchItems: 'Search for an item',
  titleRecent: 'Used lately',
  bodyIncorrectSellAmount: 'Please enter a number.',
  labelBlockedFarmer: 'Blocked farmer',

  // Rewards.
  labelReward: 'A reward for you!',
  labelSelectReward: 'Choose your gift',
  descSuperGiftReward: 'Pick the one that you like best. It is yours to keep.',
  msgBBReward: 'You have gained {0} levels and earned {1} barn bucks!',
  msgCreditReward: 'You have gained {0} levels and earned {1} credits!',
  msgCropCoinLevelReward: 'You have gained {0} levels and earned {1} crop coins!',
  labelValidateEmail: 'Confirm your e-mail',
  msgLevelRewardNeedsEmail: '{0} are waiting for you! Confirm your e-mail address to collect them.',
  msgUseFriendPlantings: 'Use your {0} to plant more on the farms of your friends.',

  // Videos that pay.
  msgUnityAdsDailyLimit: 'You have watched all videos for today. Come back tomorrow!',
  bodyAdVideoInterrupted: 'The video was interrupted, so there is no reward this time.',
  bodyVideoTemporarilyUnavailable: 'There is no video right now. Please try again in a few minutes.',
  bodyTurnOffAdBlocker: 'Please turn off your ad blocker to watch a video.',
  bodyErrorClearCookiesAndCache: 'The video does not start. Clearing the cookies of your browser may help.',

  errorNoIab: 'Nothing can be bought here.',
  labelAddFriend: 'Add friend',
  titleWannaRemoveFriend: 'Remove {0} from your friends?',
  msgUpdatedPass: 'Your password has been changed.',
  buttonRemoveAll: 'Remove all',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
