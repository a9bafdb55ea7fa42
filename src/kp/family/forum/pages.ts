import type { Fail } from '../../../core/http.ts';
import { string } from '../../../core/strings.ts';
import { make, setContent } from '../../../platform/dom.ts';
import { latest, type Wrap } from '../../../platform/latest.ts';
import { showBusy } from '../../../widgets/busy.ts';
import { FORUM_COUNT, pagesOf } from '../../forum/forums.ts';
import { kp_paging } from '../../forum/paging.ts';
import { type GroupOptions, kp_group } from './group.ts';

export interface PagesOptions extends GroupOptions {
  /** Where the page on show begins. */
  offset: number;
}

/** A group that is read page by page. */
export abstract class PagedGroup<O extends PagesOptions> extends kp_group<O> {
  static override defaults: PagesOptions = { ...kp_group.defaults, offset: 0 };
  private readonly paging = kp_paging.on(make('div'), { pages: 0 });
  /** Only the page that was asked for last comes into view. */
  private readonly question = latest();
  private settled = (): void => {};
  /** The offset of the page on show, once there is one. */
  private shown: number | undefined;

  protected override create(): void {
    super.create();
    setContent(this.$name, make('bdi', '', this.heading()));
    this.$footer.append(this.paging.element);
    this.paging.navigate.hear((page) => this.refresh(page * FORUM_COUNT));
    this.refresh(this.options.offset);
  }

  /** What it is called. */
  protected abstract heading(): string;

  /** Reads and shows the page that begins at an offset. */
  abstract refresh(offset?: number): void;

  override onError(after?: () => void): Fail {
    const tell = super.onError(after);
    return (status, error) => {
      this.settled();
      tell(status, error);
    };
  }

  /** For the answers that a new page is made of. The busy sign stays until it is shown, or until one of them fails. */
  protected turnPage(): Wrap {
    this.settled();
    this.settled = showBusy(this, string('waitFetchForums'));
    const answered = this.question();
    return (callback) => this.whileHere(answered(callback));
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
