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
  done: (followed: boolean) => void;
}

/** A tap elsewhere, so soon, was meant before the hint came. */
const PATIENCE = 2000;
const ID = 'tutorial';

/** Points at one thing of the screen and says what to do with it. It is in nobody's way: all taps reach what they mean. */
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
    // Before what is tapped answers, and draws something else there.
    document.addEventListener('gc.drag.click', this.onTap, true);
    document.addEventListener('gc.drag.hold', this.onTap, true);
    this.own(() => {
      document.removeEventListener('gc.drag.click', this.onTap, true);
      document.removeEventListener('gc.drag.hold', this.onTap, true);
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
    const { calm, clickThrough } = this.options.offer;
    this.end(true);
    if ((!calm || clickThrough) && anchor?.isConnected) raise(anchor, 'gc.drag.click');
  }

  private readonly onTap = ({ target }: Event): void => {
    if (!(target instanceof Element) || this.element.contains(target)) return;
    const meant = this.options.offer.clickThrough || this.anchor?.contains(target);
    if (meant || performance.now() - this.born > PATIENCE) queueMicrotask(this.whileHere(() => this.end()));
  };

  private end(followed = false): void {
    remove(this.element);
    this.options.done(followed);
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
export function showHint(offer: Offer, done: (followed: boolean) => void): void {
  if (document.getElementById(ID) || !document.querySelector(offer.anchor)) return;
  Hint.on(make('div'), { offer, done });
}
