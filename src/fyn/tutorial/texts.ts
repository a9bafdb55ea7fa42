import { addTexts } from '../../core/strings.ts';

const texts = {
  titleLanding0: 'Grow your farm',
  titleLanding1: 'Trade with friends',
  titleLanding2: 'Play as a team',
  buttonStart: 'Start',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
