import { isDown, whenBack } from '../../../core/line.ts';
import { string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { image } from '../../../platform/images.ts';
import { Widget } from '../../../platform/widget.ts';
import { gc_ibutton, type IbuttonOptions } from '../../../widgets/ibutton.ts';
import { pressable } from '../../../widgets/pressable.ts';
import { onClick } from '../../../widgets/taps.ts';
import { getAssetImage, setBackground } from '../../pictures.ts';

/** Can be pressed, and shows it. */
export class fyn_buttonbase<O extends object = object> extends Widget<O> {
  protected override create(): void {
    super.create();
    this.own(pressable(this.element));
  }
}

/** The game's button. */
export class fyn_button<O extends IbuttonOptions = IbuttonOptions> extends gc_ibutton<O> {
  protected override create(): void {
    Object.assign(this.options, {
      side: image('buttonSide'),
      mid: image('buttonMid'),
      focusSide: image('_buttonSide'),
      focusMid: image('_buttonMid'),
    });
    this.element.classList.add('fynbutton');
    super.create();
  }
}

/** Blue, for the lines of chats. */
export class fyn_bluebtn<O extends IbuttonOptions = IbuttonOptions> extends gc_ibutton<O> {
  protected override create(): void {
    Object.assign(this.options, look(['bluebtn_s', 'bluebtn_m', 'bluebtn_s2', 'bluebtn_m2']));
    this.element.classList.add('bluebtn');
    super.create();
  }
}

/** Green, for what begins at the pond and in teams. Their screens load its pictures. */
export class fyn_greenbtn<O extends IbuttonOptions = IbuttonOptions> extends gc_ibutton<O> {
  protected override create(): void {
    Object.assign(this.options, look(['fish_go_s', 'fish_go_m', 'fish__go_s', 'fish__go_m']));
    this.element.classList.add('greenbtn');
    super.create();
  }
}

/** The pictures of a button by their keys: its ends and its middle, at rest and pressed. */
function look(keys: [string, string, string, string]): Partial<IbuttonOptions> {
  const [side, mid, focusSide, focusMid] = keys.map((key) => getAssetImage(key));
  return { side, mid, focusSide, focusMid };
}

/** The cross that closes a dialog. Its picture shows it at rest on the left, pressed on the right. */
export class fyn_xclose extends fyn_buttonbase {
  protected override create(): void {
    super.create();
    this.element.classList.add('xclose');
    setBackground(this.element, 'xclose');
  }
}

/** Stands where something could not be loaded, and asks for it again. Where the line was down, nobody has to tap. */
export function retryButton(again: () => void): HTMLButtonElement {
  const button = make('button', 'button quiet', string('buttonRetry'));
  onClick(button, again);
  if (isDown()) whenBack(() => button.isConnected && again());
  return button;
}

/** The same in a list. */
export const retryRow = (again: () => void): HTMLLIElement => make('li', 'emptyList', retryButton(again));

export function makeCross(): HTMLButtonElement {
  const cross = make('button', 'close');
  cross.ariaLabel = string('buttonCancel');
  fyn_xclose.on(cross);
  return cross;
}
