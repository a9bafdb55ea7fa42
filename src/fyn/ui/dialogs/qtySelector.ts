import { string, type TextKey } from '../../../core/strings.ts';
import { make, setContent } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { fyn_incrementer } from '../controls/incrementer.ts';
import { price } from '../money/price.ts';
import { type DialogOptions, fyn_dialog } from './dialog.ts';
import { smokeySimple } from './toast.ts';

export interface QtyOptions extends DialogOptions {
  /** Number of available items. The player can choose from 1 to all of them. */
  count: number;
  /** Text key of the button. */
  action: TextKey;
  /** Barn bucks for each item, possibly 0. If undefined, no price is shown. */
  sellPrice?: number;
}

/** Asks for a quantity. The caller closes the dialog after it has processed the quantity. */
export class fyn_qtySelector extends fyn_dialog<QtyOptions> {
  readonly chosen = new Signal<number>();
  private counter: fyn_incrementer | undefined;

  protected override create(): void {
    super.create();
    const { count, sellPrice, action } = this.options;
    this.element.id = 'qtySelector';
    const profit = make('p', 'profit');
    const showProfit = (quantity = 0): void => {
      if (sellPrice === undefined) return;
      setContent(profit, html`${price({ payType: 'bbs', amount: sellPrice * quantity })}`);
    };
    this.counter = fyn_incrementer.on(make('div'), { value: count, minimum: 1, maximum: count });
    this.counter.updated.addListener(showProfit);
    showProfit(count);
    this.$body.append(this.counter.element, profit);
    this.addButton({ id: 'submit', text: string(action) });
  }

  /** Changes the number of available items. */
  recount(count: number): void {
    this.options.count = count;
    this.counter?._setOption('maximum', count);
  }

  protected override onAction(): void {
    const quantity = this.counter?.value;
    if (quantity === undefined) smokeySimple(string('bodyIncorrectSellAmount'));
    else this.chosen.publish(quantity);
  }
}
