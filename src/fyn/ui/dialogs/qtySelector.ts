import { string, type TextKey } from '../../../core/strings.ts';
import { make, setContent } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { fyn_incrementer } from '../controls/incrementer.ts';
import { price } from '../money/price.ts';
import { type DialogOptions, fyn_dialog } from './dialog.ts';
import { smokeySimple } from './toast.ts';

export interface QtyOptions extends DialogOptions {
  /** How many there are: the player may take from one to all of them. */
  count: number;
  /** What the button says. */
  action: TextKey;
  /** The barn bucks that one of them brings, which may be none. Where nothing is sold, there is no price. */
  sellPrice?: number;
}

/** Asks how many. Who opens it closes it, once the number has done its work. */
export class fyn_qtySelector extends fyn_dialog<QtyOptions> {
  readonly chosen = new Signal<number>();
  private counter: fyn_incrementer | undefined;

  protected override create(): void {
    super.create();
    const { count, sellPrice, action } = this.options;
    this.element.id = 'qtySelector';
    const profit = make('p', 'profit');
    const tell = (quantity = 0): void => {
      if (sellPrice === undefined) return;
      setContent(profit, html`${price({ payType: 'bbs', amount: sellPrice * quantity })}`);
    };
    this.counter = fyn_incrementer.on(make('div'), { value: count, minimum: 1, maximum: count });
    this.counter.updated.hear(tell);
    tell(count);
    this.$body.append(this.counter.element, profit);
    this.addButton({ id: 'submit', text: string(action) });
  }

  /** There are more or fewer of them by now. */
  recount(count: number): void {
    this.options.count = count;
    this.counter?._setOption('maximum', count);
  }

  protected override onAction(): void {
    const quantity = this.counter?.value;
    if (quantity === undefined) smokeySimple(string('bodyIncorrectSellAmount'));
    else this.chosen.tell(quantity);
  }
}
