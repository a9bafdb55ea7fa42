import { addTexts } from '../../core/strings.ts';

/** Texts about players, and about the player's own profile. */
const texts = {
  labelVisit: 'Visit',
  labelVisits: 'Visits to the farm',
  labelWishList: 'Wishes',
  labelEdit: 'Edit',
  labelChat: 'Write',
  labelAuction: 'Auctions',
  labelLike: 'Like',
  labelDislike: 'Dislike',
  btnMore: 'More',
  labelUnfriend: 'Remove from friends',
  labelAddFavorite: 'Add to favorites',
  labelUnFav: 'Remove from favorites',
  labelBlock: 'Block',
  labelBlockUnfriend: 'Block and remove from friends',
  labelUnblock: 'Unblock',
  labelReport: 'Report',

  // Teams.
  buttonGReinvite: 'Invite again',
  buttonGUninvite: 'Withdraw the invitation',
  buttonGKick: 'Remove from my team',
  buttonGPromote: 'Make team leader',
  buttonGLeave: 'Leave my team',
  buttonGDisband: 'Disband my team',

  // Reports.
  titleReportQuestion: 'What is wrong?',
  labelReportNoReason: 'Nothing, really',
  labelReportFancyFarm: 'Their farm is nicer than mine',
  labelReportInactive: 'They are never here',
  labelReportSpamming: 'They write too much',
  labelReportIllegal: 'They break the rules',
  textExplainReport: 'What has happened, and where?',
  bodyReportMsg: 'Our staff reads every report.',
  bodyReportMsg2: 'Please report only what is true.',
  buttonSendReport: 'Send report',
  bodyProvideInfo: 'Please tell us a little more.',
  titleReportConfirm: 'Send this report?',
  bodyThankReport: 'Thank you! We will look into it.',
  bodyPimpUpFarm: 'Some credits would make yours shine, too!',
  bodyRandomMsg1: 'The cows have discussed it. They see no problem.',
  bodyRandomMsg2: 'Noted, with a feather, on a leaf. The wind has it now.',
  bodyRandomMsg3: 'A scarecrow will stare at them for an hour.',
  bodyRandomMsg4: 'Have you tried a cup of tea?',
  bodyRandomMsg5: 'The hens voted: three for, three against, one egg.',
  bodyRandomMsg6: 'We have told the turnips. They are shocked.',
  bodyRandomMsg7: 'No reason is a good reason to be friends.',

  // Who is online, and earlier names.
  labelAll: 'All',
  bodyNobodyOnline: 'Nobody is online right now.',
  bodyNeedBirthday: 'Only adults can see who is online. Do you want to enter your birthday now?',
  bodyNotOldEnough: 'This is for adults.',
  titlePastNames: 'Earlier names',
  bodyFarmerPlayedAs: 'This farmer was also known as:',
  bodyNameUnchanged: 'This farmer has always had the same name.',

  // The player's own profile, with photos and avatars.
  buttonAvatar: 'Choose an avatar',
  labelAge: 'Birthday',
  labelAgeGiven: 'Age',
  labelSex: 'Gender',
  labelCountry: 'Country',
  labelYearsOld: '{age} years old',
  qSetBirthday: 'Were you born on {0}? You cannot change this later.',
  errorBirthday: 'This cannot be your birthday.',
  buttonChangeName: 'Choose your name',
  labelNickname: 'What others call you',
  labelNameEmpty: 'Please enter a name.',
  confirmChangeName: 'A new name costs {0}',
  labelAlbum: 'Your photos',
  labelAboutYou: 'About you',
  labelPhotos: 'Photos',
  labelPhoto: 'Photo {0}',
  bodyNoPhotos: 'There are no photos of you yet.',
  bodyNewPhoto: 'Others will see your new photo as soon as we have had a look at it.',
  msgDeletePhoto: 'Remove this photo from your album?',
  titleYourPhoto: 'Your photo',
  titleYourMood: 'First your mood, then who you are',
  msgChooseColor: 'And who are you?',
  labelFace: 'Mood {0}',
  labelColor: 'Person {0}',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
