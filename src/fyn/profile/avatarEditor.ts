import { string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { shield } from '../../widgets/shield.ts';
import { onClick } from '../../widgets/taps.ts';
import { Avatar } from '../models/avatar.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import './texts.ts';

interface UseAvatarOptions extends DialogOptions {
  /** The current avatar, which is not modified. */
  avatar: Avatar;
}

/** Lets the player choose a face, and then its colour. */
export class fyn_useAvatar extends fyn_dialog<UseAvatarOptions> {
  /** Raised with the id of the new avatar. */
  readonly chosen = new Signal<string>();
  private readonly avatar = new Avatar();
  private readonly choices = make('div', 'avatars');
  private readonly back = make('button', 'button quiet', string('labelBackBtn'));
  private face: string | undefined;

  protected override create(): void {
    super.create();
    const { avatar, choices, back } = this;
    this.element.id = 'pickAvatar';
    avatar.fromString(String(this.options.avatar));
    this.$body.append(choices);
    this.$footer.append(back);
    onClick(back, () => this.pick(undefined));
    onClick(choices, (target) => {
      const id = target.closest<HTMLElement>('[data-id]')?.dataset.id;
      if (!id) return;
      if (!this.face) {
        // The second tap of a double tap must not choose a colour.
        shield();
        return this.pick(id);
      }
      this.close();
      this.chosen.publish(avatar.toString(this.face, id));
    });
    this.pick(undefined);
  }

  /** Shows the colours of a face. Without a face, it shows all faces. */
  private pick(face: string | undefined): void {
    const { avatar, choices } = this;
    const { Faces = [], Colors = [] } = Avatar;
    this.face = face;
    this.setTitle(string(face ? 'msgChooseColor' : 'titleYourMood'));
    this.$footer.hidden = !face;
    const options = face
      ? Colors.map((color, i) => ({
          id: color,
          src: avatar.toUrl(face, color),
          label: string('labelColor', i + 1),
        }))
      : Faces.map((one, i) => ({ id: one, src: avatar.toUrl(one), label: string('labelFace', i + 1) }));
    setContent(
      choices,
      html`${options.map(({ id, src, label }) => html`<button data-id="${id}"><img src="${src}" alt="${label}"></button>`)}`,
    );
  }
}
