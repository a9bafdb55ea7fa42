import { isConnectionDown, retryWhenOnline } from '../../../core/connection.ts';
import { string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { image } from '../../../platform/images.ts';
import { Widget } from '../../../platform/widget.ts';
import { gc_ibutton, type IbuttonOptions } from '../../../widgets/ibutton.ts';
import { pressable } from '../../../widgets/pressable.ts';
import { onClick } from '../../../widgets/taps.ts';
import { getAssetImage, setBackground } from '../../pictures.ts';

/** An element that can be pressed, and looks pressed while it is. */
export class fyn_buttonbase<O extends object = object> extends Widget<O> {
  protected override create(): void {
    super.create();
    this.addCleanup(pressable(this.element));
  }
}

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

/** A blue button, for chats. */
export class fyn_bluebtn<O extends IbuttonOptions = IbuttonOptions> extends gc_ibutton<O> {
  protected override create(): void {
    Object.assign(this.options, look(['bluebtn_s', 'bluebtn_m', 'bluebtn_s2', 'bluebtn_m2']));
    this.element.classList.add('bluebtn');
    super.create();
  }
}

/** A green button, for fishing and teams. Their screens load its pictures. */
export class fyn_greenbtn<O extends IbuttonOptions = IbuttonOptions> extends gc_ibutton<O> {
  protected override create(): void {
    Object.assign(this.options, look(['fish_go_s', 'fish_go_m', 'fish__go_s', 'fish__go_m']));
    this.element.classList.add('greenbtn');
    super.create();
  }
}

/** Returns the pictures of a button by their keys: side and middle, first normal and then pressed. */
function look(keys: [string, string, string, string]): Partial<IbuttonOptions> {
  const [side, mid, focusSide, focusMid] = keys.map((key) => getAssetImage(key));
  return { side, mid, focusSide, focusMid };
}

/** The close button of a dialog. Its picture shows the normal state on the left and the pressed one on the right. */
export class fyn_xclose extends fyn_buttonbase {
  protected override create(): void {
    super.create();
    this.element.classList.add('xclose');
    setBackground(this.element, 'xclose');
  }
}

/**
 * Creates a button that loads something again after a failure. If the connection is down, `again` also runs
 * automatically as soon as it is back.
 */
export function retryButton(again: () => void): HTMLButtonElement {
  const button = make('button', 'button quiet', string('buttonRetry'));
  onClick(button, again);
  if (isConnectionDown()) retryWhenOnline(() => button.isConnected && again());
  return button;
}

/** Creates the same button as a row of a list. */
export const retryRow = (again: () => void): HTMLLIElement => make('li', 'emptyList', retryButton(again));

export function makeCross(): HTMLButtonElement {
  const cross = make('button', 'close');
  cross.ariaLabel = string('buttonCancel');
  fyn_xclose.on(cross);
  return cross;
}
