import { each, each_na } from '../../core/flow.ts';
import { string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { busy } from '../../widgets/busy.ts';
import { type Stack, theInventory } from '../models/inventory.ts';
import { fyn_store } from '../ui/controls/itemGrid.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import { smokey, smokeySimple } from '../ui/dialogs/toast.ts';
import { price } from '../ui/money/price.ts';
import { moveToTop } from './moveToTop.ts';
import { sell, soldLine } from './sell.ts';

const Grid = fyn_store<Stack>;
/** Number of requests that a browser sends in parallel. With more, the game would run out of sequence numbers. */
const AT_ONCE = 6;
const worth = ({ sellPrice = 0, count }: Stack): number => sellPrice * count;

/** Lets the player select several stacks, in any order, and sell or move all of them. */
class BatchItems extends fyn_dialog<DialogOptions> {
  /** The slots of the selected stacks, in the order of selection. */
  private readonly taken: string[] = [];
  private grid: fyn_store<Stack> | undefined;

  protected override create(): void {
    super.create();
    this.element.id = 'batchItems';
    this.setTitle(string('titleBatchItems'));
    this.grid = Grid.on(make('div', 'scrollBox'), { choices: this.choices(), empty: string('labelVacant') });
    this.$body.append(this.grid.element);
    this.grid.open.addListener(({ id }) => this.toggle(id));
    this.addButton({ id: 'sellItem', text: string('buttonSell') });
    this.addButton({ id: 'moveItem', text: string('buttonMoveToTop'), quiet: true });
    // Reserves the space of the buttons, so that the first selection does not move the grid.
    this.$footer.classList.add('awaited');
  }

  protected override onAction(id: string): void {
    const stacks = this.stacks();
    const chosen = this.taken.flatMap((slot) => stacks.find((stack) => stack.id === slot) ?? []);
    if (id === 'moveItem') return this.move(chosen);
    const sellable = chosen.filter(({ canNotSell }) => !canNotSell);
    if (!sellable.length) return smokeySimple(string('bodyCannotSell'));
    const all = sellable.reduce((sum, stack) => sum + worth(stack), 0);
    const more = html`
      <div class="pictures">${sellable.map((stack) => html`<span class="batched">${itemImage(stack, stack.itemDisplayName)}×${stack.count}</span>`)}</div>
      ${price({ payType: 'bbs', amount: all })}`;
    confirm({ body: string('bodyConfirmSellItems'), more }, () => this.sell(sellable));
  }

  /** Sells the stacks in parallel. Those that fail do not change. The others are listed in the order of selection. */
  private sell(stacks: Stack[]): void {
    const brought = new Map<Stack, Html>();
    const end = busy(this)(() => {
      const lines = stacks.flatMap((stack) => brought.get(stack) ?? []);
      if (lines.length > 1) smokey(html`${lines}`);
      this.close();
    });
    const sellAll = (stack: Stack, next: () => void): void =>
      sell(stack, stack.count, (result, earned) => {
        if (result === 'succeeded') brought.set(stack, html`<p>${soldLine(stack, stack.count, earned)}</p>`);
        next();
      });
    each_na(stacks, AT_ONCE, sellAll, end);
  }

  /** Moves the stacks one after the other, because this determines their order in the barn. */
  private move(stacks: Stack[]): void {
    const end = busy(this)(() => this.close());
    each(stacks, (stack, next) => moveToTop(stack, () => next()), end);
  }

  private toggle(slot: string): void {
    const at = this.taken.indexOf(slot);
    if (at < 0) this.taken.push(slot);
    else this.taken.splice(at, 1);
    this.grid?.update(this.choices());
    this.$footer.classList.toggle('awaited', !this.taken.length);
  }

  private choices(): Stack[] {
    return this.stacks().map((stack) => ({
      ...stack,
      foodAmount: undefined,
      cost: stack.canNotSell ? undefined : { payType: 'bbs', amount: worth(stack) },
      taken: this.taken.indexOf(stack.id) + 1,
    }));
  }

  private stacks(): Stack[] {
    return theInventory.mine()?.stacks ?? [];
  }
}

export const chooseStacks = (): void => void BatchItems.on(make('div'));
