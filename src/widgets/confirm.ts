import { string } from '../core/strings.ts';
import { Signal } from '../platform/signal.ts';
import { gc_popup, type PopupOptions } from './popup.ts';

/** A popup with a yes/no question. `closed` does not follow either answer. */
export class gc_confirm<O extends PopupOptions = PopupOptions> extends gc_popup<O> {
  readonly agreed = new Signal();
  readonly refused = new Signal();

  protected override create(): void {
    this.options.ok ??= [string('buttonOk'), string('buttonCancel')];
    super.create();
    this.chosen.addListener(({ index }) => {
      (index === 0 ? this.agreed : this.refused).publish();
      this.close(true);
    });
  }
}
