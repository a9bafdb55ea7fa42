import { theCrons } from '../../core/cron.ts';
import { Utils } from '../../core/language.ts';
import { string } from '../../core/strings.ts';
import { make, remove } from '../../platform/dom.ts';
import { listen } from '../../platform/events.ts';
import { theLanguages } from '../../vod/instances.ts';
import { setProfile } from '../../vod/user/profile.ts';
import { User } from '../../vod/user/user.ts';
import type { DragEnd, DragMove, DragStart } from '../../widgets/drag.ts';
import { opacity, removeTransition, transition, translate } from '../../widgets/gcss.ts';
import { gc_fullscreen } from '../../widgets/layer.ts';
import { gc_resize } from '../../widgets/resize.ts';
import { CONFIG } from '../config.ts';
import { getUrlPrefix } from '../host.ts';
import { fyn_button } from '../ui/buttons.ts';
import { getAssetImage } from '../ui/pictures.ts';

const FILES = {
  sky: 'bg_sky.jpg',
  hill: 'bg_hills.png',
  cloud: 'bg_cloud.png',
  field: 'bg_field.png',
  frame: 'frame.png',
  sh0: 'sh0.jpg',
  sh1: 'sh1.jpg',
  sh2: 'sh2.jpg',
  ch0: 'char0.png',
  ch1: 'char1.png',
  ch2: 'char2.png',
  ribbon: 'ribbon.png',
};
type Key = keyof typeof FILES;

const PAGES = [0, 1, 2] as const;
const LAST = PAGES.length - 1;
const SHOTS: Key[] = ['sh0', 'sh1', 'sh2'];
const CHARACTERS: Key[] = ['ch0', 'ch1', 'ch2'];

const TURN = 0.5;
const TURN_BACK = 1;
const FIRST_REST = 1000;
const REST = 5000;
/** In pixels: a last move that is faster turns the page, however far the finger has come. */
const FLICK = 3;

/** How the logo bounces to its place: parts of the way, and seconds. */
const DROP: [part: number, seconds: number][] = [
  [1.15, 0.3],
  [0.95, 0.1],
  [1, 0.05],
  [0.98, 0.02],
  [1, 0.02],
];
const BEFORE_DROP = 200;
const LOGO_REST = 1000;

/** Shows what the game is about, and calls back when the player wants to start. */
export function showLanding(done: () => void): void {
  const element = make('div');
  listen(element, 'done', done);
  fyn_landing.on(element);
}

/** The first screen of new players: three pages that turn by themselves, or follow the finger. */
export class fyn_landing extends gc_resize {
  private readonly images = new Map<Key, HTMLImageElement>();
  private readonly strings = PAGES.map((page) => string(`titleLanding${page}`));
  private mPage = 0;
  private mMoving: { x: number; offset: number } | undefined;
  private mBusy = false;

  private readonly scenery = make('div', 'scenery');
  private readonly frame = make('div');
  private readonly strip = make('div', 'strip flexBoxH');
  private readonly window = make('div', 'window', this.strip);
  private readonly dots = make('div', 'dots', ...PAGES.map(() => make('i')));
  private readonly character = make('div', 'character');
  private readonly caption = make('span', 'dotdotdot');
  private readonly ribbon = make('div', 'ribbon', this.caption);
  private readonly footer = make('div', 'footer');
  private readonly startButton = make('button', 'hidden');
  private readonly logo = make('div', 'logo');

  protected override create(): void {
    super.create();
    this.own(() => void theCrons.stop('landing'));
    this.loadImages(() => this.build());
  }

  /** Goes on without a picture that cannot be had. */
  private loadImages(done: () => void): void {
    const { custom } = User.instance;
    const loading = Object.entries(FILES).map(([name, file]) => {
      const key = name as Key;
      const other = custom?.resources?.[`landing_${key}`];
      const image = new Image();
      image.src = User.instance.staticUrl(String(other ?? `${getUrlPrefix()}/land/${file}`));
      this.images.set(key, image);
      return image.decode().catch(() => {});
    });
    Promise.all(loading).then(() => done());
  }

  private build(): void {
    const { element, frame, scenery } = this;
    element.id = 'landing';
    element.classList.add('flexBox');
    const clouds = make('div', 'clouds');
    for (const half of [1, 2]) this.addToTop(clouds, 'cloud', true).classList.add(`half${half}`);
    for (const layer of ['sky', 'hill'] as const) this.addToTop(scenery, layer);
    scenery.append(clouds);
    this.addToTop(scenery, 'field');
    frame.id = 'frame';
    this.strip.append(...SHOTS.map((shot) => this.picture('page', shot)));
    const cover = this.picture('cover', 'frame');
    cover.append(this.dots);
    this.ribbon.style.backgroundImage = this.url('ribbon');
    frame.append(this.window, cover, this.character, this.ribbon);
    this.startButton.id = 'start';
    fyn_button.on(this.startButton, { text: string('buttonStart') });
    this.listen('gc.drag.click', () => this.leave(), this.startButton);
    this.footer.append(
      make('div', 'flex1', this.languages()),
      make('div', 'flex1', this.startButton),
      make('div', 'flex1'),
    );
    this.logo.append(getAssetImage('fyn_logo', true));
    element.append(scenery, make('div', 'flex1'), frame, this.footer, this.logo);
    this.show(0);
    gc_fullscreen.on(element);
    this.resize();
    this.later(() => this.dropLogo(), BEFORE_DROP);
  }

  private addToTop(container: HTMLElement, key: Key, fill = false): HTMLElement {
    const layer = this.picture(fill ? 'layer fill' : 'layer', key);
    container.append(layer);
    return layer;
  }

  private picture(classes: string, key: Key): HTMLElement {
    const element = make('div', classes);
    element.style.backgroundImage = this.url(key);
    return element;
  }

  private url(key: Key | undefined): string {
    const image = key && this.images.get(key);
    return image?.naturalWidth ? `url("${image.src}")` : '';
  }

  private languages(): HTMLSelectElement {
    const picker = make('select');
    picker.id = 'lang';
    picker.setAttribute('aria-label', string('set_language'));
    const shown = (id: string): boolean => {
      const { langOnOff = {} } = CONFIG;
      return !Object.hasOwn(langOnOff, id) || Boolean(langOnOff[id]);
    };
    theLanguages.get(
      (languages) => {
        const listed = languages.filter(({ id }) => shown(id));
        picker.append(...listed.map(({ id, name }) => new Option(name, id)));
        picker.value = Utils.languageId();
      },
      () => {},
    );
    this.listenNative(picker, 'change', () => this.onLanguage(picker.value));
    return picker;
  }

  /** The page starts again in the language of choice. */
  onLanguage(language: string): void {
    if (!language) return;
    Utils.languageId(language);
    const again = (): void => location.reload();
    const me = User.instance;
    if (me.loggedIn()) setProfile(me, { languageId: language }, again, again);
    else again();
  }

  private leave(): void {
    this.raise('done');
    remove(this.element);
  }

  dropLogo(): void {
    const distance = this.element.offsetHeight / 2;
    const [next, ...rest] = DROP;
    const step = (current: typeof next, later: typeof DROP): void => {
      if (!current) return this.fadeLogo();
      const [part, seconds] = current;
      this.slide(this.logo, 0, part * distance, seconds, () => step(later[0], later.slice(1)));
    };
    step(next, rest);
  }

  private fadeLogo(): void {
    transition(this.logo, 'all', 1);
    this.later(() => {
      opacity(this.logo, 0);
      this.later(() => this.start(), LOGO_REST);
    }, LOGO_REST);
  }

  slide(element: HTMLElement, x: number, y: number, seconds: number, then: () => void): void {
    translate(transition(element, 'transform', seconds), x, y);
    this.later(then, seconds * 1000);
  }

  start(): void {
    const { frame } = this;
    remove(this.logo);
    this.startButton.classList.remove('hidden');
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
    const arrive = (): void => {
      removeTransition(this.strip);
      this.mBusy = false;
      this.mPage = page;
      this.show(page);
      then();
    };
    if (seconds) this.slide(this.strip, -page * this.pageWidth(), 0, seconds, arrive);
    else arrive();
  }

  private show(page: number): void {
    for (const [index, dot] of [...this.dots.children].entries())
      dot.classList.toggle('active', index === page);
    this.caption.textContent = this.strings[page] ?? '';
    this.character.style.backgroundImage = this.url(CHARACTERS[page]);
  }

  private pageWidth(): number {
    return this.window.offsetWidth;
  }

  onStart(press: DragStart): void {
    if (this.mMoving || this.mBusy) return;
    Object.assign(press, { handled: true });
    this.mMoving = { x: press.x, offset: -this.mPage * this.pageWidth() };
    theCrons.stop('landing');
  }

  onMove({ x }: DragMove): void {
    if (!this.mMoving) return;
    const width = this.pageWidth();
    const way = x - this.mMoving.x;
    const least = this.mPage === LAST ? 0 : -width;
    const most = this.mPage === 0 ? 0 : width;
    this.mMoving.offset = Math.min(Math.max(way, least), most) - this.mPage * width;
    translate(this.strip, this.mMoving.offset, 0);
  }

  onEnd({ x, dx }: DragEnd): void {
    if (!this.mMoving) return;
    const width = this.pageWidth();
    const page = Math.min(Math.max(this.mPage + turn(dx, x - this.mMoving.x, width), 0), LAST);
    const seconds = (TURN * Math.abs(-page * width - this.mMoving.offset)) / (width || 1);
    this.scroll(page, seconds, () => {
      this.mMoving = undefined;
      this.turnIn(REST);
    });
  }

  override resize(): void {
    const { element, frame } = this;
    const [width, height] = [element.offsetWidth, element.offsetHeight - this.footer.offsetHeight];
    const field = this.images.get('field');
    if (field?.naturalWidth) {
      this.scenery.style.height = `${(field.naturalHeight * width) / field.naturalWidth}px`;
    }
    const picture = this.images.get('frame');
    if (picture?.naturalWidth) {
      const room = { width: 0.95 * width, height: 0.9 * height };
      const scale = Math.min(room.width / picture.naturalWidth, room.height / picture.naturalHeight);
      const size = { width: picture.naturalWidth * scale, height: picture.naturalHeight * scale };
      place(frame, size, {
        left: (room.width - size.width) / 2 + 0.025 * width,
        top: (room.height - size.height) / 2 + 0.1 * height,
      });
      const insets = [0.07 * size.height, 0.115 * size.width, 0.13 * size.height, 0.14 * size.width];
      this.window.style.inset = insets.map((inset) => `${Math.trunc(inset)}px`).join(' ');
      place(this.character, scaled(this.images.get('ch0'), scale));
      place(this.ribbon, scaled(this.images.get('ribbon'), scale));
    }
    this.logo.style.top = `${-this.logo.offsetHeight}px`;
    if (!this.mBusy) translate(removeTransition(this.strip), -this.mPage * this.pageWidth(), 0);
  }
}

interface Size {
  width: number;
  height: number;
}

/** Which way a drag turns the pages: its last move decides, else how far it went. */
function turn(last: number, way: number, width: number): -1 | 0 | 1 {
  if (Math.abs(last) > FLICK) return last > 0 ? -1 : 1;
  if (Math.abs(way) > width / 2) return way > 0 ? -1 : 1;
  return 0;
}

const scaled = (image: HTMLImageElement | undefined, scale: number): Size => ({
  width: (image?.naturalWidth ?? 0) * scale,
  height: (image?.naturalHeight ?? 0) * scale,
});

function place(
  element: HTMLElement,
  { width, height }: Size,
  at: { left?: number; top?: number } = {},
): void {
  const style = { width: `${width}px`, height: `${height}px` };
  Object.assign(element.style, style, at.left !== undefined && { left: `${at.left}px`, top: `${at.top}px` });
}
