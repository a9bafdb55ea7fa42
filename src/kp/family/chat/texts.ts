/*
 * Registers the chat texts on import and adds their keys to `Texts`.
 */
import { addTexts } from '../../../core/strings.ts';

const texts = {
  labelStartChat: '<Start chat>',
  waitFetchMsgs: 'Getting messages...',
};

declare module '../../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
