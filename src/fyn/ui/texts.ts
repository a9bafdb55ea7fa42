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
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
