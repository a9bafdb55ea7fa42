import { string } from '../../core/strings.ts';
import { addContent, partsOf } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { Widget } from '../../platform/widget.ts';
import { onClick } from '../../widgets/taps.ts';
import { showInvites } from '../doors.ts';
import { setPictureVariables } from '../pictures.ts';
import { Media } from '../ui/screen/media.ts';

const MOST_SHOWN = 9;

/**
 * The hay in front of the silo, with a button to invite friends, the number of super spins, and the switch to use them.
 */
export class fyn_hay extends Widget {
  /** Raised when the player uses the switch. */
  readonly turned = new Signal();
  /** True if the next spin will be a super spin. */
  isOn = false;
  private count = 0;

  protected override create(): void {
    super.create();
    const { element } = this;
    element.id = 'hay';
    setPictureVariables(element, 'dovHay', 'invite', 'sscount', 'sspin', 'nums');
    addContent(
      element,
      html`
        <button class="invite" aria-label="${string('buttonInvite')}"></button>
        <span class="sscount" role="img"></span>
        <button class="sspin" aria-label="${string('labelSuper')}"></button>`,
    );
    const { invite, sspin } = partsOf(element, 'invite', 'sspin');
    onClick(invite, () => showInvites());
    onClick(sspin, () => this.turn());
  }

  /** Shows the number of super spins. */
  show(count: number): void {
    this.count = count;
    if (!count) this.isOn = false;
    this.draw();
  }

  private turn(): void {
    new Media(this.isOn || !this.count ? 'click' : 'superspin').play();
    if (!this.count) return void showInvites();
    this.isOn = !this.isOn;
    this.draw();
    this.turned.publish();
  }

  private draw(): void {
    const { count, isOn } = this;
    const { sscount, sspin } = partsOf(this.element, 'sscount', 'sspin');
    sscount.classList.toggle('none', !count);
    sscount.ariaLabel = `${string('labelSuper')}: ${count}`;
    sscount.style.setProperty('--num', `var(--nums-${Math.min(count, MOST_SHOWN)})`);
    sspin.ariaPressed = String(isOn);
  }
}
