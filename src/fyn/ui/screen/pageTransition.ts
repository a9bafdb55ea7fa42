import { string } from '../../../core/strings.ts';
import { make, remove } from '../../../platform/dom.ts';
import { Widget } from '../../../platform/widget.ts';
import { closeLayers } from '../../../widgets/layerStack.ts';
import { shieldBelow } from '../../../widgets/shield.ts';
import { onClick } from '../../../widgets/taps.ts';
import { getAssetImage, setBackground } from '../../pictures.ts';

const SLIDE = 500;
const TAPPABLE = 1000;

let curtain: fyn_transition | undefined;

/** A picture of the farm that slides up over the page while a slow screen loads. A tap closes it. */
export class fyn_transition extends Widget {
  private isUp = false;
  private readonly waiting: (() => void)[] = [];
  private cancelClosing: (() => void) | undefined;

  protected override create(): void {
    super.create();
    const { element } = this;
    element.classList.add('transition');
    element.role = 'status';
    setBackground(element, 'tile');
    element.append(
      setBackground(make('div', 'wave'), 'wave'),
      getAssetImage('fyn_logo', true),
      make('p', '', string('labelLoading')),
    );
    document.body.append(element);
    shieldBelow(this);
    this.later(() => this.arrive(), SLIDE);
    this.later(() => onClick(this.element, () => this.close()), TAPPABLE);
    this.addCleanup(() => {
      curtain = undefined;
    });
  }

  /** Runs a callback once the page is covered. A curtain that is closing comes up again. */
  queue(callback: () => void): void {
    this.cancelClosing?.();
    this.cancelClosing = undefined;
    this.element.classList.remove('leaving');
    if (this.isUp) callback();
    else this.waiting.push(callback);
  }

  close(): void {
    if (this.cancelClosing) return;
    this.element.classList.add('leaving');
    this.cancelClosing = this.later(() => remove(this.element), SLIDE);
  }

  private arrive(): void {
    this.isUp = true;
    for (const callback of this.waiting.splice(0)) callback();
  }
}

/** Closes all dialogs, covers the page, and calls back when it is covered. */
export function startPageTransition(covered: () => void = () => {}): void {
  closeLayers();
  curtain ??= fyn_transition.on(make('div'));
  curtain.queue(covered);
}

/** Uncovers the page. Every screen calls this once it is drawn. */
export function endPageTransition(): void {
  curtain?.close();
}
