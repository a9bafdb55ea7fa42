import { string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { kp_panel, type PanelOptions } from './panel.ts';

export interface NewOrExistOptions extends PanelOptions {
  splash?: string;
  /** Called when the first panel is ready. The area above its buttons can show a greeting. */
  onSplash?: (top: HTMLElement) => void;
}

/** Asks whether the player is new or has an account. */
export class kp_newORexist<O extends NewOrExistOptions = NewOrExistOptions> extends kp_panel<O> {
  protected override render(): void {
    this.element.id = 'newORexist';
    for (const [index, key] of (['NewUser', 'ExistingUser'] as const).entries()) {
      const msg = string(`msg${key}`, string('titleGame'));
      const options = { index, text: string(`button${key}`), msg };
      this.onClick(this.addButton(this.$body, options), index, key);
    }
  }

  protected override postRender(): void {
    super.postRender();
    const { splash, onSplash } = this.options;
    if (splash) this.element.classList.add('splashed');
    onSplash?.(this.$top);
  }
}

/** One sign-in method. */
export interface Method {
  id: 'tw' | 'fb' | 'email' | 'phonenumber' | 'zelv';
  icon: string;
  /** Look of the button, with its normal and its pressed colour. */
  button: 'grass' | '_grass';
  color: string;
  fcolor: string;
  text: string;
  /** Shows a plain link instead of a button. */
  link?: boolean;
}

export interface ChooseOptions extends PanelOptions {
  buttons: Method[];
}

export class kp_chooseOption<O extends ChooseOptions = ChooseOptions> extends kp_panel<O> {
  static override defaults: ChooseOptions = { ...kp_panel.defaults, buttons: [] };

  protected override render(): void {
    this.element.id = 'chooseoption';
    for (const [index, method] of this.options.buttons.entries()) {
      const button = method.link ? this.textLink(method.text) : this.addButton(this.$body, method);
      this.onClick(button, index, method.id);
    }
  }

  protected override postRender(): void {
    super.postRender();
    this.addTerms(this.$bottom, true);
  }

  private textLink(text: string): HTMLElement {
    const button = make('button', 'linkbutton', text);
    button.type = 'button';
    this.$body.append(button);
    return button;
  }
}
