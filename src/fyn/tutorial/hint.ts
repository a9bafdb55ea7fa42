import { dict, string, type TextKey } from '../../core/strings.ts';
import { make, partsOf, remove } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { html } from '../../platform/markup.ts';
import { Widget } from '../../platform/widget.ts';
import { onClick } from '../../widgets/taps.ts';
import { picture } from '../pictures.ts';
import { ICONS, type Offer } from './steps.ts';
import './texts.ts';

interface HintOptions {
  offer: Offer;
  done: () => void;
}

/** Whoever does not follow may go on without, after a moment. */
const PATIENCE = 2000;
const ID = 'tutorial';

/** Points at one thing of the screen and says what to do with it. A tap there does it. */
class Hint extends Widget<HintOptions> {
  private readonly born = performance.now();

  protected override create(): void {
    super.create();
    const { offer } = this.options;
    const { element } = this;
    element.id = ID;
    element.append(...make('div', '', box(offer)).childNodes);
    // The keyboard stays within the dialog on top, so that the hint has to be there, too.
    const layers = document.querySelectorAll('.gc_fullscreen');
    (layers[layers.length - 1] ?? document.body).append(element);
    const { follow, skip } = partsOf(element, 'follow', 'skip');
    onClick(follow, () => this.follow());
    onClick(skip, () => this.end());
    this.listen('gc.drag.click', (point, event) => {
      if (event.target !== element || !point) return;
      event.stopPropagation();
      this.tap(point.x, point.y);
    });
    this.listen('gc.drag.hold', (hold, event) => {
      if (event.target !== element) return;
      hold.handled = true;
      this.pass('gc.drag.hold', hold.x, hold.y);
    });
    addEventListener('hashchange', this.leave);
    this.own(() => removeEventListener('hashchange', this.leave));
    this.anchor?.scrollIntoView({ block: 'nearest' });
    if (offer.calm) return;
    // What is drawn anew takes the mark along.
    const mark = (): void => this.anchor?.classList.add('tutorialAnchor');
    mark();
    this.every(mark, 200);
    this.own(() => {
      for (const marked of document.querySelectorAll('.tutorialAnchor'))
        marked.classList.remove('tutorialAnchor');
    });
  }

  private get anchor(): HTMLElement | null {
    return document.querySelector<HTMLElement>(this.options.offer.anchor);
  }

  private readonly leave = (): void => remove(this.element);

  /** Does for the player what the hint is about. */
  private follow(): void {
    const { anchor } = this;
    const { offer } = this.options;
    this.end();
    if (!offer.calm && anchor?.isConnected) raise(anchor, 'gc.drag.click');
  }

  private tap(x: number, y: number): void {
    const { offer } = this.options;
    const box = this.anchor?.getBoundingClientRect();
    const [left, top] = [x - scrollX, y - scrollY];
    const inside = box && left >= box.left && left <= box.right && top >= box.top && top <= box.bottom;
    if (inside || offer.clickThrough) this.pass('gc.drag.click', x, y);
    else if (performance.now() - this.born > PATIENCE) this.end();
  }

  /** Hands a gesture on to what lies below. */
  private pass(name: 'gc.drag.click' | 'gc.drag.hold', x: number, y: number): void {
    this.end();
    const below = document.elementFromPoint(x - scrollX, y - scrollY);
    if (!below) return;
    if (name === 'gc.drag.click') raise(below, name, { x, y });
    else raise(below, name, { x, y, handled: false });
  }

  private end(): void {
    remove(this.element);
    this.options.done();
  }
}

const textOf = ({ step }: Offer) => {
  const icon = ICONS[step];
  const key: TextKey = `tutorial${step}`;
  return dict(key, { icon: icon ? picture(icon) : '' });
};

const box = (offer: Offer) => html`
  <div class="hintBox" role="status">
    ${picture(offer.step === 'VorevIntro' ? 'tutorial_vorev' : 'tutorial_ruvarer', 'guide')}
    <p>${textOf(offer)}</p>
    <div class="buttons"><button class="button follow">${string(offer.calm ? 'labelOkay' : 'buttonShowMe')}</button>
    <button class="link skip">${string('buttonSkipStep')}</button></div>
  </div>`;

/** One hint at a time, and only where what it is about is on the page. */
export function showHint(offer: Offer, done: () => void): void {
  if (document.getElementById(ID) || !document.querySelector(offer.anchor)) return;
  Hint.on(make('div'), { offer, done });
}
