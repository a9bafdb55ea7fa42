import { Widget } from '../platform/widget.ts';
import { Window } from './window.ts';

export interface ResizeOptions {
  /** Milliseconds between a change of the window and the widget's new layout. */
  delay: number;
}

/** Base class of widgets that update their layout when the window changes. */
export class gc_resize<O extends ResizeOptions = ResizeOptions> extends Widget<O> {
  static override defaults: ResizeOptions = { delay: 0 };

  protected override create(): void {
    super.create();
    Window.register(this.element);
    this.addCleanup(() => Window.unregister(this.element));
    this.listen('resized', () => this._resize());
  }

  protected _resize(): void {
    if (this.options.delay) this.later(() => this.resize(), this.options.delay);
    else this.resize();
  }

  resize(): void {}
}
