import { string, stringList } from '../../core/strings.ts';
import { addContent, make, partsOf, remove } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { type FullscreenOptions, gc_fullscreen } from '../../widgets/layer.ts';
import { onClick } from '../../widgets/taps.ts';
import { getImageUrl, picture, withPictures } from '../pictures.ts';
import { dress, pause } from './motion.ts';

const RISE = 700;
const BREATH = 500;
const LOGO = 1500;
/** They graze around the mascot. */
const ANIMALS = ['Cow', 'Chick', 'Lamb'];

interface BubbleOptions extends FullscreenOptions {
  texts: readonly string[];
  /** Greets who has just come: with the game's name, on the farm. */
  isWelcome: boolean;
}

/** The mascot comes, speaks, and goes. A tap anywhere leads on to the next bubble. */
class fyn_bubble extends gc_fullscreen<BubbleOptions> {
  readonly closed = new Signal();
  private readonly tapped = new Signal();

  protected override create(): void {
    const { element, options } = this;
    element.id = 'mascot';
    element.classList.add('modal-container', options.isWelcome ? 'welcome' : 'shade');
    dress(element, 'dovBG');
    addContent(
      element,
      html`
        ${options.isWelcome && [picture('fyn_logo', 'logo'), ...ANIMALS.map(animal)]}
        ${picture('tutorial_ruvarer', 'mascot')}
        <div class="bubble" role="status"><p class="msg"></p><small>${string('msgClick')}</small></div>`,
    );
    super.create();
    this.own(() => this.closed.tell());
    onClick(element, () => this.tapped.tell());
    void this.play();
  }

  protected override dismiss(): void {
    this.tapped.tell();
  }

  private async play(): Promise<void> {
    const { element, options } = this;
    const { bubble, msg } = partsOf(element, 'bubble', 'msg');
    await pause(this, options.isWelcome ? LOGO : 0);
    element.classList.add('here');
    await pause(this, RISE);
    for (const text of options.texts) {
      msg.textContent = text;
      bubble.classList.add('said');
      await this.nextTap();
      bubble.classList.remove('said');
      await pause(this, BREATH);
    }
    element.classList.remove('here');
    await pause(this, RISE);
    remove(element);
  }

  private nextTap(): Promise<void> {
    return new Promise((done) => {
      const stop = this.tapped.hear(() => {
        stop();
        done();
      });
    });
  }
}

const animal = (stringKey: string): Html =>
  html`<img class="animal" src="${getImageUrl({ stringKey })}" alt="">`;

/** Lets the mascot say something, and calls back when the player has read it all. */
export function speak(texts: readonly string[], done: () => void): void {
  fyn_bubble.on(make('div'), { texts, isWelcome: false }).closed.hear(done);
}

/** Lets the mascot welcome a new player. */
export function welcome(done: () => void): void {
  withPictures('spin', () =>
    fyn_bubble.on(make('div'), { texts: stringList('msgWelcome'), isWelcome: true }).closed.hear(done),
  );
}
