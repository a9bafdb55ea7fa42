import { string } from '../../../core/strings.ts';
import { partsOf } from '../../../platform/dom.ts';
import { image, loadImage } from '../../../platform/images.ts';
import { latest } from '../../../platform/latest.ts';
import { Signal } from '../../../platform/signal.ts';
import type { Profile } from '../../../vod/records.ts';
import { photo } from '../../../vod/user/profile.ts';
import { User } from '../../../vod/user/user.ts';
import { pressable } from '../../../widgets/pressable.ts';
import { gc_resize, type ResizeOptions } from '../../../widgets/resize.ts';
import { onClick } from '../../../widgets/taps.ts';
import '../lobby/texts.ts';

export interface SeatOptions extends ResizeOptions {
  /** The player in this seat; empty if it is free. */
  userId: string;
}

/** Pixels. */
const PHOTO_SIZE = 90;
/** Milliseconds. */
const FLASH_TIME = 2000;

/** A player's seat in a game's room, with photo and score. A free seat offers to invite a friend. */
export class kp_player<O extends SeatOptions = SeatOptions> extends gc_resize<O> {
  static override defaults: SeatOptions = { ...gc_resize.defaults, userId: '' };
  /** The seat was tapped while a player sits there. */
  readonly playerClick = new Signal<string>();
  /** The seat was tapped while it is free. */
  readonly playerAdd = new Signal();
  private readonly $photo = canvasOf(this.element);
  private readonly parts = partsOf(this.element, 'kp_name', 'kp_score', 'kp_ready');
  private $img: HTMLImageElement | undefined;
  private width = 0;
  private height = 0;
  /** Ensures that only the photo requested last is shown. */
  private readonly latestPhoto = latest();
  private endFlash = (): void => {};

  protected override create(): void {
    super.create();
    const { $photo } = this;
    this.addCleanup(pressable($photo));
    onClick($photo, () => {
      if (this.userId) this.playerClick.publish(this.userId);
      else this.playerAdd.publish();
    });
    this.listenSize(() => this.resize(), $photo);
    this.free();
  }

  get userId(): string {
    return this.options.userId;
  }

  /** The canvas has the full resolution of the screen. */
  override resize(): void {
    const { $photo } = this;
    this.width = $photo.clientWidth;
    this.height = $photo.clientHeight;
    $photo.width = this.width * devicePixelRatio;
    $photo.height = this.height * devicePixelRatio;
    this.drawPhoto();
  }

  free(): void {
    this.seat('', '', string('buttonInviteFriend'));
    this.show(image('invite'));
  }

  setPlayer(userId: string, profile: Profile): HTMLElement {
    const { display = string('unknown') } = profile;
    // Does not show the new player with the photo of the previous one.
    if (userId !== this.userId) this.show(image('profile'));
    this.seat(userId, display, display);
    this.setScore(0);
    return this.draw(photo(User.instance, profile, PHOTO_SIZE, PHOTO_SIZE));
  }

  /** Shows a picture once it is loaded. Until then, or if it is missing, the previous one stays. */
  draw(address: string): HTMLElement {
    const answered = this.latestPhoto();
    loadImage(address, this.whileAlive(answered((picture) => this.show(picture))));
    return this.element;
  }

  drawPhoto(): void {
    this.endFlash();
    const { $photo, $img } = this;
    $photo.getContext('2d')?.clearRect(0, 0, $photo.width, $photo.height);
    if ($img) this.overlay($img);
  }

  /** Draws over the photo, in the same size, starting at the given position. */
  overlay(picture: CanvasImageSource, x = 0, y = 0): void {
    const g = this.$photo.getContext('2d');
    g?.setTransform(devicePixelRatio, 0, 0, devicePixelRatio, 0, 0);
    g?.drawImage(picture, x, y, this.width, this.height);
  }

  /** Draws over the photo for a moment. */
  flash(picture: CanvasImageSource, x?: number, y?: number): void {
    this.drawPhoto();
    this.overlay(picture, x, y);
    this.endFlash = this.later(() => this.drawPhoto(), FLASH_TIME);
  }

  offline(): void {
    this.$photo.classList.add('offline');
  }

  online(): void {
    this.$photo.classList.remove('offline');
  }

  setScore(score: number): void {
    this.parts.kp_score.textContent = String(score);
  }

  addScore(points: number): void {
    this.setScore(this.getScore() + points);
  }

  /** Returns the score on display, or 0 if there is none. */
  getScore(): number {
    return Number.parseInt(this.parts.kp_score.textContent ?? '', 10) || 0;
  }

  ready(): void {
    this.parts.kp_ready.hidden = false;
  }

  unready(): void {
    this.parts.kp_ready.hidden = true;
  }

  private seat(userId: string, name: string, label: string): void {
    this.options.userId = userId;
    this.element.classList.toggle('free', !userId);
    this.$photo.ariaLabel = label;
    this.parts.kp_name.textContent = name;
    this.parts.kp_score.textContent = '';
    this.unready();
    this.online();
  }

  private show(picture: HTMLImageElement | undefined): void {
    this.latestPhoto();
    this.$img = picture;
    this.drawPhoto();
  }
}

function canvasOf(seat: HTMLElement): HTMLCanvasElement {
  const canvas = seat.querySelector('canvas');
  if (!canvas) throw new Error('A seat needs a canvas for the photo.');
  return canvas;
}
