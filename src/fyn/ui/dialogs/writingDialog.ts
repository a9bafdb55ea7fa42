import { type Draft, extractDraft, restoreDraft } from '../controls/drafts.ts';
import { type DialogOptions, fyn_dialog } from './dialog.ts';

export interface WritingOptions extends DialogOptions {
  /** Keeps the text if the player leaves before it is sent. */
  draft: Draft;
}

/** A dialog in which the player writes a text. The caller sends the text, and closes the dialog after success. */
export abstract class WritingDialog<O extends WritingOptions> extends fyn_dialog<O> {
  protected begun: Draft = { subject: '', text: '' };
  private isOpen = true;
  /** Whether the text is being sent, or was discarded. Then it is not kept. */
  private isGone = false;

  protected override create(): void {
    super.create();
    this.begun = extractDraft(this.options.draft);
    this.addCleanup(() => {
      this.isOpen = false;
      this.keep();
    });
  }

  /** Returns the content of the fields. */
  protected abstract written(): Draft;

  /** Discards the text and closes the dialog. */
  discardText(): void {
    this.isGone = true;
    this.close();
  }

  /**
   * Call this when the text is sent. Until the response it is not kept as a draft, as a player who leaves and comes
   * back would send it twice. Returns callbacks for `sendChange` that make the text available again after a failure.
   */
  sending(): Record<'onRefused' | 'onLostResponse', () => void> {
    this.isGone = true;
    // Text that is typed now would neither be sent nor kept.
    this.$body.inert = true;
    const onRefused = (): void => {
      this.isGone = false;
      this.$body.inert = false;
      if (!this.isOpen) this.keep();
    };
    const onLostResponse = (): void => {
      onRefused();
      this.close();
    };
    return { onRefused, onLostResponse };
  }

  private keep(): void {
    if (!this.isGone) restoreDraft(this.options.draft, this.written());
  }
}
