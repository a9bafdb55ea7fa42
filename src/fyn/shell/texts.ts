import { addTexts } from '../../core/strings.ts';

/** What the start says. */
const texts = {
  errorBrowser: 'This browser cannot show the game. Please try another one.',
  msgLoading: 'Loading...',
  msgReload: 'You have been away for a while. Do you want to load the game again?',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
