/*
 * Draws a picture as an element's CSS border; if a pressed one is given, focus and blur swap the
 * two through `set`.
 */
import { Widget } from '../platform/widget.ts';

export interface BorderOptions {
  $border?: HTMLImageElement;
  /** Shown while the element is pressed. */
  _$border?: HTMLImageElement;
  fill: 'repeat' | 'stretch';
}

/** A border made of one picture, which is divided at its centre. */
export class gc_border<O extends BorderOptions = BorderOptions> extends Widget<O> {
  static override defaults: BorderOptions = { fill: 'repeat' };

  protected override create(): void {
    super.create();
    const { $border, _$border } = this.options;
    this.element.classList.add('gc_border');
    this.set($border);
    if (!_$border) return;
    this.listen('gc.drag.focus', () => this.set(_$border));
    this.listen('gc.drag.blur', () => this.set($border));
  }

  set(image: HTMLImageElement | undefined): void {
    // A picture that has not loaded has no width, so the current border stays.
    if (!image?.naturalWidth) return;
    // Leaves two or three pixels to repeat or stretch: a width of 21 gives slices of 9 and 9, with
    // 3 between.
    const width = Math.trunc(image.naturalWidth / 2) - 1;
    const height = Math.trunc(image.naturalHeight / 2) - 1;
    this.element.style.border = 'solid transparent';
    this.element.style.borderWidth = `${height}px ${width}px`;
    this.element.style.borderImage = `url("${image.src}") ${height} ${width} ${this.options.fill}`;
  }
}
