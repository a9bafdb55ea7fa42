import { addTexts } from '../../../core/strings.ts';

const texts = {
  /** Each game says its own name here. */
  titleGame: 'our game',
};

declare module '../../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
