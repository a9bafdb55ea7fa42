import { addTexts } from '../../core/strings.ts';

/** What the wallet says. */
const texts = {
  titleInApp: 'Credits',
  titlePayPal: 'PayPal',
  titleFYNVIP: 'VIP',
  labelPhone: 'Phone',
  labelOther: 'Other',
  titleWallet502: 'The wallet is closed',
  msgWallet502: 'Nothing can be bought right now. Please come back soon.',
  titleCreditPurchase: 'Buy credits',
  titleDailySpecial: 'Today for VIPs <small class="endsIn"></small>',
  titleCreditPurchaseSpecial: 'Special offers <small class="endsIn"></small>',
  titleAutoLoadSpecial: 'Special refills <small class="endsIn"></small>',
  msgPrices404: 'There is nothing to buy here right now.',
  labelPromo404: 'No extras',
  msgWalletTerms: 'Credits cannot be returned or paid out.',
  bodyFreeCCWatchVideos: 'Free crop coins: watch a video ({0} left today)',
  buttonWatch: 'Watch',
  titleVideo: 'Videos',
  buttonWatchVideo: 'Watch a video for crop coins',
  buttonOffers: 'Free credits from our partners',
  buttonBillToPhone: 'Pay with your phone bill',
  bodyPurchasePreviousToUnlock: 'Buy the offer for {0} first to open this one.',
  tocBilling: 'The price is added to your phone bill.',
  warnNoCarrier: 'You can buy credits in the phone app. Do you want to get it?',
  downloadUrl: '/',

  // Credits that refill themselves.
  labelAutoLoad: 'Refill',
  msgAutoLoadBeforeSetup: 'Set up a refill, and you never run out of credits.',
  msgAutoLoadAfterSetup: 'Your refill is ready. Choose how much you want at a time.',
  msgAutoLoadPromo: 'Pale gifts come from your second refill on.',
  buttonSetup: 'Set up',
  bodyPricePointNotApproved: 'Please set up your refill first.',
  confirmManualRefill: 'Refill now for {0} {1}? You get {2} {3}.',
  confirmAutoRefillCancel: 'Do you want to end your refill?',
  confirmAutoRefillCancelNote: 'The credits that you have are yours to keep.',
  confirmAutoRefillCancelNote2: 'You will lose the extra credits that come with it!',
  errorPreApproval404: 'This refill does not exist any more. Please set it up again.',
  errorPreApproval406: 'This refill was ended. Please set it up again.',
  msgPreApprovalTokenExpired: 'That took a little too long. Please set up your refill again.',
  bodyOopsies: 'Oopsies! That did not work. Please try again.',

  // Paying.
  msgMayHavePaid:
    'The connection was lost, and your payment may have gone through. Please look into your money history before you pay again.',
  buttonPurchase: 'Buy',
  confirmPurchase: 'Buy {2} credits for {0} {1}?',
  msgPurchaseSuccess: 'Thank you! You paid {0} {1} and got {2} credits.',
  labelTransaction: 'Your purchase',
  paypalStatus202: 'We are waiting for your payment. This can take a minute.',
  text_Pin: 'PIN',
  labelCode: '+{0} {1}',
  msgVerifyPhone1: 'What is your phone number? We will send you a PIN.',
  msgVerifyPhone2: 'Please enter the PIN that we have sent to your phone.',
  msgWalletPin: 'Please enter the PIN from your phone to complete your purchase.',
  msgPinSent: 'The PIN is on its way.',
  buttonVerify: 'Confirm',
  buttonResend: 'Send again',
  buttonComplete: 'Complete',

  // The offer for the start.
  titleStartup: 'A good start',
  rewardTitle: 'Only for new farmers',
  msgYouGet: 'You get',
  msgYouAlsoGet: 'and also',
  labelPreviousOffer: 'Previous offer',
  labelNextOffer: 'Next offer',

  // Money history.
  titlePayments: 'Payments',
  titleCropCoins: 'Crop coins',
  labelGiftVip: 'VIP gift',
  walletStatus200: 'Paid',
  walletStatus202: 'Waiting',
  walletStatus402: 'Not enough money',
  walletStatus505: 'Not paid',
  labelCCHistoryLevelRewards: 'Level reward',
  labelCCHistoryTeamFishing: 'Team fishing',
  labelCCHistoryTeamFarming: 'Team farming',
  labelCCHistoryWatchedAds: 'Watched a video',
  labelCCHistorySpin: 'Workshop',
  labelCCHistoryFishingQuest: 'Fishing quest',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
