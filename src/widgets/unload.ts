import { Signal } from '../platform/signal.ts';
import { Widget } from '../platform/widget.ts';

/** Reports the removal of its element. */
export class gc_unload extends Widget {
  readonly unloaded = new Signal();

  protected override create(): void {
    super.create();
    this.addCleanup(() => this.unloaded.publish());
  }
}
