import { make } from '../platform/dom.ts';
import { gc_ibutton, type IbuttonOptions } from './ibutton.ts';
import { gc_resize, type ResizeOptions } from './resize.ts';

export interface ProgressOptions extends ResizeOptions {
  /** The empty bar and the full one. */
  back: Partial<IbuttonOptions>;
  fore: Partial<IbuttonOptions>;
  percent?: number;
}

/** A bar of pictures that fills up. */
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
      // It only shows, and is not for pressing.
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

  /** The full bar is as wide as the whole, however much of it shows. */
  override resize(): void {
    this.full.style.width = `${this.element.clientWidth}px`;
  }
}
