/*
 * Adds a set of English texts to the shared table as a side effect of being imported. The same
 * object supplies both the texts at run time and the keys for the type checker, so the two cannot
 * drift apart.
 */
import { addTexts } from '../../core/strings.ts';

/** Texts that all games can use, even if the shared code does not. */
const texts = {
  titleChat: 'Chat',
  titleTutorial: 'How to play',
  titleAllTime: 'All time',
  waitLeader: 'Getting the leaders...',
  buttonLeaders: 'Leaders',
  buttonForum: 'Forum',
  buttonTop: 'Top',
  buttonSkip: 'Skip',

  // Sign-in.
  greetLogin: 'Welcome back!',
  greetJoin: 'Welcome!',
  textUsername: 'Username',
  textDisplay: 'Display name',
  titlePassword: 'Password',
  titleLoginFailed: 'Login failed',
  titleRegisterFailed: 'Sign-up failed',
  waitWizard: 'Please wait...',

  // Sign-in with an account on the publisher's portal.
  labelConnectZelv: 'Connect to Zelv',
  msgConnectZelv: 'Do you have an existing Zelv username? You can bind it to this ZelvPlay account.',
  msgLoginZelv: 'Do you already have an existing Zelv username? Signin using Zelv credentials.',
  errorZelv400: 'Please enter a valid Zelv username.',
  errorZelv401: 'Please check your username and password are valid, and try again.',
  errorZelv404: 'Sorry, this username is not found.',
  errorZelv409: 'Sorry, this username is already bound to another account.',

  // Friend requests and invitations.
  errorFriend304: "You're already a friend.",
  errorFriend400: 'Please enter a valid e-mail.',
  errorFriend404: 'Your friend is not in ZelvPlay yet. Do you wish to send an invite?',
  errorFriend405: 'Cannot send friend request to yourself!',
  errorFriend406: 'Sorry, your friend cannot take more friend requests at the moment.',
  errorFriend409: 'There is already a pending friend request.',
  bodySentSms: 'Your text message has been sent.',
  bodySentEmail: 'Your e-mail has been sent.',
};

declare module '../../core/strings.ts' {
  // Merged into the shared interface, so a key added to `texts` is known to the type checker
  // without a second list.
  interface Texts extends Readonly<typeof texts> {}
}
// The declaration above leaves nothing at run time. Without this call the keys would pass the type
// check, but their texts would not be registered.
addTexts(texts);
