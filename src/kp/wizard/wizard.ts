import { string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { imageAt } from '../../platform/images.ts';
import { Signal } from '../../platform/signal.ts';
import { type Maker, Widget } from '../../platform/widget.ts';
import { gc_button } from '../../widgets/button.ts';
import { opacity } from '../../widgets/gcss.ts';
import { gc_fullscreen } from '../../widgets/layer.ts';
import { onClick } from '../../widgets/taps.ts';
import type { kp_panel } from './panel.ts';

export interface WizardOptions {
  background?: string;
  backButton?: Maker<object>;
  title?: string;
  $logo?: HTMLImageElement;
  /**
   * Adds a segment to the page's URL for each panel above the first, so that the browser's back and forward buttons
   * work.
   */
  hash?: boolean | 0 | 1;
}

/** A full-screen stack of panels with a back button. */
export class kp_wizard<O extends WizardOptions = WizardOptions> extends Widget<O> {
  static override defaults: WizardOptions = {};
  readonly pushed = new Signal<kp_panel>();
  readonly popped = new Signal<kp_panel>();
  private readonly stack: kp_panel[] = [];
  private readonly queue: kp_panel[] = [];
  private busy = false;
  private readonly $back = make('button', 'back');
  private readonly $contents = make('div', 'contents flex1');

  protected override create(): void {
    super.create();
    const { element, options } = this;
    element.id = 'wizard';
    element.classList.add('flexBox');
    gc_fullscreen.on(element, { scroll: 1, dismiss: () => this.onBack() });
    if (options.background) element.style.backgroundImage = `url("${options.background}")`;
    this.$back.type = 'button';
    const title = make('div', 'title flexBoxH', this.$back);
    element.append(title, this.$contents);
    if (options.backButton) options.backButton.on(this.$back, {});
    else gc_button.on(this.$back, { text: string('buttonBack') });
    this.element.ariaLabel = options.title || document.title;
    if (options.title) title.append(make('span', 'flex1 titletext', options.title));
    if (options.$logo) title.append(imageAt(options.$logo.src, 'logo'));
    onClick(this.$back, () => this.onBack());
    this.doBack();
  }

  contents(): HTMLElement {
    return this.$contents;
  }

  stackSize(): number {
    return this.stack.length;
  }

  /** Whether a panel is being opened or closed. */
  moving(): boolean {
    return this.busy;
  }

  top(): HTMLElement | undefined {
    return this.stack.at(-1)?.element;
  }

  /** Opens a panel above the others. If another one is still moving, it waits for its turn. */
  push(panel: kp_panel): void {
    if (this.busy) return void this.queue.push(panel);
    const below = this.stack.at(-1);
    this.stack.push(panel);
    this.doBack();
    this.pushed.publish(panel);
    if (!below) return panel.show();
    this.busy = true;
    below.bury();
    panel.slideIn(() => {
      this.busy = false;
      const next = this.queue.shift();
      if (next) this.push(next);
      else this.settled();
    });
  }

  /** Closes the top panel, except the first one. */
  pop(callback: () => void = () => {}): void {
    const top = this.stack.at(-1);
    if (!top || this.stack.length === 1 || this.busy) return;
    this.busy = true;
    this.popped.publish(top);
    this.stack.pop();
    this.doBack();
    this.stack.at(-1)?.unbury();
    top.slideOut(() => {
      this.busy = false;
      callback();
      if (!this.busy) this.settled();
    });
  }

  onBack(): void {
    this.pop();
  }

  /** Called when no panel is moving any more. */
  protected settled(): void {}

  /** Shows the back button on all panels except the first. */
  doBack(): void {
    const first = this.stack.length <= 1;
    opacity(this.$back, first ? 0 : 1);
    this.$back.inert = first;
  }
}
