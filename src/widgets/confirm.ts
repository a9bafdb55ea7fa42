import { string } from '../core/strings.ts';
import { Signal } from '../platform/signal.ts';
import { gc_popup, type PopupOptions } from './popup.ts';

/** A popup that asks for a yes or a no. Neither is followed by `closed`. */
export class gc_confirm<O extends PopupOptions = PopupOptions> extends gc_popup<O> {
  readonly agreed = new Signal();
  readonly refused = new Signal();

  protected override create(): void {
    this.options.ok ??= [string('buttonOk'), string('buttonCancel')];
    super.create();
    this.chosen.hear(({ index }) => {
      (index === 0 ? this.agreed : this.refused).tell();
      this.close(true);
    });
  }
}
