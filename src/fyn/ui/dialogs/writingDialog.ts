import { type Draft, putBack, takeOut } from '../controls/drafts.ts';
import { type DialogOptions, fyn_dialog } from './dialog.ts';

export interface WritingOptions extends DialogOptions {
  /** Where what is written waits for the player, should they leave before it is sent. */
  draft: Draft;
}

/** A dialog in which the player writes something. Who opens it sends that, and closes it when that has worked. */
export abstract class WritingDialog<O extends WritingOptions> extends fyn_dialog<O> {
  protected begun: Draft = { subject: '', text: '' };
  private isOpen = true;
  /** Whether it is on its way, or not wanted any more. */
  private isGone = false;

  protected override create(): void {
    super.create();
    this.begun = takeOut(this.options.draft);
    this.own(() => {
      this.isOpen = false;
      this.keep();
    });
  }

  /** What the fields hold. */
  protected abstract written(): Draft;

  /** Nothing of it waits for the player. */
  forget(): void {
    this.isGone = true;
    this.close();
  }

  /**
   * What is on its way waits nowhere: whoever leaves and comes back meanwhile would send it twice. Gives the endings for `act`
   * after which it can be sent once more.
   */
  sending(): Record<'refused' | 'doubted', () => void> {
    this.isGone = true;
    // What is typed now would neither be sent nor kept.
    this.$body.inert = true;
    const refused = (): void => {
      this.isGone = false;
      this.$body.inert = false;
      if (!this.isOpen) this.keep();
    };
    const doubted = (): void => {
      refused();
      this.close();
    };
    return { refused, doubted };
  }

  private keep(): void {
    if (!this.isGone) putBack(this.options.draft, this.written());
  }
}
