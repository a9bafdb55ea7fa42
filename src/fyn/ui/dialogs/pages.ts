import { string } from '../../../core/strings.ts';
import { make, remove, setContent } from '../../../platform/dom.ts';
import { latest } from '../../../platform/latest.ts';
import { Widget } from '../../../platform/widget.ts';
import { retryButton } from '../controls/buttons.ts';

/** Receives whether there are more rows, and the rows of the page. Without arguments, the page has failed to load. */
export type PageEnded = (more?: boolean, rows?: HTMLElement[]) => void;

export interface PagesOptions {
  /** Requests the rows from an offset on. */
  load: (offset: number, ended: PageEnded) => void;
  /** Number of rows in a page. */
  size: number;
}

/** A list that loads page by page, as the player scrolls to its end. A page that fails to load can be retried there. */
export class fyn_pages extends Widget<PagesOptions> {
  readonly end = make('li', 'last');
  private offset = 0;
  private loading = false;
  private readonly lists = latest();
  /** Ignores the responses to requests from before the latest restart. */
  private answered = this.lists();
  private readonly observer = new IntersectionObserver(
    (entries) => entries.some(({ isIntersecting }) => isIntersecting) && this.load(),
    { root: this.element, rootMargin: '600px' },
  );

  protected override create(): void {
    super.create();
    this.element.append(this.end);
    this.observer.observe(this.end);
    this.addCleanup(() => this.observer.disconnect());
  }

  /** Call this when a row is deleted on the server, too: the rows after it move up by one. */
  onRowRemoved(): void {
    this.offset = Math.max(this.offset - 1, 0);
  }

  /** Continues after the given number of rows. For a list that has grown since its end was loaded. */
  readOn(rows: number): void {
    this.offset = rows;
    this.load();
  }

  /** Removes all rows and loads the list again, for example for another search. Pending responses are ignored. */
  restart(): void {
    this.answered = this.lists();
    this.offset = 0;
    this.loading = false;
    for (const row of [...this.element.children]) if (row !== this.end) remove(row);
    this.load();
  }

  private load(): void {
    if (this.loading) return;
    this.loading = true;
    setContent(this.end, string('labelLoading'));
    const ended: PageEnded = (more, rows = []) => {
      this.add(rows);
      this.settle(more);
    };
    this.options.load(this.offset, this.whileAlive(this.answered(ended)));
  }

  /** A list that changes while it loads may repeat rows, so rows with a known id are skipped. */
  private add(rows: HTMLElement[]): void {
    const known = new Set([...this.element.children].map(({ id }) => id));
    this.end.before(...rows.filter(({ id }) => !id || !known.has(id)));
  }

  private settle(more?: boolean): void {
    this.loading = false;
    setContent(this.end);
    this.observer.unobserve(this.end);
    if (more === undefined) return this.end.append(retryButton(() => this.load()));
    this.offset += this.options.size;
    // Observing the element again reports whether it is still in view.
    if (more) this.observer.observe(this.end);
  }
}
