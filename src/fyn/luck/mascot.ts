import { string, stringList } from '../../core/strings.ts';
import { addContent, make, partOf, partsOf, remove } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { type FullscreenOptions, gc_fullscreen } from '../../widgets/layer.ts';
import { onClick } from '../../widgets/taps.ts';
import { picture, setBackground, setPictureVariables, withPictures } from '../pictures.ts';
import { pause } from './motion.ts';

/**
 * The mascot appears from below to welcome a player, and otherwise from the side. The frames of its animation are side
 * by side in one picture.
 */
const SPEECHES = {
  welcome: { strip: 'dov1', frames: 6, hello: [1, 2, 3], goodbye: [4, 5] },
  speech: { strip: 'dov2', frames: 7, hello: [1, 2, 3, 4], goodbye: [4, 5] },
};
/** Animals that graze around the mascot, with their numbers of frames. */
const ANIMALS = { cow: 5, chicks: 8, lamb: 2 };

const COMING = 700;
const GOING = 500;
const FRAME = 50;
const BREATH = 500;
/** Milliseconds until the game's name has dropped into place, and the player has read it. */
const NAME = 3300;

interface BubbleOptions extends FullscreenOptions {
  texts: readonly string[];
  /** True to welcome a new player, with the game's name, in front of the farm. */
  isWelcome: boolean;
}

/** The mascot appears, speaks and leaves. A tap anywhere continues with the next speech bubble. */
class fyn_bubble extends gc_fullscreen<BubbleOptions> {
  readonly closed = new Signal();
  private readonly tapped = new Signal();

  protected override create(): void {
    const { element, options } = this;
    element.id = 'mascot';
    element.classList.add('modal-container', options.isWelcome ? 'welcome' : 'shade');
    addContent(
      element,
      html`
        ${options.isWelcome && [picture('fyn_logo', 'logo'), ...Object.keys(ANIMALS).map(animal)]}
        <div class="mascot strip"></div>
        <div class="bubble" role="status"><p class="msg"></p><small>${string('msgClick')}</small></div>`,
    );
    super.create();
    this.addCleanup(() => this.closed.publish());
    onClick(element, () => this.tapped.publish());
    void this.play();
  }

  protected override dismiss(): void {
    this.tapped.publish();
  }

  private async play(): Promise<void> {
    const { element, options } = this;
    const { mascot, bubble, msg } = partsOf(element, 'mascot', 'bubble', 'msg');
    const { strip, frames, hello, goodbye } = SPEECHES[options.isWelcome ? 'welcome' : 'speech'];
    show(mascot, strip, frames);
    const move = async (...steps: number[]): Promise<void> => {
      for (const step of steps) {
        mascot.style.setProperty('--frame', String(step));
        await pause(this, FRAME);
      }
    };
    if (options.isWelcome) await this.showFarm();
    element.classList.add('here');
    await pause(this, COMING);
    await move(...hello);
    for (const text of options.texts) {
      await pause(this, BREATH);
      msg.textContent = text;
      bubble.classList.add('said');
      await this.nextTap();
      bubble.classList.remove('said');
    }
    await move(...goodbye);
    await pause(this, BREATH);
    element.classList.remove('here');
    await pause(this, GOING);
    remove(element);
  }

  private showFarm(): Promise<void> {
    setPictureVariables(this.element, 'newBG');
    for (const [name, frames] of Object.entries(ANIMALS)) {
      show(partOf(this.element, name, HTMLElement), name, frames);
    }
    return pause(this, NAME);
  }

  private nextTap(): Promise<void> {
    return new Promise((done) => {
      const stop = this.tapped.addListener(() => {
        stop();
        done();
      });
    });
  }
}

const animal = (name: string): Html => html`<div class="animal strip ${name}"></div>`;

/** Sets a background picture with several frames side by side, of which one is visible. */
function show(element: HTMLElement, key: string, frames: number): void {
  setBackground(element, key).style.setProperty('--frames', String(frames));
}

/** Lets the mascot speak. Calls back when the player has read everything. */
export function speak(texts: readonly string[], done: () => void): void {
  withPictures('mascot', () =>
    fyn_bubble.on(make('div'), { texts, isWelcome: false }).closed.addListener(done),
  );
}

export function welcome(done: () => void): void {
  withPictures('mascot', () =>
    fyn_bubble.on(make('div'), { texts: stringList('msgWelcome'), isWelcome: true }).closed.addListener(done),
  );
}
