import { addTexts } from '../../core/strings.ts';

/** What players can set, and what they say of their account. */
const texts = {
  labelGameSettings: 'The game',
  labelProfile: 'Profile',
  labelAccount: 'Your account',
  set_audio: 'Sound',
  set_timer: 'Times on the plots',
  set_regularFeed: 'Feed with one tap: usual feed',
  set_superFeed: 'Feed with one tap: super feed',
  set_vorev: 'The guide among your friends',
  set_snow: 'Seasons on the farm',
  set_hw: 'Faster drawing',
  set_heirloom: 'Heirlooms as levels',
  set_disableSellTrophyItemConfirm: 'Sell what a trophy needs without a question',
  set_enableOldZedoView: 'The barn as it used to be',
  labelEmail: 'E-mail',
  labelPassword: 'Password',
  labelLanguage2: 'Language',
  labelFacebook: 'Facebook',
  labelTwitter: 'Twitter',
  labelConnected: 'Connected',
  labelConnectNow: 'Connect',
  labelNotSet: 'Not set',
  labelNotValidated: 'not confirmed yet',
  titleUpdateEmail: 'Your e-mail address',
  titleUpdatePass: 'A new password',
  textNewPassword: 'New password',
  textAgain: 'Once more',
  titleUpdateLang: 'Language',
  titleChangeLanguage: 'Go on in {0}?',
  bodyReloadRequired: 'The game starts again for it.',
  labelRestart: 'Start the game afresh',
  labelRedeem: 'Redeem a code',
  labelDeleteAccount: 'Delete the account',
  titleDeleteAccount: 'Delete your account?',
  bodyDeleteAccountConfirm: 'Your farm would be gone for good.',
  bodyByeGoodFriend: 'Please write to us from your address, so that we know it is you. Good-bye, friend!',
  msgFbConnected: 'Facebook is connected.',
  msgTwitterConnected: 'Twitter is connected.',
  labelVersion: 'Version {0}',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
