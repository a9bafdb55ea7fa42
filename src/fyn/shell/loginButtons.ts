/*
 * Builds three kinds of button: a titled choice with an explanation, a sign-in button with a
 * painted background, and a back button made from ready pictures. The painted one draws on a
 * canvas behind its content and repeats this whenever its size or its pressed state changes. All
 * painted buttons share one hidden container in the page, which is created when first needed.
 */
import { string } from '../../core/strings.ts';
import { addContent, make } from '../../platform/dom.ts';
import { addressOf, image } from '../../platform/images.ts';
import { html } from '../../platform/markup.ts';
import { Fill } from '../../widgets/fill.ts';
import { gc_ibutton, type IbuttonOptions } from '../../widgets/ibutton.ts';
import { picture } from '../pictures.ts';
import { fyn_buttonbase } from '../ui/controls/buttons.ts';

/** The buttons of the sign-in wizard. */

interface Login1Options {
  index: number;
  text: string;
  msg: string;
}

/** The choice between new and returning players: a title, an explanation and an arrow. */
export class fyn_login1 extends fyn_buttonbase<Login1Options> {
  static override defaults: Login1Options = { index: 0, text: '', msg: '' };

  protected override create(): void {
    super.create();
    const { text, msg } = this.options;
    this.element.classList.add('login1');
    addContent(
      this.element,
      html`<span class="maidenTitle">${text}</span><span class="msg">${msg}</span>${picture('rightArrowG', 'arrow')}`,
    );
  }
}

interface Login2Options {
  icon: string;
  text: string;
  color: string;
  /** The colour while the button is pressed. */
  fcolor: string;
}

/** A button for one way to sign in, with its own background colour. */
export class fyn_login2 extends fyn_buttonbase<Login2Options> {
  static override defaults: Login2Options = { icon: '', text: '', color: '', fcolor: '' };
  private readonly ground = make('canvas');
  private pressed = false;

  protected override create(): void {
    super.create();
    const { element, options } = this;
    // A picture with the prefix "icon" is preferred if it has an address: "mail" becomes
    // "iconmail" if that is known, and otherwise stays "mail".
    const icon = addressOf(`icon${options.icon}`) ? `icon${options.icon}` : options.icon;
    element.classList.add('login2');
    addContent(
      element,
      this.ground,
      html`<span class="content">${picture(icon, 'icon')}<span>${options.text}</span></span>${picture('rightArrow', 'arrow')}`,
    );
    this.listen('gc.drag.start', () => this.press(true));
    this.listen('gc.drag.end', () => this.press(false));
    this.listenSize(() => this.resize());
  }

  /**
   * Repaints the whole background from the two grass pictures in the colour for the current state.
   * Without both pictures, or while the element has no width or height, the canvas keeps its
   * content until the next change of size or press.
   */
  resize(): void {
    const [side, middle] = [image('grassSide'), image('grassMid')];
    const { offsetWidth: width, offsetHeight: height } = this.element;
    if (!side || !middle || !width || !height) return;
    // The canvas follows the pixel density of the screen, but only up to 2, which limits the area
    // to paint. A button of 200 by 50 at a density of 3 gets 400 by 100 pixels.
    const sharp = Math.min(window.devicePixelRatio, 2);
    const size = { width: Math.round(width * sharp), height: Math.round(height * sharp) };
    const { color, fcolor } = this.options;
    const shown = this.pressed ? fcolor : color;
    const fill = Fill.color('button', size.width, size.height, side, middle, shown, fillBuffer());
    // Setting the size of a canvas also erases it, so this has to come before the drawing.
    Object.assign(this.ground, size);
    this.ground.getContext('2d')?.drawImage(fill, 0, 0);
  }

  private press(pressed: boolean): void {
    this.pressed = pressed;
    this.resize();
  }
}

/** Returns an invisible container for the painted backgrounds. It is removed when the wizard ends. */
function fillBuffer(): HTMLElement {
  const present = document.getElementById('buttonbuffer');
  if (present) return present;
  const buffer = make('div');
  buffer.id = 'buttonbuffer';
  buffer.style.cssText = 'position:absolute;inset:0 auto auto 0;width:0;height:0;overflow:hidden';
  document.body.append(buffer);
  return buffer;
}

export class fyn_back extends gc_ibutton {
  protected override create(): void {
    // These values replace any that the caller passed, and must be in place before the base class
    // creates the button.
    Object.assign(this.options, {
      text: string('buttonBack'),
      left: image('backL'),
      mid: image('backM'),
      right: image('backR'),
      focusLeft: image('_backL'),
      focusMid: image('_backM'),
      focusRight: image('_backR'),
    } satisfies Partial<IbuttonOptions>);
    super.create();
  }
}
