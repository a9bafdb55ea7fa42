/*
 * Shows a number as up to three spans: a prefix, the padding zeros and the number itself. A new
 * value passes through reset(), which clamps and stores it, builds the markup from the split
 * digits and writes it to the element. Nothing is shown until reset() or add() is called.
 */
import { thousands } from '../../core/format.ts';
import { setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';

/** A counter with a fixed number of digits. Leading zeros can have their own style. */
export class NumberText {
  private readonly $text: HTMLElement;
  private readonly digits: number;
  private readonly prefix: string;
  private readonly separator: string;
  private val = 0;

  constructor($text: HTMLElement, digits = 0, prefix = '', separator = ',') {
    this.$text = $text;
    this.digits = digits;
    this.prefix = prefix;
    this.separator = separator;
  }

  html(): Html {
    const { zero = '', num = '' } = this.parts();
    return html`${this.prefix && html`<span class="prefix">${this.prefix}</span>`}${zero && html`<span class="zero">${zero}</span>`}<span>${num}</span>`;
  }

  /**
   * Replaces only what is shown; the stored value stays, and the next reset() or add() overwrites
   * the markup.
   */
  set(markup: Html): this {
    setContent(this.$text, markup);
    return this;
  }

  add(amount: number): number {
    return this.reset(this.val + amount).val;
  }

  /** Sets the value; negative values become zero. */
  reset(value = 0): this {
    this.val = Math.max(value, 0);
    return this.set(this.html());
  }

  private parts(): { zero?: string; num?: string } {
    const parts = {};
    // The result is read from the object passed last. Padding never shortens: 12345 with four
    // digits stays whole.
    thousands(String(this.val).padStart(this.digits, '0'), this.separator, parts);
    return parts;
  }
}
