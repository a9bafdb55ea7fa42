import { make, remove } from '../platform/dom.ts';
import { createImage } from '../platform/images.ts';
import { Signal } from '../platform/signal.ts';
import { Gestures } from './draggable.ts';

/** Creates the row that appears above a list while it is pulled down. */
export const pulldownRow = (): HTMLElement =>
  make('div', 'pulldown flexBoxH vcenter invisible', createImage('ajaxLoader'));

/** Pixels. The height of the open row, and the distance that triggers a refresh. */
const FAR = 44;

/**
 * Pull to refresh for a box that the browser scrolls. A `gc_scroll` has an option for this. The row opens above the box
 * and pushes it down.
 */
export class gc_pulldown extends Gestures<object> {
  readonly pulled = new Signal();
  private readonly row = pulldownRow();
  /** Pixels by which the box has been pulled. Undefined if the gesture scrolls. */
  private distance: number | undefined;

  protected override create(): void {
    super.create();
    this.element.before(this.row);
    this.addCleanup(() => remove(this.row));
    this.listen('gc.drag.start', () => {
      this.distance = this.element.scrollTop > 0 ? undefined : 0;
    });
    this.listen('gc.drag.move', ({ dy }) => {
      if (this.distance === undefined) return;
      this.distance += dy;
      if (this.element.scrollTop > 0) this.distance = undefined;
      this.open(this.distance);
    });
    this.listen('gc.drag.end', ({ e }) => {
      const { distance = 0 } = this;
      this.distance = undefined;
      this.open(0);
      if (e && distance >= FAR) this.pulled.publish();
    });
  }

  private open(distance = 0): void {
    const height = Math.min(Math.max(distance, 0), FAR);
    this.row.style.height = `${height}px`;
    this.row.classList.toggle('invisible', !height);
  }
}
