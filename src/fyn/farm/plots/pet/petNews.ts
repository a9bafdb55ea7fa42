/*
 * Opens a dialog with a list that fetches its entries page by page and keeps those with the given
 * dId. Each answer is added in front of pages.end, so later pages follow earlier ones.
 */
import { Utils } from '../../../../core/language.ts';
import { string } from '../../../../core/strings.ts';
import { make } from '../../../../platform/dom.ts';
import { html } from '../../../../platform/markup.ts';
import { fyn } from '../../../fyn.ts';
import { processUserInput } from '../../../ui/controls/userInput.ts';
import { fyn_dialog } from '../../../ui/dialogs/dialog.ts';
import { fyn_pages } from '../../../ui/dialogs/pages.ts';
import { onError } from '../../../ui/screen/failures.ts';

const PAGE = 10;

/** Shows news of other pets with the same illness. */
export function showPetNews(dId: number): void {
  const list = make('ul', 'petNewsList');
  const element = make('div');
  element.id = 'pandemicFeeds';
  fyn_dialog.on(element, { title: string('titlePetNews'), content: list });
  const pages = fyn_pages.on(list, {
    size: PAGE,
    load: (offset, ended) =>
      fyn.api.getPetFeed(
        dId,
        { size: PAGE, offset },
        pages.whileAlive((news) => {
          // Filtering happens after the fetch, so a page can add fewer than PAGE entries.
          for (const one of news.filter((entry) => entry.dId === dId)) {
            const text = one.feed[Utils.languageId()] ?? one.feed.en ?? '';
            pages.end.before(make('li', '', html`${processUserInput(text)}`));
          }
          // Counts the unfiltered entries: 10 fetched with 3 matching is still a full page, while
          // 9 is not.
          ended(news.length === PAGE);
          if (!offset && !news.length) pages.end.textContent = string('bodyNoPetNews');
        }),
        onError('Pet', () => ended()),
      ),
  });
}
