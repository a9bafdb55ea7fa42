import { addTexts } from '../../core/strings.ts';

/** Texts of the games of luck: spins, workshop and calendars. */
const texts = {
  labelNextSpin: 'Next spin',
  labelHoldToSkip: 'Hold to skip',
  confirmRateUs: 'Do you like it here? Tell others in the app store!',
  buttonNever: 'Never',
  bodyWhatsInStock: "What's in the cards",
  labelElves: 'Elves',
  titleNeedMoreHelpers: 'Friends bring you more elves.',
  bodyAddedToZedo: '{0} (×{1}) is in your barn.',
  labelGold: 'Gold',
  labelStamp: 'Stamp',
  msgStampSuccess: '{0} is in your barn.',
  errorStamp400: 'This has its stamp already.',
  errorStamp500: 'There was no stamp this time. Please try again.',
  errorCalendar404: 'There is no calendar this month.',
  bodyUseCalendarUnlockItemConfirm: 'Use a calendar token to open this day?',
  bodyUnlockCalendarDayConfirm: 'Open this day for {0}?',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
