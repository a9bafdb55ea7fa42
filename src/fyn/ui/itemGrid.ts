import { string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { Widget } from '../../platform/widget.ts';
import type { ItemId, ItemRecord } from '../api/records.ts';
import { showItemInfo } from '../doors.ts';
import type { Cost } from '../models/store.ts';
import { itemImage } from './itemImage.ts';
import { price } from './price.ts';

/** Something that the player can take: a stack of the barn, an offer of the store, or an item as such. */
export interface Choice {
  itemId: ItemId;
  itemDisplayName: string;
  itemImgUrl: string;
  isFriend?: ItemRecord['isFriend'];
  rarity?: string;
  /** How many there are. */
  count?: number;
  cost?: Cost;
  /** Why it cannot be taken now. */
  unavailable?: string;
  /** Such as "Sale". */
  mark?: string;
}

export interface ItemGridOptions<C extends Choice> {
  choices: readonly C[];
  /** What a grid without anything says. */
  empty: string;
}

/** So many fill the largest window twice. */
const PAGE = 60;

/** Items in rows. However many there are, only those near the view are drawn. */
export class fyn_store<C extends Choice = Choice> extends Widget<ItemGridOptions<C>> {
  readonly open = new Signal<C>();
  private readonly end = make('div', 'end');
  private drawn = 0;

  protected override create(): void {
    super.create();
    this.element.classList.add('itemGrid');
    const observer = new IntersectionObserver(([entry]) => entry?.isIntersecting && this.more(), {
      root: this.element,
      rootMargin: '400px',
    });
    observer.observe(this.end);
    this.own(() => observer.disconnect());
    this.listen('gc.drag.click', (_, { target }) => {
      const choice = this.under(target);
      if (choice && !choice.unavailable) this.open.tell(choice);
    });
    this.listen('gc.drag.hold', (press, { target }) => {
      const choice = this.under(target);
      if (!choice) return;
      press.handled = true;
      showItemInfo(choice.itemId);
    });
    this.show(this.options.choices);
  }

  /** Shows other items, from the first one on. */
  show(choices: readonly C[]): void {
    this.options.choices = choices;
    this.drawn = 0;
    setContent(this.element);
    this.element.scrollTop = 0;
    if (!choices.length) this.element.append(make('p', 'emptyList', this.options.empty));
    this.element.append(this.end);
    this.more();
  }

  /** Draws one item anew where it stands, such as a stack that has become smaller. */
  redraw(index: number, choice: C): void {
    this.options.choices = this.options.choices.with(index, choice);
    const element = this.element.children[index];
    if (element instanceof HTMLElement && index < this.drawn) setContent(element, cell(choice));
  }

  private more(): void {
    const { choices } = this.options;
    const page = choices.slice(this.drawn, this.drawn + PAGE);
    for (const [i, choice] of page.entries()) {
      const button = make('button', 'item storeButton', cell(choice));
      button.dataset.index = String(this.drawn + i);
      button.dataset.itemid = String(choice.itemId);
      button.ariaDisabled = choice.unavailable ? 'true' : null;
      this.end.before(button);
    }
    this.drawn += page.length;
  }

  private under(target: EventTarget | null): C | undefined {
    const button = target instanceof Element && target.closest<HTMLElement>('.storeButton');
    return button ? this.options.choices[Number(button.dataset.index)] : undefined;
  }
}

const cell = (choice: Choice): Html => html`
  ${itemImage(choice)}
  ${choice.mark && html`<span class="mark">${choice.mark}</span>`}
  ${choice.count !== undefined && html`<span class="count">×${choice.count}</span>`}
  <span class="name">${choice.itemDisplayName}</span>
  ${choice.unavailable && html`<span class="why">${choice.unavailable}</span>`}
  ${!choice.unavailable && choice.cost && price(choice.cost)}
  ${!choice.unavailable && !choice.cost && choice.count !== undefined && html`<span class="why">${string('labelFromZedo')}</span>`}`;
