/*
 * Builds a popup that quotes the text to be deleted and offers to ban its author for a number of
 * minutes, with a reason. When the moderator chooses OK, confirm() checks the minutes if a ban is
 * wanted, sends the ban, publishes `agreed` and closes the popup. The deletion itself is left to
 * whoever listens to `agreed`.
 */
import { string } from '../../../core/strings.ts';
import { addContent, partOf, partsOf } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { forumBan } from '../../../vod/user/forums.ts';
import { profile } from '../../../vod/user/profile.ts';
import { User } from '../../../vod/user/user.ts';
import { Alert } from '../../../widgets/alert.ts';
import { gc_popup, type PopupOptions } from '../../../widgets/popup.ts';
import './texts.ts';

/**
 * A title or OK text given by the creator has no effect, because create() overwrites both.
 */
interface ForumConfirmOptions extends PopupOptions {
  /** Author and text of the post or thread to delete. */
  userId: string;
  quote: string;
  msg: string;
}

const DEFAULT_BAN_MINUTES = 5;

/** Asks a moderator to confirm a deletion, and whether to ban the author for some time. */
export class kp_forumConfirm extends gc_popup<ForumConfirmOptions> {
  readonly agreed = new Signal();

  protected override create(): void {
    const { options, element } = this;
    options.title = string('titleConfirm');
    options.ok = string('buttonOk');
    super.create();
    element.classList.add('forumPopup');
    element.parentElement?.classList.add('shade');
    addContent(
      this.body(),
      html`<blockquote dir="auto">${options.quote}</blockquote>
        <p>${options.msg}</p>
        <fieldset class="ban">
          <label class="who"><input type="checkbox" class="bans"><span class="whom"></span></label>
          <input type="number" class="minutes" min="0" value="${DEFAULT_BAN_MINUTES}" inputmode="numeric" required>
          <small>(${string('labelBan0')})</small>
          <textarea class="reason" aria-label="${string('labelReason')}">${string('banViolation')}</textarea>
        </fieldset>`,
    );
    const { whom } = partsOf(element, 'whom');
    // The popup can be used before the profile arrives; until then the label beside the checkbox
    // is empty.
    profile(
      options.userId,
      this.whileAlive(({ display }) => {
        whom.textContent = string('labelBan', { name: display });
      }),
    );
    this.chosen.addListener(() => this.confirm());
  }

  private confirm(): void {
    const minutes = partOf(this.element, 'minutes', HTMLInputElement);
    // Without the tick, the minutes and the reason are ignored, even if the minutes are invalid.
    // With it, an invalid number leaves the popup open, and neither a ban nor a deletion is sent.
    if (partOf(this.element, 'bans', HTMLInputElement).checked) {
      // An empty field must not cause a permanent ban.
      if (!minutes.reportValidity()) return;
      this.ban(minutes.valueAsNumber);
    }
    // Does not wait for the answer to the ban, so the ban is requested first and the deletion
    // follows at once.
    this.agreed.publish();
    this.close();
  }

  /** Even if the ban fails, the post or thread is deleted. */
  private ban(minutes: number): void {
    const reason = partOf(this.element, 'reason', HTMLTextAreaElement).value;
    forumBan(
      User.instance,
      this.options.userId,
      minutes,
      reason,
      () => {},
      () => void Alert.start('', string('bodyNotBanned')),
    );
  }
}
