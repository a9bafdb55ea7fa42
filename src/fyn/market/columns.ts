import { make } from '../../platform/dom.ts';
import { Signal } from '../../platform/signal.ts';
import { Widget } from '../../platform/widget.ts';
import { onClick } from '../../widgets/taps.ts';

interface ColumnsOptions<K extends string> {
  /** A column without a key cannot be sorted. */
  columns: readonly { label: string; key?: K }[];
  /** The column that the rows are already sorted by. It has no arrow at first. */
  by?: K;
}

export interface Order<K extends string> {
  by: K;
  /** True if the player has tapped the same header again to reverse the order. */
  turned: boolean;
}

/** The headers of a list's columns, which sort it. */
export class fyn_columns<K extends string = string> extends Widget<ColumnsOptions<K>> {
  readonly sorted = new Signal<Order<K>>();
  private by = this.options.by;
  private turned = false;
  private readonly heads = new Map<K, HTMLElement>();

  protected override create(): void {
    super.create();
    const { element, options } = this;
    element.classList.add('columns');
    for (const { label, key } of options.columns) {
      const head = make(key ? 'button' : 'span', 'column', label);
      if (key) {
        this.heads.set(key, head);
        onClick(head, () => this.sort(key));
      }
      element.append(head);
    }
  }

  /** Sorts by a column, like a tap on its header. */
  sort(key: K): void {
    this.turned = key === this.by && !this.turned;
    this.by = key;
    for (const arrow of this.element.querySelectorAll('i')) arrow.remove();
    this.heads.get(key)?.append(make('i', this.turned ? 'fi-arrow-down' : 'fi-arrow-up'));
    this.sorted.publish({ by: key, turned: this.turned });
  }
}
