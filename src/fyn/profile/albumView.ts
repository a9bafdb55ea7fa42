import { string } from '../../core/strings.ts';
import { make, remove } from '../../platform/dom.ts';
import { imageAt } from '../../platform/images.ts';
import { theAlbums } from '../../vod/caches/people.ts';
import { theDisplays } from '../../vod/caches/profiles.ts';
import type { Photo, Profile } from '../../vod/records.ts';
import type { DragEnd, DragMove, DragStart } from '../../widgets/drag.ts';
import { turn, within } from '../../widgets/fling.ts';
import { removeTransition, slide, translate } from '../../widgets/gcss.ts';
import { type FullscreenOptions, gc_fullscreen } from '../../widgets/layer.ts';
import { onClick } from '../../widgets/taps.ts';
import type { GamesId } from '../api/records.ts';
import { onError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { addressOf, showBlank } from './album.ts';
import './texts.ts';

interface AlbumOptions extends FullscreenOptions {
  photos: readonly Photo[];
  /** Index of the photo that is shown first. */
  first: number;
}

const PHOTO = 500;
/** Positions of the frames: the visible one, and two on either side. */
const FRAMES = [-2, -1, 0, 1, 2];
/** Seconds for moving by a whole frame. */
const SLIDE = 0.5;
/** Pixels. If the finger's last move is longer, the next photo appears, no matter how far it has been dragged. */
const FLICK = 5;

type Direction = -1 | 0 | 1;

/** Shows a player's photos in an endless row. A tap closes them. */
class fyn_showAlbum extends gc_fullscreen<AlbumOptions> {
  private index = 0;
  private from: number | undefined;
  private sliding = false;
  /** Where to go next, if the player asks for another photo while one is still moving. */
  private next: Direction = 0;
  private readonly strip = make('div', 'scroller');

  protected override create(): void {
    super.create();
    const { element, strip, options } = this;
    element.id = 'album';
    element.ariaLabel = string('labelPhotos');
    element.tabIndex = -1;
    this.index = options.first;
    strip.append(...FRAMES.map((place) => this.frame(place)));
    element.append(strip);
    this.listen('gc.drag.start', (press) => this.onStart(press));
    this.listen('gc.drag.move', (move) => this.onMove(move));
    this.listen('gc.drag.end', (end) => this.onEnd(end));
    onClick(element, () => this.dismiss());
    this.listenNative(element, 'error', ({ target }) => showBlank(target), { capture: true });
    this.listenNative(element, 'keydown', ({ key }) => {
      if (key === 'ArrowLeft') this.slide(-1, 0);
      if (key === 'ArrowRight') this.slide(1, 0);
    });
    element.focus();
  }

  protected override dismiss(): void {
    remove(this.element);
  }

  /** Creates the frame for a position relative to the visible one. */
  private frame(place: number): HTMLElement {
    const { photos } = this.options;
    // The first photo follows the last one.
    const at = (this.index + place) % photos.length;
    return make('div', 'photoWrapper', imageAt(addressOf(photos.at(at)?.pid ?? '', PHOTO)));
  }

  private onStart(press: DragStart): void {
    press.handled = true;
    this.from = press.x;
  }

  private onMove({ x }: DragMove): void {
    if (this.from === undefined) return;
    // The current movement is finished first.
    if (this.sliding) this.from = x;
    else this.drag(x - this.from);
  }

  private drag(distance: number): void {
    const { width } = this;
    translate(removeTransition(this.strip), within(distance, -width, width), 0);
  }

  private onEnd({ x, dx }: DragEnd): void {
    if (this.from === undefined) return;
    const distance = x - this.from;
    this.from = undefined;
    this.slide(turn({ last: dx, flick: FLICK, distance, width: this.width }), distance);
  }

  private get width(): number {
    return this.strip.offsetWidth / FRAMES.length;
  }

  /** Moves another photo into view, or the same one back, from where the player has released it. */
  private slide(direction: Direction, distance: number): void {
    const { strip, width } = this;
    if (this.sliding) {
      this.next = direction;
      return;
    }
    this.sliding = true;
    const rest = Math.min(Math.abs(direction * width + distance) / width, 1);
    const arrived = this.whileAlive(() => {
      this.sliding = false;
      this.index += direction;
      // The other frames are reused, so that nothing flickers.
      if (direction > 0) strip.append(strip.firstElementChild ?? '');
      if (direction < 0) strip.prepend(strip.lastElementChild ?? '');
      if (direction)
        strip.children[direction > 0 ? FRAMES.length - 1 : 0]?.replaceWith(this.frame(2 * direction));
      const { next } = this;
      this.next = 0;
      if (next) this.slide(next, 0);
    });
    slide(strip, -direction * width, 0, SLIDE * rest, arrived);
  }
}

/** Shows the photos of a player, starting with a particular one. */
export function showAlbum(userId: GamesId, photoId?: string): void {
  const answered = opening();
  const open = (photos: readonly Photo[]): void => {
    const first = Math.max(
      photos.findIndex(({ pid }) => pid === photoId),
      0,
    );
    if (photos.length) fyn_showAlbum.on(make('div'), { photos, first });
  };
  // A player without an album may still have a profile picture.
  const openFace = answered(({ pic, photoId: pid }: Profile) =>
    open(pic === 1 && pid ? [{ pid, pending: 0 }] : []),
  );
  theAlbums.get(
    userId,
    (photos) => (photos.length ? answered(open)(photos) : theDisplays.get(userId, openFace)),
    answered(onError('Profile')),
  );
}
