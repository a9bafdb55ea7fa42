import { make, remove } from '../../platform/dom.ts';
import { Widget } from '../../platform/widget.ts';

export interface PagesOptions {
  /** Adds the rows from an offset on before `end`. Tells whether there are more, or nothing where that has failed. */
  load: (offset: number, ended: (more?: boolean) => void) => void;
  /** How many rows a page has. */
  size: number;
}

/** A list that is read page by page, as the player comes to its end. A page that fails is asked for again then. */
export class fyn_pages extends Widget<PagesOptions> {
  readonly end = make('li', 'last');
  private offset = 0;
  private loading = false;

  protected override create(): void {
    super.create();
    this.element.append(this.end);
    const observer = new IntersectionObserver(
      (entries) => entries.some(({ isIntersecting }) => isIntersecting) && load(),
      { root: this.element, rootMargin: '200px' },
    );
    const load = (): void => {
      if (this.loading) return;
      this.loading = true;
      this.options.load(
        this.offset,
        this.whileHere((more) => {
          this.loading = false;
          if (more === undefined) return;
          this.offset += this.options.size;
          observer.unobserve(this.end);
          // Tells anew whether the end is in view.
          if (more) observer.observe(this.end);
        }),
      );
    };
    observer.observe(this.end);
    this.own(() => observer.disconnect());
  }

  /** A row has gone from the service's list, too: those behind it have moved up. */
  forget(row: Element): void {
    remove(row);
    this.offset--;
  }
}
