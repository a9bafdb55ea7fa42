import { make, remove } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { picture } from '../../pictures.ts';
import { AnimatedWidget, AVERAGE, animateInSteps, RATE } from './animatedWidget.ts';

const SECONDS = 5;
/** In these pictures, the fish face left. */
const FISH = ['derby_fish_small', 'derby_fish_medium'];

/** A background of water in which a fish swims by now and then. */
export class Waters extends AnimatedWidget {
  protected override create(): void {
    super.create();
    this.element.classList.add('waters');
    this.scheduleNext(1500);
  }

  protected override move(): void {
    const { clientWidth: width, clientHeight: height } = this.element;
    const turned = Math.random() < 0.5 ? 1 : -1;
    const fish = make(
      'div',
      'swimmer',
      html`${picture(FISH[Math.floor(Math.random() * FISH.length)] ?? '')}`,
    );
    const [x, y] = [(0.3 + 0.4 * Math.random()) * width, (0.2 + 0.5 * Math.random()) * height];
    const reach = Math.min(width, 500) / 2;
    const at = (gone: number): Keyframe => ({
      transform: `translate(${x - turned * reach * gone}px, ${y + 14 * Math.sin(gone * 5)}px) scaleX(${turned})`,
      opacity: Math.min(1, 4 * (1 - Math.abs(gone))),
    });
    this.element.append(fish);
    const steps = Array.from({ length: 11 }, (_, i) => at(i / 5 - 1));
    animateInSteps(fish, steps, SECONDS);
    this.later(() => remove(fish), SECONDS * 1000);
    this.scheduleNext((1000 * SECONDS * RATE) / AVERAGE);
  }
}
