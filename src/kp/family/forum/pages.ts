import type { Fail } from '../../../core/http.ts';
import { string } from '../../../core/strings.ts';
import { make, setContent } from '../../../platform/dom.ts';
import { latest, type Wrap } from '../../../platform/latest.ts';
import { showBusy } from '../../../widgets/busy.ts';
import { FORUM_COUNT, pagesOf } from '../../forum/forums.ts';
import { kp_paging } from '../../forum/paging.ts';
import { type GroupOptions, kp_group } from './group.ts';

export interface PagesOptions extends GroupOptions {
  /** Index of the first entry on the current page. */
  offset: number;
}

/** A group whose list has several pages. */
export abstract class PagedGroup<O extends PagesOptions> extends kp_group<O> {
  static override defaults: PagesOptions = { ...kp_group.defaults, offset: 0 };
  private readonly paging = kp_paging.on(make('div'), { pages: 0 });
  /** Ensures that only the page requested last is shown. */
  private readonly latestPage = latest();
  private settled = (): void => {};
  /** Offset of the page that is shown, if any. */
  private shown: number | undefined;

  protected override create(): void {
    super.create();
    setContent(this.$name, make('bdi', '', this.heading()));
    this.$footer.append(this.paging.element);
    this.paging.navigate.addListener((page) => this.refresh(page * FORUM_COUNT));
    this.refresh(this.options.offset);
  }

  protected abstract heading(): string;

  /** Loads and shows the page that starts at an offset. */
  abstract refresh(offset?: number): void;

  override onError(after?: () => void): Fail {
    const showError = super.onError(after);
    return (status, error) => {
      this.settled();
      showError(status, error);
    };
  }

  /**
   * Returns a wrapper for the responses that make up a new page. The busy indicator stays until the page is shown or
   * one of the requests fails.
   */
  protected turnPage(): Wrap {
    this.settled();
    this.settled = showBusy(this, string('waitFetchForums'));
    const answered = this.latestPage();
    return (callback) => this.whileAlive(answered(callback));
  }

  protected showPage(rows: HTMLElement[], offset: number, count: number): void {
    this.options.offset = offset;
    this.settled();
    this.paging.set(offset / FORUM_COUNT, pagesOf(count));
    setContent(this.$list, ...(rows.length ? rows : [make('p', 'none', string('bodyNoThreads'))]));
    if (offset !== this.shown) this.element.scrollIntoView();
    this.shown = offset;
  }
}
