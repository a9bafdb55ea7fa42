import { addTexts } from '../../../core/strings.ts';

/** What the game itself says in the same way. */
const texts = {
  lableOnline: 'Online',
};

declare module '../../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
