/*
 * Registers the English texts of the settings screen, the account forms and the switching of
 * accounts. Code elsewhere asks for a text by its key, as in `string('labelVersion', ...)`, where
 * the further argument takes the place of `{0}`: 3.2 gives "Version 3.2". Modules that show these
 * texts import this one just for its effect, since nothing is exported.
 */
import { addTexts } from '../../core/strings.ts';

/** Texts of the settings, and about the player's account. */
const texts = {
  labelGameSettings: 'The game',
  labelAccount: 'Your account',
  set_audio: 'Sound',
  set_timer: 'Time left on the plots',
  set_regularFeed: 'Feed with one tap: usual feed',
  set_superFeed: 'Feed with one tap: super feed',
  set_vorev: 'The guide among your friends',
  set_snow: 'Seasons on the farm',
  set_hw: 'Faster graphics',
  set_heirloom: 'Heirlooms as levels',
  set_disableSellTrophyItemConfirm: 'Sell trophy items without asking',
  set_enableOldZedoView: 'The barn as it used to be',
  bodyNotKept: 'There is no room left on this device, so this will not be saved.',
  labelEmail: 'Email',
  labelPassword: 'Password',
  labelLanguage2: 'Language',
  labelFacebook: 'Facebook',
  labelTwitter: 'Twitter',
  labelConnected: 'Connected',
  labelConnectNow: 'Connect',
  labelNotValidated: 'not confirmed yet',
  titleUpdateEmail: 'Your email address',
  titleUpdatePass: 'A new password',
  textNewPassword: 'New password',
  textAgain: 'Once more',
  titleUpdateLang: 'Language',
  titleChangeLanguage: 'Switch to {0}?',
  bodyReloadRequired: 'The game will restart.',
  labelRestart: 'Restart the game',
  labelRedeem: 'Redeem a code',
  labelDeleteAccount: 'Delete the account',
  titleDeleteAccount: 'Delete your account?',
  bodyDeleteAccountConfirm: 'Your farm would be gone for good.',
  bodyByeGoodFriend:
    'Please write to {0} from your own address, so that we know it is you. Good-bye, friend!',
  msgFbConnected: 'Facebook is connected.',
  msgTwitterConnected: 'Twitter is connected.',
  labelVersion: 'Version {0}',

  // Other accounts on the device, and confirming an address.
  titleSwitchAccount: 'Switch account',
  titleAlternateAccountLogin: 'Add an account',
  labelAddAccount: 'Add an account',
  bodyAddAccount: 'Does somebody else play on this device? They can log in here.',
  labelRemoveAccount: 'Forget {0} on this device',
  msgSwitchAccountMaxReached: 'You cannot add any more accounts.',
  msgConfirmRemoveAllSwitchableAccounts: 'Forget all accounts on this device?',
  bodySwitchAccountAuthFailed: 'Please enter the password of this account again.',
  buttonSwitchAccount: 'Play with another account',
  buttonValidate: 'Confirm',
  bodyNeedEmailTitle: 'Hello {0}! Where can we reach you?',
  msgValidateEmail: 'We have sent you an email. Follow the link in it to confirm your address.',
  bodyWhyEmail:
    'With a confirmed address, your farm is safe: you can sign in on any device, and get a new password.',
  errorEmail400: 'Please check the address.',
  errorEmail404: 'Please enter your email address.',
  errorEmail409: 'Another account has this address.',
  errorPass404: 'Please enter a password.',
};

/**
 * Adds the keys to the shared `Texts` interface by declaration merging. The type is derived from
 * the object, so a new text needs only its line above, and a renamed key changes the type along
 * with it.
 */
declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
// The declaration above exists only for the type checker and leaves no code behind. This call
// makes the texts available at run time, and it runs when the module is first imported. Without
// such an import, a key could pass the type check while its text had not been added.
addTexts(texts);
