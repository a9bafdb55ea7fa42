import { make } from '../platform/dom.ts';
import { gc_ibutton, type IbuttonOptions } from './ibutton.ts';
import { gc_resize, type ResizeOptions } from './resize.ts';

export interface ProgressOptions extends ResizeOptions {
  /** Options of the buttons that form the empty and the full bar. */
  back: Partial<IbuttonOptions>;
  fore: Partial<IbuttonOptions>;
  percent?: number;
}

/** A progress bar made of pictures. */
export class gc_progress<O extends ProgressOptions = ProgressOptions> extends gc_resize<O> {
  static override defaults: ProgressOptions = { ...gc_resize.defaults, back: {}, fore: {} };
  private readonly full = make('div');
  private readonly clip = make('div', 'clip', this.full);

  protected override create(): void {
    super.create();
    const { element, options } = this;
    const empty = make('div');
    element.classList.add('gc_progress');
    element.setAttribute('role', 'progressbar');
    element.append(empty, this.clip);
    for (const [bar, look] of [
      [empty, options.back],
      [this.full, options.fore],
    ] as const) {
      Object.assign(bar.style, { height: '100%', width: '100%', margin: '0' });
      gc_ibutton.on(bar, { ...look, inline: 0 });
      // The bar is made of a button, but cannot be pressed.
      bar.inert = true;
    }
    this.resize();
    if (options.percent !== undefined) this.progress(options.percent);
  }

  progress(percent: number): void {
    if (!(percent >= 0 && percent <= 100)) return;
    this.clip.style.width = `${percent}%`;
    this.element.setAttribute('aria-valuenow', String(percent));
  }

  /** Keeps the full bar as wide as the whole element. `clip` hides the part above the percentage. */
  override resize(): void {
    this.full.style.width = `${this.element.clientWidth}px`;
  }
}
