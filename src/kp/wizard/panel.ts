import { dict, string, type TextKey } from '../../core/strings.ts';
import { addContent, make, partsOf, remove } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import type { Maker } from '../../platform/widget.ts';
import { type ButtonOptions, gc_button } from '../../widgets/button.ts';
import { opacity, removeTransition, transition } from '../../widgets/gcss.ts';
import { gc_resize, type ResizeOptions } from '../../widgets/resize.ts';
import { shield } from '../../widgets/shield.ts';
import { onClick } from '../../widgets/taps.ts';

export interface PanelOptions extends ResizeOptions {
  $parent?: HTMLElement;
  title?: string;
  /** Picture with the wavy border of the body. */
  wave?: string;
  /** Background picture of the area above the body. */
  background?: string;
  button?: Maker<{ text: string }>;
  onTerms: () => void;
  onPrivacy: () => void;
}

/** Seconds. */
const FADE_TIME = 0.3;
/** Milliseconds. */
const REMOVE_DELAY = 100;
/** Milliseconds within which repeated taps count once. */
const TAP_GUARD_TIME = 1000;

/** One step of a wizard: a body between an upper and a lower area. */
export class kp_panel<O extends PanelOptions = PanelOptions> extends gc_resize<O> {
  static override defaults: PanelOptions = { ...gc_resize.defaults, onTerms: () => {}, onPrivacy: () => {} };
  /** The player has chosen one of the panel's options. */
  readonly chosen = new Signal<{ index: number; id: string }>();
  readonly $top = make('div', 'flex1 top');
  readonly $body: HTMLElement = make('div', 'body');
  readonly $bottom = make('div', 'flex1 bottom');
  protected readonly $title = make('h1', 'subtitle');

  protected override create(): void {
    super.create();
    const { element, options } = this;
    element.classList.add('panel', 'flexBox', 'invisible');
    options.$parent?.append(element);
    element.append(this.$top, this.$body, this.$bottom);
    this.render();
    this.postRender();
    element.tabIndex = -1;
    element.role = 'group';
    if (!options.title) return;
    element.ariaLabel = options.title;
    this.$top.classList.add('relative');
    this.$title.textContent = options.title;
    this.$top.append(this.$title);
  }

  protected render(): void {}

  protected postRender(): void {
    const { wave, background } = this.options;
    if (wave) this.$body.style.setProperty('--wave', `url("${wave}")`);
    if (background) this.$top.style.background = `url("${background}") center / contain no-repeat`;
  }

  /** Counts repeated taps of an impatient player only once. */
  protected onClick(button: HTMLElement, index: number, id: string): void {
    let busy = false;
    onClick(button, () => {
      if (busy) return;
      busy = true;
      this.later(() => {
        busy = false;
      }, TAP_GUARD_TIME);
      this.chosen.publish({ index, id });
    });
  }

  /** Adds a button in the style that the wizard's creator has chosen. */
  protected addButton(
    parent: Element,
    options: Partial<ButtonOptions> & { text: string },
    id = '',
  ): HTMLButtonElement {
    const button = make('button');
    Object.assign(button, { type: 'button', id });
    parent.append(button);
    if (this.options.button) this.options.button.on(button, options);
    else gc_button.on(button, { ...options, inline: 0 });
    return button;
  }

  slideIn(callback: () => void): void {
    const { element } = this;
    opacity(element, 0);
    this.fadeIn();
    this.later(() => {
      removeTransition(element);
      callback();
    }, FADE_TIME * 1000);
  }

  slideOut(callback: () => void): void {
    this.bury();
    callback();
    setTimeout(() => remove(this.element), REMOVE_DELAY);
  }

  /** Hides the panel while another one covers it. */
  bury(): void {
    this.element.classList.add('invisible');
  }

  unbury(): void {
    opacity(this.element, 0);
    this.fadeIn();
  }

  show(): void {
    this.element.classList.remove('invisible');
  }

  private fadeIn(): void {
    this.addCleanup(shield());
    this.show();
    // The element that had the focus is hidden now.
    this.element.focus({ preventScroll: true });
    opacity(transition(this.element, 'opacity', FADE_TIME), 1);
  }

  /** Adds the note about terms and privacy policy, with links to both. */
  addTerms(parent: Element, facebook = false): void {
    const { onTerms, onPrivacy } = this.options;
    addContent(parent, terms(facebook));
    const { toTerms, toPrivacy } = partsOf(parent, 'toTerms', 'toPrivacy');
    onClick(toTerms, onTerms);
    onClick(toPrivacy, onPrivacy);
  }
}

export const link = (name: string, key: TextKey): Html =>
  html`<button type="button" class="link inline ${name}">${string(key)}</button>`;

const terms = (facebook: boolean): Html => html`
  <div class="terms">
    <span class="msg">${dict(facebook ? 'msgFBTC' : 'msgTC')}</span><br>
    ${link('toTerms', 'buttonTC')} ${string('msgAnd')} ${link('toPrivacy', 'buttonPrivacy')}
  </div>`;
