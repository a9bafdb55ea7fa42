import { addContent, setContent } from '../platform/dom.ts';
import type { Html } from '../platform/markup.ts';
import { Widget } from '../platform/widget.ts';
import { translate } from './gcss.ts';

export const Toast = { Top: 1, Bottom: -1 } as const;

export interface ToastOptions {
  direction: 1 | -1;
  /** Milliseconds per line. */
  duration: number;
}

const LONGEST = 4000;
const FARTHEST = 100;

/** A bar that slides in from an edge of the screen with a text, and out again. */
export class gc_toast<O extends ToastOptions = ToastOptions> extends Widget<O> {
  static override defaults: ToastOptions = { direction: Toast.Top, duration: 1500 };
  private stopTimer: (() => void) | undefined;

  protected override create(): void {
    super.create();
    this.element.classList.add('gc_toast');
    this.element.setAttribute('role', 'status');
  }

  /** Shows a text, or markup instead. If the toast is still visible, adds it there. */
  show(text: string, markup?: Html): void {
    this.stopTimer?.();
    if (this.stopTimer) this.join(markup ?? text, !markup);
    else setContent(this.element, markup ?? text);

    const { direction, duration } = this.options;
    const height = this.element.offsetHeight;
    this.element.style[direction === Toast.Top ? 'top' : 'bottom'] = `${-height}px`;
    const lines = height / (Number.parseInt(getComputedStyle(this.element).lineHeight, 10) || 16) || 1;
    const distance = Math.min(height, FARTHEST) * direction;
    translate(this.element, 0, distance);
    this.stopTimer = this.later(
      () => {
        this.stopTimer = undefined;
        translate(this.element, 0, -distance);
      },
      Math.min(lines * duration, LONGEST),
    );
  }

  /** Adds new lines on the side that is nearer to the middle of the screen. */
  private join(content: string | Html, isText: boolean): void {
    this.element.style.transform = 'none';
    const old = [...this.element.childNodes];
    const between = isText ? '\n' : '';
    if (this.options.direction === Toast.Top) addContent(this.element, between, content);
    else setContent(this.element, content, between, ...old);
  }
}
