import { Widget } from '../platform/widget.ts';

declare module '../platform/events.ts' {
  interface GcEvents {
    unload: undefined;
  }
}

/** Announces the end of its element, and to its own listeners only: the window has an "unload" that means the page. */
export class gc_unload extends Widget {
  protected override create(): void {
    super.create();
    this.own(() => this.raiseOwn('unload'));
  }
}
