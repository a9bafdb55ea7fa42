import { string } from '../../../core/strings.ts';
import { make, remove, setContent } from '../../../platform/dom.ts';
import { latest } from '../../../platform/latest.ts';
import { Widget } from '../../../platform/widget.ts';
import { retryButton } from '../controls/buttons.ts';

/** Tells whether there are more rows, or nothing where they could not be had, and hands over those of the page. */
export type PageEnded = (more?: boolean, rows?: HTMLElement[]) => void;

export interface PagesOptions {
  /** Asks for the rows from an offset on. */
  load: (offset: number, ended: PageEnded) => void;
  /** How many rows a page has. */
  size: number;
}

/** A list that is read page by page, as the player comes to its end. A page that fails can be tried again there. */
export class fyn_pages extends Widget<PagesOptions> {
  readonly end = make('li', 'last');
  private offset = 0;
  private loading = false;
  private readonly lists = latest();
  /** Of the list that is shown now: answers to an earlier one come too late. */
  private answered = this.lists();
  private readonly observer = new IntersectionObserver(
    (entries) => entries.some(({ isIntersecting }) => isIntersecting) && this.load(),
    { root: this.element, rootMargin: '600px' },
  );

  protected override create(): void {
    super.create();
    this.element.append(this.end);
    this.observer.observe(this.end);
    this.own(() => this.observer.disconnect());
  }

  /** A row has gone from the service's list, too: those behind it have moved up. */
  forget(): void {
    this.offset = Math.max(this.offset - 1, 0);
  }

  /** The list has grown since its end was read: reads on behind the rows that it had. */
  readOn(rows: number): void {
    this.offset = rows;
    this.load();
  }

  /** Begins anew, such as for another search: what is there goes, and what was asked for before is dropped. */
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
    this.options.load(this.offset, this.whileHere(this.answered(ended)));
  }

  /** Lists that change while they are read repeat rows: each is shown once, by its id. */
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
    // Tells anew whether the end is in view.
    if (more) this.observer.observe(this.end);
  }
}
