/*
 * Holds the club's texts and registers them with the shared string table when the module is
 * loaded. Modules that look up these keys therefore import it for its side effect alone.
 * Placeholders such as {0} are filled by position, so a changed text has to keep the numbers that
 * its callers rely on.
 */
import { addTexts } from '../../core/strings.ts';

/** Texts about memberships, subscriptions and special offers. */
const texts = {
  // Memberships and rented plots.
  titleFWBPurchase: 'The farm club',
  labelPurchaseFor: 'For {0}',
  labelPurchaseForYourself: 'For yourself',
  bodyYourself: 'yourself',
  bodyFWBSummary: 'Members have a farm hand who works for them, and more:',
  labelFWBDescription1: 'A badge',
  bodyFWBDescription1: 'Everybody sees that you belong to the family.',
  labelFWBDescription2: 'More land',
  bodyFWBDescription2: 'More plots, as long as you are a member.',
  labelFWBDescription3: 'More planting',
  bodyFWBDescription3: "Plant more on your friends' farms.",
  labelFWBDescription4: 'More auctions',
  bodyFWBDescription4: 'Sell more things at the same time.',
  bodyFWBPurchaseConfirm: '{0} days of membership for {1}?',
  bodyPlotRentalConfirm: '{0} days of rented plots for {1}?',
  bodyCost: 'That comes to {0}.',
  bodyFWBTerms: 'A membership does not renew automatically.',
  bodyRent1Unlocked: 'Your plots are open for {0} days. Happy planting!',

  // VIP subscriptions.
  titleVipBenefits: 'What VIPs get',
  labelPer_month: 'each month',
  labelPer_year: 'each year',
  labelPaidBy: 'Paid by {0}',
  labelYouPayFor: 'You pay for',
  buttonSubscribe: 'Subscribe',
  buttonEndSubscription: 'End it',
  bodyWelcomeVip: 'You are a VIP now!',
  labelMonths_1: '{0} month',
  labelMonths_s: '{0} months',
  subscribedSince: 'VIP since {0}',
  renewsOn: 'Renews on {0}',
  subscriptionExpiresOn: 'Ends on {0}',
  failedToChargePlatform: '{0} could not charge you. Please check your account there.',
  PAYPAL: 'PayPal',
  ANDROID: 'Android',
  pendingWithAgreementId: 'Waiting for the first payment',
  vipNonItemPerks: 'and all the perks of a VIP',
  confirmReSubscribe: 'Subscribe again?',
  confirmChargeSubscribe:
    'Subscribe here? You are charged at once, and your old subscription at PayPal stays ended.',
  confirmCancelSubscription: 'Do you really want to end your subscription?',
  msgMayStillSubscribe: 'Your subscription may not have ended. Please have a look in your wallet.',
  bodyFertilizeMultiConfirm: 'Use {0} ×{1} from your barn?',
  bodyVIPGiftSuccess: 'Your gift is on its way. How generous!',

  // Boxes and offers.
  nextDeliveryDate: 'The next box comes in {0}',
  themeMonthlyMystery: 'This month: {0}',
  bodyBoughtCustom: '{0} is yours!',
  titleMonthlyMystery: 'Monthly mystery',
  confirmChangeMonthlyMystery: 'Change your monthly box?',
  confirmCancelMonthlyMystery: 'Do you really want to stop your monthly boxes?',
  bodyCustomCloner: "Made at players' request, for yourself or a friend.",
  bodyContactCustoms:
    'There is nothing on offer for you yet. Write to us if you would like an item of your own!',
};

/**
 * Merges the keys of the table into the shared Texts interface, so that a new entry above is known
 * to the type checker without being declared twice. Only the types are affected; the texts
 * themselves arrive through the call below.
 */
declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
// Runs once, on the first import. Before renaming a key, also look for keys put together at run
// time: the VIP rows build labelPer_month and labelPer_year from the billing period, and a search
// for the full name does not find that use.
addTexts(texts);
