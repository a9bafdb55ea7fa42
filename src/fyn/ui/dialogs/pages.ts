import { string } from '../../../core/strings.ts';
import { make, remove, setContent } from '../../../platform/dom.ts';
import { Widget } from '../../../platform/widget.ts';
import { onClick } from './modal.ts';

/** Tells whether there are more rows, or nothing where they could not be had. */
export type PageEnded = (more?: boolean) => void;

export interface PagesOptions {
  /** Adds the rows from an offset on before `end`. */
  load: (offset: number, ended: PageEnded) => void;
  /** How many rows a page has. */
  size: number;
}

/** A list that is read page by page, as the player comes to its end. A page that fails can be tried again there. */
export class fyn_pages extends Widget<PagesOptions> {
  readonly end = make('li', 'last');
  private offset = 0;
  private loading = false;
  private readonly observer = new IntersectionObserver(
    (entries) => entries.some(({ isIntersecting }) => isIntersecting) && this.load(),
    { root: this.element, rootMargin: '200px' },
  );

  protected override create(): void {
    super.create();
    this.element.append(this.end);
    this.observer.observe(this.end);
    this.own(() => this.observer.disconnect());
  }

  /** A row has gone from the service's list, too: those behind it have moved up. */
  forget(row: Element): void {
    remove(row);
    this.offset = Math.max(this.offset - 1, 0);
  }

  private load(): void {
    if (this.loading) return;
    this.loading = true;
    setContent(this.end, string('labelLoading'));
    this.options.load(
      this.offset,
      this.whileHere((more) => this.settle(more)),
    );
  }

  private settle(more?: boolean): void {
    this.loading = false;
    setContent(this.end);
    this.observer.unobserve(this.end);
    if (more === undefined) return this.offerRetry();
    this.offset += this.options.size;
    // Tells anew whether the end is in view.
    if (more) this.observer.observe(this.end);
  }

  private offerRetry(): void {
    const retry = make('button', 'button quiet', string('buttonRetry'));
    onClick(retry, () => this.load());
    setContent(this.end, retry);
  }
}
