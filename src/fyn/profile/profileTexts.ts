import { addTexts } from '../../core/strings.ts';

/** The player's own profile, with photos and avatars. */
const texts = {
  buttonAvatar: 'Choose an avatar',
  labelAge: 'Birthday',
  labelSex: 'Gender',
  labelCountry: 'Country',
  labelYearsOld: '{age} years old',
  qSetBirthday: 'Were you born on {0}? You cannot change this later.',
  errorBirthday: 'This cannot be your birthday.',
  confirmChangeName: 'A new name costs {0}',
  labelAlbum: 'Your photos',
  labelAboutYou: 'About you',
  labelPhotos: 'Photos',
  labelPhoto: 'Photo {0}',
  bodyNoPhotos: 'There are no photos of you yet.',
  bodyNewPhoto: 'Others will see your new photo as soon as we have had a look at it.',
  msgDeletePhoto: 'Remove this photo from your album?',
  titleYourPhoto: 'Your photo',
  titleYourMood: 'How do you feel today?',
  msgChooseColor: 'Choose a color',
  labelFace: 'Face {0}',
  labelColor: 'Color {0}',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
