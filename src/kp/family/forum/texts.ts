/*
 * Registers further forum texts as soon as it is imported, and merges their keys into Texts so
 * that the type checker knows them.
 */
import { addTexts } from '../../../core/strings.ts';
import '../../forum/texts.ts';

/** Forum texts that Furrowfen does not use. */
const texts = {
  labelThreads: 'threads',
  labelThread: 'thread',
  labelPosts: 'posts',
  labelBy: 'by',
  waitFetchForums: 'Getting forums...',
  titlePost: 'New post',
  waitPosting: 'Submitting post...',
};

declare module '../../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
