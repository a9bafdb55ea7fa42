/*
 * Shows a moderator the text to be deleted, and a form for banning its author that takes effect
 * only if its box is ticked. The dialog deletes nothing itself: it publishes `agreed`, and whoever
 * opened it has to listen and do the rest. A ban is sent from here, without waiting for its
 * answer.
 */
import { string } from '../../core/strings.ts';
import { make, partOf, partsOf } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { forumBan } from '../../vod/user/forums.ts';
import { User } from '../../vod/user/user.ts';
import type { GamesId } from '../api/records.ts';
import { getFriendlyDisplay } from '../models/blocks.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import './texts.ts';

interface ForumConfirmOptions extends DialogOptions {
  /** Author of the text that is going to be deleted, and the text itself. */
  userId: GamesId;
  quote: string;
  msg: string;
}

/**
 * Length of a ban that the form starts with.
 */
const MINUTES = 5;

/** Asks a moderator to confirm a deletion, and offers to ban the author from the forums for some time. */
export class kp_fyn_forumConfirm extends fyn_dialog<ForumConfirmOptions> {
  static override defaults = { ...fyn_dialog.defaults, simpleClose: false };
  /**
   * Published once OK is chosen, before the dialog closes. Cancelling publishes nothing.
   */
  readonly agreed = new Signal();

  protected override create(): void {
    super.create();
    const { userId, quote, msg } = this.options;
    this.element.classList.add('forumConfirm');
    this.setTitle(string('titleConfirm'));
    this.$body.append(
      Object.assign(make('blockquote', '', quote), { dir: 'auto' }),
      make('p', 'msg', msg),
      make(
        'fieldset',
        'ban',
        html`<label class="who"><input type="checkbox" class="bans"><span class="whom"></span></label>
          <label class="field"><small>(${string('labelBan0')})</small>
            <input type="number" class="minutes" min="0" value="${MINUTES}" inputmode="numeric"></label>
          <label class="field">${string('labelReason')}<textarea class="reason">${string('banViolation')}</textarea></label>`,
      ),
    );
    this.addButton({ id: 'cancel', text: string('buttonCancel'), quiet: true });
    this.addButton({ id: 'ok', text: string('buttonOk') });
    // The name arrives later, so the checkbox has no label until then. The real name is preferred
    // to the display name, and an answer after closing is dropped.
    getFriendlyDisplay(
      userId,
      this.whileAlive(({ display, realName }) => {
        partsOf(this.$body, 'whom').whom.textContent = string('labelBan', { name: realName ?? display });
      }),
    );
  }

  /**
   * Any action other than OK just closes the dialog, even if the ban box is ticked.
   */
  protected override onAction(id: string): void {
    if (id === 'ok') {
      if (partOf(this.$body, 'bans', HTMLInputElement).checked) this.ban();
      this.agreed.publish();
    }
    this.close();
  }

  /** The text is deleted even if banning the author fails. */
  private ban(): void {
    const minutes = partOf(this.$body, 'minutes', HTMLInputElement).valueAsNumber;
    // An empty field reads as NaN and is sent as null, while 7.9 becomes 7 and 0 stays 0.
    const duration = Number.isNaN(minutes) ? null : Math.trunc(minutes);
    const reason = partOf(this.$body, 'reason', HTMLTextAreaElement).value;
    // Success is silent. A failure shows only a brief message, since the dialog is closed by the
    // time a later answer arrives.
    forumBan(
      User.instance,
      this.options.userId,
      duration,
      reason,
      () => {},
      () => smokeySimple(string('bodyNotBanned')),
    );
  }
}
