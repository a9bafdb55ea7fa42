import { theCrons } from '../../core/cron.ts';
import { each, each_a } from '../../core/flow.ts';
import { Utils } from '../../core/language.ts';
import { string } from '../../core/strings.ts';
import { make, remove } from '../../platform/dom.ts';
import { loadImage } from '../../platform/images.ts';
import { Signal } from '../../platform/signal.ts';
import { setProfile } from '../../vod/user/profile.ts';
import { User } from '../../vod/user/user.ts';
import type { DragEnd, DragMove, DragStart } from '../../widgets/drag.ts';
import { turn, within } from '../../widgets/fling.ts';
import { opacity, removeTransition, transition, translate } from '../../widgets/gcss.ts';
import { gc_fullscreen } from '../../widgets/layer.ts';
import { gc_resize } from '../../widgets/resize.ts';
import { onClick } from '../../widgets/taps.ts';
import { getUrlPrefix } from '../host.ts';
import { LANDING } from '../pictureList.ts';
import { getAssetImage } from '../pictures.ts';
import { fyn_button } from '../ui/controls/buttons.ts';
import { availableLanguage, offeredLanguages } from '../ui/words/languages.ts';
import './texts.ts';

type Key = keyof typeof LANDING;
const KEYS = Object.keys(LANDING) as Key[];

const LAST = 2;

/** Seconds for turning a whole page. */
const TURN = 0.5;
const TURN_BACK = 1;
const FIRST_REST = 1000;
const REST = 5000;
/** Pixels. If the finger's last move is longer, the page turns, no matter how far it has been dragged. */
const FLICK = 3;

/** How the logo bounces into place: fractions of the distance, and seconds. */
const DROP: [part: number, seconds: number][] = [
  [1.15, 0.3],
  [0.95, 0.1],
  [1, 0.05],
  [0.98, 0.02],
  [1, 0.02],
];
const BEFORE_DROP = 200;
const LOGO_REST = 1000;

/** Shows what the game is about, until the player wants to start. */
export function showLanding(done: () => void, shown: () => void): void {
  const landing = fyn_landing.on(make('div'));
  landing.shown.addListener(shown);
  landing.done.addListener(done);
}

/** The first screen for new players: three pages that turn automatically or follow the finger. */
class fyn_landing extends gc_resize {
  /** Fires when the player wants to start. */
  readonly done = new Signal();
  readonly shown = new Signal();
  /** The pictures that have loaded. */
  private readonly images: Partial<Record<Key, HTMLImageElement>> = {};
  private readonly strings = ([0, 1, 2] as const).map((page) => string(`titleLanding${page}`));
  private mPage = 0;
  private mMoving: { x: number; offset: number } | undefined;
  private mBusy = false;

  private readonly scenery = make('div', 'scenery');
  private readonly frame = make('div');
  private readonly strip = make('div', 'strip flexBoxH');
  private readonly view = make('div', 'window', this.strip);
  private readonly dots = this.strings.map(() => make('i'));
  private readonly character = make('div', 'character');
  private readonly caption = make('span', 'dotdotdot');
  private readonly ribbon = make('div', 'ribbon', this.caption);
  private readonly footer = make('div', 'footer');
  private readonly startButton = make('button', 'hidden');
  private readonly logo = make('div', 'logo');

  protected override create(): void {
    super.create();
    this.addCleanup(() => void theCrons.stop('landing'));
    each_a(
      KEYS,
      (key, next) => this.load(key, next),
      () => this.build(),
    );
  }

  private load(key: Key, next: () => void): void {
    const { custom } = User.instance;
    const file = custom?.resources?.[`landing_${key}`] ?? `${getUrlPrefix()}/land/${LANDING[key]}`;
    const keep = (image: HTMLImageElement): void => {
      this.images[key] = image;
      next();
    };
    loadImage(User.instance.staticUrl(String(file)), keep, next);
  }

  private build(): void {
    const { element } = this;
    element.id = 'landing';
    element.classList.add('flexBox');
    this.fillScenery();
    this.fillFrame();
    this.fillFooter();
    this.logo.append(getAssetImage('fyn_logo', true));
    element.append(this.scenery, make('div', 'flex1'), this.frame, this.footer, this.logo);
    this.show(0);
    gc_fullscreen.on(element);
    this.shown.publish();
    this.resize();
    this.later(() => this.dropLogo(), BEFORE_DROP);
  }

  private fillScenery(): void {
    const { images, scenery } = this;
    const clouds = make('div', 'clouds');
    for (const half of ['half1', 'half2']) addToTop(clouds, images.cloud, `fill ${half}`);
    addToTop(scenery, images.sky);
    addToTop(scenery, images.hill);
    scenery.append(clouds);
    addToTop(scenery, images.field);
  }

  private fillFrame(): void {
    const { images, frame, strip, ribbon } = this;
    frame.id = 'frame';
    for (const shot of [images.sh0, images.sh1, images.sh2]) strip.append(paint(make('div', 'page'), shot));
    const cover = paint(make('div', 'cover', make('div', 'dots', ...this.dots)), images.frame);
    frame.append(this.view, cover, this.character, paint(ribbon, images.ribbon));
  }

  private fillFooter(): void {
    const { footer, startButton } = this;
    const picker = languagePicker();
    this.listenNative(picker, 'change', () => this.onLanguage(picker.value));
    this.listenNative(picker, 'keydown', openByKey);
    startButton.id = 'start';
    fyn_button.on(startButton, { text: string('buttonStart') });
    onClick(startButton, () => this.leave());
    footer.append(make('div', 'flex1', picker), make('div', 'flex1', startButton), make('div', 'flex1'));
  }

  /** Sets the language and reloads the page. */
  onLanguage(languageId: string): void {
    if (!languageId) return;
    Utils.languageId(languageId);
    const me = User.instance;
    const again = (): void => location.reload();
    if (me.loggedIn()) setProfile(me, { languageId }, again, again);
    else again();
  }

  private leave(): void {
    this.done.publish();
    remove(this.element);
  }

  dropLogo(): void {
    const { logo } = this;
    const distance = this.element.offsetHeight / 2;
    each(
      DROP,
      ([part, seconds], next) => this.slide(logo, 0, part * distance, seconds, next),
      () => {
        transition(logo);
        this.later(() => opacity(logo, 0), LOGO_REST);
        this.later(() => this.start(), 2 * LOGO_REST);
      },
    );
  }

  slide(element: HTMLElement, x: number, y: number, seconds: number, then: () => void): void {
    translate(transition(element, 'transform', seconds), x, y);
    this.later(then, seconds * 1000);
  }

  start(): void {
    const { frame } = this;
    remove(this.logo);
    this.startButton.classList.remove('hidden');
    this.resize();
    this.listen('gc.drag.start', (press) => this.onStart(press), frame);
    this.listen('gc.drag.move', (move) => this.onMove(move), frame);
    this.listen('gc.drag.end', (end) => this.onEnd(end), frame);
    this.turnIn(FIRST_REST);
  }

  private turnIn(delay: number): void {
    theCrons.once('landing', () => this.onNext(), delay);
  }

  onNext(): void {
    const back = this.mPage === LAST;
    this.scroll(back ? 0 : this.mPage + 1, back ? TURN_BACK : TURN, () => this.turnIn(REST));
  }

  scroll(page: number, seconds: number, then: () => void): void {
    this.mBusy = true;
    this.slide(this.strip, this.offsetOf(page), 0, seconds, () => {
      this.mBusy = false;
      this.show(page);
      then();
    });
  }

  /** Shows a page with its caption, dot and character. */
  private show(page: number): void {
    const { images } = this;
    this.mPage = page;
    for (const [index, dot] of this.dots.entries()) dot.classList.toggle('active', index === page);
    this.caption.textContent = this.strings[page] ?? '';
    paint(this.character, [images.ch0, images.ch1, images.ch2][page]);
    this.rest();
  }

  private rest(): void {
    translate(removeTransition(this.strip), this.offsetOf(this.mPage), 0);
  }

  /** Returns the position of the strip for a page. */
  private offsetOf(page: number): number {
    return -page * this.view.offsetWidth;
  }

  onStart(press: DragStart): void {
    if (this.mMoving || this.mBusy) return;
    press.handled = true;
    this.mMoving = { x: press.x, offset: this.offsetOf(this.mPage) };
    theCrons.stop('landing');
  }

  onMove({ x }: DragMove): void {
    if (!this.mMoving) return;
    const width = this.view.offsetWidth;
    const left = this.mPage === LAST ? 0 : -width;
    const right = this.mPage === 0 ? 0 : width;
    this.mMoving.offset = this.offsetOf(this.mPage) + within(x - this.mMoving.x, left, right);
    translate(this.strip, this.mMoving.offset, 0);
  }

  onEnd({ x, dx }: DragEnd): void {
    const moving = this.mMoving;
    if (!moving) return;
    this.mMoving = undefined;
    const width = this.view.offsetWidth;
    const page = within(
      this.mPage + turn({ last: dx, distance: x - moving.x, flick: FLICK, width }),
      0,
      LAST,
    );
    const way = Math.abs(this.offsetOf(page) - moving.offset);
    this.scroll(page, (TURN * way) / width || 0, () => this.turnIn(REST));
  }

  override resize(): void {
    const { element, images, scenery, logo } = this;
    const width = element.offsetWidth;
    if (images.field) scenery.style.height = `${width * proportion(images.field)}px`;
    if (images.frame) this.fitFrame(images.frame, width, element.offsetHeight - this.footer.offsetHeight);
    logo.style.top = `${-logo.offsetHeight}px`;
    if (!this.mBusy) this.rest();
  }

  /** Makes the frame as large as possible, and scales its parts in proportion. */
  private fitFrame(picture: HTMLImageElement, roomWidth: number, roomHeight: number): void {
    const { images, frame } = this;
    const width = Math.min(0.95 * roomWidth, (0.9 * roomHeight) / proportion(picture));
    const height = width * proportion(picture);
    const scale = width / picture.naturalWidth;
    scaleTo(frame, scale, picture);
    scaleTo(this.character, scale, images.ch0);
    scaleTo(this.ribbon, scale, images.ribbon);
    frame.style.left = `${(roomWidth - width) / 2}px`;
    frame.style.top = `${(1.1 * roomHeight - height) / 2}px`;
    const insets = [0.07 * height, 0.115 * width, 0.13 * height, 0.14 * width];
    this.view.style.inset = insets.map((inset) => `${Math.trunc(inset)}px`).join(' ');
  }
}

function languagePicker(): HTMLSelectElement {
  const picker = make('select');
  picker.id = 'lang';
  picker.setAttribute('aria-label', string('set_language'));
  offeredLanguages((languages) => {
    picker.append(...languages.map(({ id, name }) => new Option(name, id)));
    picker.value = availableLanguage(languages);
  });
  return picker;
}

/** In a closed list, each key press would select a language and reload the page, so it opens the list instead. */
function openByKey(event: KeyboardEvent): void {
  const { key, ctrlKey, altKey, metaKey, target } = event;
  const chooses = /^(Arrow|Page|Home$|End$|\S$)/.test(key) && !ctrlKey && !altKey && !metaKey;
  if (!chooses || !(target instanceof HTMLSelectElement)) return;
  event.preventDefault();
  target.showPicker?.();
}

function addToTop(container: HTMLElement, image: HTMLImageElement | undefined, classes = ''): void {
  container.append(paint(make('div', `layer ${classes}`), image));
}

function paint(element: HTMLElement, image: HTMLImageElement | undefined): HTMLElement {
  element.style.backgroundImage = image ? `url("${image.src}")` : '';
  return element;
}

const proportion = (image: HTMLImageElement): number => image.naturalHeight / image.naturalWidth;

/** Gives an element the scaled size of a picture. */
function scaleTo({ style }: HTMLElement, scale: number, image: HTMLImageElement | undefined): void {
  if (!image) return;
  style.width = `${image.naturalWidth * scale}px`;
  style.height = `${image.naturalHeight * scale}px`;
}
