import { retryPicture } from '../core/connection.ts';
import { image, loadImage } from '../platform/images.ts';
import { latest, type Wrap } from '../platform/latest.ts';
import { theDisplays } from '../vod/caches/profiles.ts';
import type { Profile } from '../vod/records.ts';
import { photo } from '../vod/user/profile.ts';
import { User } from '../vod/user/user.ts';
import { gc_resize, type ResizeOptions } from '../widgets/resize.ts';

/** Content of a portrait: a picture, or a function that paints. */
export type Painting = HTMLImageElement | ((g: CanvasRenderingContext2D) => void);

export interface DrawOptions {
  /** False: paints over the existing content. */
  clear?: boolean;
  /** Size of the part to use, from the picture's upper left corner. */
  width?: number;
  height?: number;
  /** Keeps this corner in view instead of the middle. */
  topleft?: boolean;
  bottomright?: boolean;
}

export interface PortraitOptions extends ResizeOptions {
  userId?: string;
  /** Shows this profile's photo, without fetching the profile by id. */
  photo?: Profile;
  /** Shown until the photo is loaded, and if there is none. */
  profile?: Painting;
  /** Pixels. Side length of the photo to request. */
  size: number;
}

/** Photos that are still in memory. They prevent flicker in lists that are redrawn often. */
const photos = new Map<string, WeakRef<HTMLImageElement>>();

/** A player's photo, on a canvas that is always square and filled. */
export class kp_portrait<O extends PortraitOptions = PortraitOptions> extends gc_resize<O> {
  static override defaults = { ...gc_resize.defaults, size: 90 };
  /** Side length of the canvas, in device pixels. */
  photoSize = 0;
  $photo: Painting | undefined;
  /** Ensures that only the photo requested last is shown. */
  private readonly latestPhoto = latest();

  protected override create(): void {
    super.create();
    const { userId, photo, profile } = this.options;
    this.options.profile = profile ?? image('profile');
    this.element.classList.add('portrait');
    this.element.role = 'img';
    // Many portraits are created before they are in the page, or in a place that is shown later.
    this.listenSize(({ height }) => this.fit(height));
    this.addCleanup(() => {
      this.$photo = undefined;
    });
    this.resize();
    if (photo) this._set(photo);
    else this.setPlayer(userId);
  }

  get g(): CanvasRenderingContext2D | null {
    return this.canvas.getContext('2d');
  }

  private get canvas(): HTMLCanvasElement {
    if (this.element instanceof HTMLCanvasElement) return this.element;
    throw new Error('A portrait needs a canvas.');
  }

  override resize(): void {
    this.fit(this.element.clientHeight);
  }

  private fit(height: number): void {
    const size = Math.round(height * devicePixelRatio);
    if (size === this.photoSize) return;
    this.photoSize = size;
    this.canvas.width = this.canvas.height = size;
    this.draw(this.$photo ?? this.options.profile);
  }

  /** Shows another player, or the default picture if there is no id. */
  setPlayer(userId: string | undefined, done?: () => void): void {
    this.$photo = undefined;
    this.options.userId = userId;
    const latest = this.begin();
    this.draw(this.options.profile);
    if (userId)
      this.lookUp(
        userId,
        latest((profile) => this._set(profile, done)),
      );
  }

  /** Loads and shows the photo of a profile. */
  _set(profile: Profile, done?: () => void): void {
    const latest = this.begin();
    const address = this.addressOf(profile);
    const show = (picture: Painting | undefined): void => {
      this.$photo = picture;
      this.draw(picture);
    };
    const loaded = (picture: HTMLImageElement): void => {
      photos.set(address, new WeakRef(picture));
      show(picture);
      done?.();
    };
    this.element.ariaLabel = profile.display ?? null;
    const known = photos.get(address)?.deref();
    if (known) loaded(known);
    else
      loadImage(
        address,
        latest(loaded),
        latest(() => {
          show(this.options.profile);
          retryPicture(
            this,
            latest(() => this._set(profile, done)),
          );
        }),
      );
  }

  /** Draws the photo again, and removes everything that was painted over it. */
  reset(): void {
    if (this.$photo) this.draw(this.$photo);
  }

  draw(picture: Painting | undefined, options: DrawOptions = {}): void {
    const { g, photoSize, canvas } = this;
    if (!g || !picture) return;
    if (options.clear !== false) canvas.width = photoSize;
    if (typeof picture === 'function') return picture(g);
    const { width = picture.naturalWidth, height = picture.naturalHeight } = options;
    if (!width || !height) return;
    const place = cover(width, height, photoSize, options);
    g.drawImage(picture, 0, 0, width, height, ...place);
  }

  override _setOption<K extends keyof O>(key: K, value: O[K]): void {
    super._setOption(key, value);
    const { userId, photo } = this.options;
    if (key === 'userId') this.setPlayer(userId);
    else if (key === 'photo' && photo) this._set(photo);
    else if (key === 'profile' && !userId) this.setPlayer(undefined);
  }

  protected lookUp(userId: string, found: (profile: Profile) => void): void {
    theDisplays.get(userId, found);
  }

  protected addressOf(profile: Profile): string {
    return photo(User.instance, profile, this.options.size, this.options.size);
  }

  /**
   * Starts to load another photo. Returns a wrapper for its callbacks, which do nothing once the next one is requested.
   */
  private begin(): Wrap {
    const answered = this.latestPhoto();
    return (callback) => this.whileAlive(answered(callback));
  }
}

/** Returns the position and size at which a picture covers a square. */
export function cover(
  width: number,
  height: number,
  side: number,
  { topleft, bottomright }: DrawOptions = {},
): [x: number, y: number, width: number, height: number] {
  const wide = Math.floor((width * side) / height);
  const [w, h] = wide < side ? [side, Math.floor((height * side) / width)] : [wide, side];
  if (topleft) return [0, 0, w, h];
  if (bottomright) return [side - w, side - h, w, h];
  return [Math.floor((side - w) / 2), Math.floor((side - h) / 2), w, h];
}
