import { string } from '../core/strings.ts';
import { gc_popup, type PopupOptions } from './popup.ts';

declare module '../platform/events.ts' {
  interface GcEvents {
    yes: undefined;
    no: undefined;
  }
}

/** A popup that asks for a yes or a no. */
export class gc_confirm<O extends PopupOptions = PopupOptions> extends gc_popup<O> {
  protected override create(): void {
    this.options.ok ??= [string('buttonOk'), string('buttonCancel')];
    super.create();
    this.listen('ok', ({ index }) => {
      this.raise(index === 0 ? 'yes' : 'no');
      this.close(true);
    });
  }
}
