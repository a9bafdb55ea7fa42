import { make } from '../../../platform/dom.ts';
import type { Html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { onClick } from '../../../widgets/taps.ts';

export interface Tab {
  tabId: string;
  tabName: string | Html;
}

export interface TabsOptions {
  tabs: readonly Tab[];
}

/** A row of tabs, of which one is open. */
export class fyn_tabs<O extends TabsOptions = TabsOptions> extends Widget<O> {
  /** Fires before the tab is marked as the open one. */
  readonly open = new Signal<{ index: number; tab: Tab }>();
  private enabled = true;
  private index = 0;
  private readonly buttons: HTMLButtonElement[] = [];

  protected override create(): void {
    super.create();
    this.element.classList.add('tabs');
    this.element.role = 'tablist';
    for (const [index, { tabId, tabName }] of this.options.tabs.entries()) {
      const button = make('button', 'tab', tabName);
      button.role = 'tab';
      button.dataset.id = tabId;
      onClick(button, () => this.select(index));
      this.buttons.push(button);
    }
    this.element.append(...this.buttons);
  }

  /** Opens a tab, as a tap does. */
  select(index: number): void {
    const tab = this.options.tabs[index];
    if (!this.enabled || !tab) return;
    this.open.publish({ index, tab });
    this.setActive(index);
  }

  setActive(index: number): void {
    this.index = index;
    for (const [i, button] of this.buttons.entries()) {
      button.classList.toggle('active', i === index);
      button.ariaSelected = String(i === index);
    }
  }

  selected(): number {
    return this.index;
  }

  /** Ignores taps, for example while a tab loads. */
  disable(): void {
    this.enabled = false;
  }

  enable(): void {
    this.enabled = true;
  }
}
