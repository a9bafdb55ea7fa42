import { addTexts } from '../../core/strings.ts';

/** Texts of letters, and of the screens that show them. */
const texts = {
  labelSearchMail: 'Search letters',
  labelWriteMail: 'Write a letter',
  bodyMailTip: 'Swipe a conversation to the side to hide it.',
  bodyNoMail: 'No letters yet. Write the first one!',
  bodyShoutOutFailed: 'Your friends could not be told. Please try again.',
  labelUnread: 'New letters: {0}',
  titleChatWith: 'Chat with {0}',
  bodyFirstLetter: 'Say hello to {0}!',
  labelWinningBid: 'Winning bid',
  labelYourPayout: 'You receive',
  labelYourRefund: 'You get back',
  labelTransactionFee: 'Fee ({0}%)',
  buttonViewAuction: 'View auction',
  msgBBAndCreditReward: 'Your level reward: {1} barn bucks and {2} credits!',
  msgPlantingTradeInitiated: '{0} would like to trade plants with you. Have a look at your farm!',
  bodyMysteryLoot: 'This is what your mystery box had for you:',
  bodySubsReward: 'Thank you for your membership! This is for you:',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
