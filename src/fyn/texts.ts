/*
 * Registers the game's English texts when the module is first imported. The imports above run
 * before the body of this module, so the shared texts and those of the farm, shell and interface
 * are in place before `addTexts` is called at the end. That order lets a text here replace a
 * shared one, and it must be kept. The object serves twice: its values are registered at run time,
 * and its type extends the `Texts` interface, so a key added here needs no separate declaration.
 */
import { addTexts } from '../core/strings.ts';
import '../kp/texts.ts';
import './farm/texts.ts';
import './shell/navigation/texts.ts';
import './shell/texts.ts';
import './ui/texts.ts';

/**
 * Texts of the game, which replace shared ones with the same key, and texts that several modules use. The companion app
 * uses the same keys and dictionaries. Many texts are only for it, such as its menu (`buttonMenu0`) and its feeds
 * (`feed_harvest`).
 */
const texts = {
  // Product, sign-out and network.
  titleGame: 'Furrowfen',
  error401: "We've signed you out because your account was used on multiple devices.",
  errorNoNetwork: 'Oops, lost an internet connection. Running in an offline mode.',
  titleError: 'Sorry!',
  msgMustLogin: 'You must login to use this feature.',

  // Busy-indicator texts.
  waitProfile: 'Loading a profile...',
  waitFriends: 'Loading your riends...',
  waitFeeds: 'Loading feeds...',
  waitSetting: 'Loading settings...',
  waitSetSetting: 'Updating your settings...',
  waitLogout: 'Signing out...',

  // Sign-in, sign-up and password retrieval.
  errorForgot400: 'Please enter a valid email.',
  errorForgot404: 'Sorry! We could not find your email in our system. Please try another email.',
  errorLogin400: 'Please enter a valid email or Zelv id',
  errorLogin401: 'Your email/Zelv id and password do not match.',
  errorFacebook409:
    'Uh-oh, your ZelvPlay account is bound to a different facebook account. Please sign in from that account.',
  msgLogin: 'Please sign in',
  msgForgot: 'Password retrieval',
  msgSent: 'Email sent',
  msgSentDetail: 'Follow the instructions in the email we just sent to login to your account!',
  textUid: 'Email or ZelvID',
  textEmail: 'Email',
  buttonBackToLogin: 'Back to login',
  buttonLogin: 'Enter',
  buttonForgot: 'Forgot password',
  buttonSend: 'Send email',
  buttonNewUser: 'Sign up',
  buttonExistingUser: 'Log in',
  buttonFacebook: 'Facebook',
  buttonZelvId: 'Zelv ID',
  buttonEmail: 'Email',
  buttonClickHere: 'Click here',
  buttonTC: 'terms of service',
  buttonPrivacy: 'privacy policy',
  msgNewUser: 'New to Furrowfen? Start here.',
  msgExistingUser: 'I have an account.',
  msgNew_Email: 'Sign up using email',
  msgLogin_Email: 'Log in using email',
  msgNew_ZelvId: 'Sign up using Zelv ID',
  msgLogin_ZelvId: 'Log in using Zelv ID',
  text_Email: 'Email',
  text_ZelvId: 'Zelv ID',
  msgForgotHelp: 'Need help with your password?',
  msgTC: 'By clicking sign up, you agree to our',
  msgFBTC: 'By clicking Facebook, you agree to our',
  msgAnd: 'and our',
  titleSignup: 'Sign up using...',
  titleLogin: 'Log in using...',
  titleFacebook: 'Facebook',

  // Sign-out, updates and the companion menu.
  msgSignout: 'Are you sure you wish to signout?',
  titleSignout: 'Sign out?',
  title401: 'Signed out',
  buttonSignout: 'Sign out',
  msgUpgrade:
    'Hey, a new version of FYN companion app is available. Do you wish to download and install now?',
  msgUpgradeForce: 'Hey, a new version of FYN companion app is available. Install now!',
  titleUpgrade: 'Updates',
  buttonUpdate: 'Check updates',
  buttonMenu0: 'Status',
  buttonMenu1: 'Feeds',
  buttonMenu2: 'Ruvarer',
  buttonMenu3: 'Friends',
  buttonMenu4: 'Settings',
  buttonBack: 'Back',
  buttonFarm: 'Go to my farm',
  buttonSuggest: 'Suggest me some friends',

  // Friends, farm status and expiry captions.
  labelNA: 'N/A',
  labelEmptyFriend: "You haven't added any farm buddies yet.",
  msgEmptyFriend:
    'Go to Furrowfen to add new friends, then check back here to see how you can be the friendliest farmer ever!',
  textSearch: 'Search friends',
  labelExpDays: 'days',
  labelExpDay: 'day',
  labelExpired: 'expired',
  labelExpiresIn: 'expires in',
  label_s_farm: "'s farm",
  labelHarvest: 'Harvest',
  labelMaint: 'Maintenance',
  labelBlue: 'GOOD!',
  labelYellow: 'NEEDS WORK!',
  labelRed: 'CRITICAL!',
  labelHelp: 'HELP ME!',

  // News-feed notices.
  feed_harvest: 'Harvest time',
  feed_harvest_msg: 'You have crops ready for harvest!',
  feed_outbid: 'Auction item outbid',
  feed_outbid_msg: 'Try another bid.',
  feed_fert: 'Friendly fertilization',
  feed_fert_msg: 'Say thanks to your awesome neighbor!',
  feed_unlock: 'Plot gift',
  feed_unlock_msg: "You've got generous farmer friends!",
  feed_zedo: 'Packed barn',
  feed_zedo_msg: 'Your barn is full!',
  feed_comment: 'New farm comment',
  feed_comment_msg: 'Someone left you a farm message.',
  feed_won: 'You won',
  feed_won_msg: 'The auction item is yours!',
  feed_end: 'Sold!',
  feed_end_msg: 'Your auctioned item was just sold.',
  feed_fwb: 'Welcome to FwB!',
  feed_fwb_msg: 'Your friend just gifted you a FwB membership.',
  feed_sale: 'Sale!',
  feed_spin: 'Super spin!',
  labelEmptyFeed: 'No activities.',
  msgEmptyFeed: 'Go to Furrowfen and help your friends, and they will gladly help you back!',

  // Settings.
  labelNotSettings: 'Notification settings',
  labelOtherSettings: 'Other settings',
  set_AuctionOutbid: 'Auction outbid',
  set_AuctionEnding: 'Auction ended',
  set_FriendUnlocked: 'Friend unlock',
  set_FriendLeftComment: 'Comment',
  set_AuctionWon: 'Auction won',
  set_ZedoFull: 'Zedo full',
  set_NeedsHarvest: 'Needs harvest',
  set_FriendOfferedFwb: 'Received Fwb',
  set_AuctionSold: 'Auction sold',
  set_FriendFertilized: 'Fertilize',
  set_Sale: 'Sales!',
  set_Mail: 'New mail',
  set_language: 'Language',
  set_music: 'Background music',
  set_sound: 'Sound effect',

  // Spin game, loot and the pay table.
  labelDaily: 'Daily spin',
  labelSuper: 'Super spin',
  labelNow: 'Now',
  labelNext: 'NEXT',
  labelSpin: 'SPIN',
  labelLoot_animals: 'Animal crate',
  labelLoot_misc: 'Mystery box',
  labelLoot_seeds: 'Seed bag',
  labelLoot_bbs: 'Cash bag',
  labelUnknown: 'Unknown',
  labelWashed: 'Washed Away',
  textDay: 'DAY',
  textNew: 'NEW',
  textSuper: 'SUPER',
  titlePaytable: 'Pay Table',
  titleWin: 'You Win!',
  titleLose: 'Oh no!',
  titleSuper: 'SUPER SPINS',
  titleDaily: 'DAILY REWARD',
  buttonPaytable: 'PAY TABLE',
  buttonWin: 'Awesome!',
  buttonLose: 'Okay',
  buttonDaily: 'Okay',
  buttonInviteNow: 'Invite now!',
  msgLose: 'Spin every day to prevent your prizes from being washed away.',
  msgDaily: 'Keep spinning daily to reduce to the water level and win even more prizes!',
  msgSuperInvite1: 'Want more spins & better loot?',
  msgSuperInvite2: 'Get your friends to join FYN and earn Super Spins',
  msgSuperInvite3: 'Each spin wins you RARE and EXCLUSIVE items!',
  errorSpin404:
    "Oopsies! Looks like Dov's new toy is outdated and you received some mysterious item. You'll have to go to your barn to see what you won.",
  errorSpin405: "Sorry, your spin isn't up yet!",
  errorSpin409: 'Sorry! The server is spinnning out of control. Try again shortly.',
  errorSlots404: "Sorry, Dov's new toy is currently under service. Please check back again shortly.",
  errorLoot409: 'You already claimed your free starter prize.',
  errorLoot500: "Server is busy, but don't you worry, your loot is safe in your barn.",

  // Invitations.
  buttonInvite: 'Invite friends',
  buttonSms: 'Text message',
  buttonAll: 'Select all',
  buttonClear: 'Clear all',
  buttonYes: 'Yes',
  buttonNo: 'No',
  msgInvite: 'Hey play Furrowfen with me!',
  msgInviteEmail:
    'Hey play Furrowfen with me! Make sure you follow this link so both of us get goodies! :D {url}',
  msgInviteSms: 'Hey play FYN with me! {url}',
  subjectInvite: 'Furrowfen',
  msgReferrer: 'Let us make you friends now.',
  titleReferrer: 'Invited by a friend?',
  titleInvites: 'Invite friends via:',
  titleEmails: 'Address book',
  titlePhones: 'Address book',

  // The mascot's speeches.
  msgSplash: "Hi! I'm Ruvarer. Farm with me and thousands of other players now! &#9829;",
  msgWelcome: ["Hiya! I'm Ruvarer and welcome to my farm.", 'I have a new toy in the back, wanna see it?'],
  msgWelcome2: [
    "Tada! Here is my latest invention, isn't it magnificent?",
    'Go ahead and try it out. Just give that stick a nice hard tug or two!',
  ],
  msgWelcome3: ["Nice, why don't you use that on your farm now? ", "Oh wait! I didn't catch your name..."],
  msgWelcome4: ["Nice, why don't you use that on your farm now?"],
  msgClick: 'Tap anywhere to continue',

  // Surveys.
  titleSurvey: 'New Survey',
  placeholderSurveyOption: 'Please provide an option',
  errorSurveyTooFewOptions: 'Need at least 2 options',
  errorSurveySubjectMissing: 'Survey question cannot be empty',
  textEnterSurveyQuestion: 'Enter survey question here',

  // Billing and the display name.
  titleBilling: 'Billing',
  msgBillingSuccess: 'Woot, your transaction went through! Spin them away!',
  labelEnterDisplay: 'Hey, what should we call you?',
  labelDisplay: 'Enter name here',
  labelWarnDisplay: 'Please remember, you cannot change this later, so make it a good one!',
  buttonChange: 'Change',
};

/**
 * Merges the keys into the interface in `strings.ts`, for the compiler only; nothing of this
 * exists at run time. The body is empty because the members come from `typeof texts`, where most
 * values have the type `string` and the speeches such as `msgWelcome` have `string[]`. If another
 * module merges its texts in the same way, a key found in both must have the identical type: a
 * list here in place of a plain string there does not compile. `Readonly` covers the properties,
 * not the items inside the lists.
 */
declare module '../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
// The call must start its line and the keys must stay indented by two spaces, because
// `texts.test.ts` finds text modules and their keys by that layout. The same test demands that
// each key, unless it ends in `Url`, exists in every `fyn.*.json` dictionary, with the same
// placeholders. `msgInviteSms` contains `{url}`, for example, so a translation without `{url}`
// fails. A list such as `msgWelcome` may be stored there item by item, starting with
// `msgWelcome.0`. After adding or renaming a key, or changing a placeholder, update the
// dictionaries too.
addTexts(texts);
