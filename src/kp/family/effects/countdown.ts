import { make } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { Fullscreen } from '../../../widgets/fullscreen.ts';
import { prefersReducedMotion } from '../../../widgets/gcss.ts';
import { overGame } from '../screen.ts';
import { brushOf } from './brush.ts';

export interface CountdownOptions {
  /** Covers the game with a layer, so that the player cannot use it until the end. */
  fullscreen: boolean;
  images: HTMLImageElement[];
  /** Milliseconds for each picture. */
  timeout: number;
}

/** The part of a picture to show, such as one frame of a strip. Default: the whole picture. */
interface Frame {
  offset?: number;
  width?: number;
  height?: number;
}

const POP_IN: Keyframe[] = [
  { opacity: 0, transform: 'scale(0.5)' },
  { opacity: 1, transform: 'scale(1.1)', offset: 0.7 },
  { opacity: 1, transform: 'none' },
];
const POP_TIME = 250;

/** Shows pictures one after the other on a canvas, such as the numbers before a game starts. */
export class kp_countdown extends Widget<CountdownOptions> {
  static override defaults: CountdownOptions = { fullscreen: true, images: [], timeout: 1000 };
  /** All pictures have been shown. */
  readonly finished = new Signal();
  private cancel = (): void => {};

  protected override create(): void {
    super.create();
    const { element, options } = this;
    if (options.fullscreen) {
      Object.assign(element.style, { position: 'absolute', inset: '0', margin: 'auto' });
      overGame(this);
    }
    element.style.visibility = 'hidden';
    if (options.images.length) this.flash(options.images);
  }

  /** Shows these pictures instead of the remaining ones. */
  flash(images: HTMLImageElement[], timeout = this.options.timeout, frame: Frame = {}): void {
    this.cancel();
    const [image, ...rest] = images;
    if (!image) return this.end();
    this.draw(image, frame);
    this.element.style.visibility = 'visible';
    if (!prefersReducedMotion()) this.element.animate(POP_IN, POP_TIME);
    this.cancel = this.later(() => this.flash(rest, timeout, frame), timeout);
  }

  /**
   * Draws a picture in the middle, and scales it down if it is too large. A picture that is not loaded leaves the
   * canvas empty.
   */
  draw(image: HTMLImageElement, frame: Frame = {}): void {
    const { offset = 0, width = image.naturalWidth, height = image.naturalHeight } = frame;
    const { clientWidth, clientHeight } = this.element;
    const brush = brushOf(this.element, clientWidth, clientHeight);
    if (!width || !height) return;
    brush.drawImage(image, offset, 0, width, height, ...placeIn(width, height, clientWidth, clientHeight));
  }

  private end(): void {
    this.element.style.visibility = 'hidden';
    this.finished.publish();
    if (this.options.fullscreen) this.destroy();
  }
}

/** Returns the position and size at which a whole picture fits into the middle of an area. It is never enlarged. */
export function placeIn(
  width: number,
  height: number,
  roomWidth: number,
  roomHeight: number,
): [x: number, y: number, width: number, height: number] {
  let [w, h] = [width, height];
  if (h > roomHeight) [w, h] = [Math.floor((width * roomHeight) / height), roomHeight];
  if (w > roomWidth) [w, h] = [roomWidth, Math.floor((height * roomWidth) / width)];
  return [Math.floor((roomWidth - w) / 2), Math.floor((roomHeight - h) / 2), w, h];
}

/** Counts down in the middle of the game, then continues. */
export function countDown(images: HTMLImageElement[], next: () => void): void {
  if (!images.length) return next();
  const width = Math.trunc(innerWidth * 0.8);
  const height = Math.trunc(Fullscreen.innerHeight() / 2);
  kp_countdown.on(Object.assign(make('canvas'), { width, height }), { images }).finished.addListener(next);
}
