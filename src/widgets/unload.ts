import { Widget } from '../platform/widget.ts';

declare module '../platform/events.ts' {
  interface GcEvents {
    unload: undefined;
  }
}

/** Announces the end of its element. */
export class gc_unload extends Widget {
  protected override create(): void {
    super.create();
    this.own(() => this.raise('unload'));
  }
}
