/*
 * Registers the invitation screen's texts when it is imported, which is why other modules import
 * it without naming anything.
 */
import { addTexts } from '../../../core/strings.ts';

/** Texts of the invitation screen. */
const texts = {
  titleInvite: 'Invite',
  titleFriend: 'Friends',
  labelZelv: 'Zelv',
  textInvite: 'Enter an email to invite',
  waitFetchContact: 'Please wait while getting friends...',
  buttonAddressBook: 'Address book',
  buttonInviteRandom: 'Open to random',
};

/**
 * Merges the keys into the shared type, so `string()` accepts them.
 */
declare module '../../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
