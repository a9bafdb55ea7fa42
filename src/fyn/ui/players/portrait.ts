import { retryPicture } from '../../../core/connection.ts';
import { string } from '../../../core/strings.ts';
import { type DrawOptions, kp_portrait, type Painting } from '../../../kp/portrait.ts';
import { escapeUrl } from '../../../platform/address.ts';
import { addressOf } from '../../../platform/images.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { Widget } from '../../../platform/widget.ts';
import { theAlbums } from '../../../vod/caches/people.ts';
import { theDisplays } from '../../../vod/caches/profiles.ts';
import type { Photo } from '../../../vod/records.ts';
import { photo } from '../../../vod/user/profile.ts';
import { User } from '../../../vod/user/user.ts';
import { theUser } from '../../../vod/users.ts';
import { onClick, onHold } from '../../../widgets/taps.ts';
import type { GamesId } from '../../api/records.ts';
import { showUserProfile } from '../../doors.ts';
import { type FriendlyDisplay, getFriendlyDisplay, getFriendlyDisplays } from '../../models/blocks.ts';
import { getAssetImage } from '../../pictures.ts';

/**
 * The photo of a player. Hides the photos of blocked players, and marks the player's own while it waits for approval.
 */
export class fyn_portrait extends kp_portrait {
  protected override create(): void {
    super.create();
    this.listen('fyn.player', (changed) => this.onChange(changed), window);
  }

  override draw(picture: Painting | undefined, options?: DrawOptions): void {
    super.draw(picture, options);
    if (picture && picture === this.$photo && this.options.userId === theUser.userId) this.markPending();
  }

  protected override lookUp(userId: GamesId, found: (profile: FriendlyDisplay) => void): void {
    getFriendlyDisplay(userId, found);
  }

  protected override addressOf(profile: FriendlyDisplay): string {
    return photoOf(profile, this.options.size);
  }

  private onChange(userId: GamesId): void {
    if (userId === this.options.userId) this.setPlayer(userId);
  }

  /** Marks the player's new photo until it is approved. Until then, others do not see it. */
  private markPending(): void {
    const { userId } = theUser;
    theDisplays.get(
      userId,
      this.whileAlive(({ pic, photoId }) => {
        if (pic !== 1) return;
        const markIfPending = this.whileAlive((album: Photo[]) => {
          if (album.find(({ pid }) => pid === photoId)?.pending) this.draw(pendingBand, { clear: false });
        });
        theAlbums.get(userId, markIfPending, () => {});
      }),
    );
  }
}

/** Returns the URL of a player's photo, for code that can only use URLs. */
export function photoOf(profile: Partial<FriendlyDisplay> = {}, size: number): string {
  const blocked = profile.blocked && getAssetImage('BlockedProfilePic');
  return blocked || photo(User.instance, profile, size, size);
}

/** Covers the lower quarter of the photo with a label. */
function pendingBand(g: CanvasRenderingContext2D): void {
  const side = g.canvas.width;
  g.fillStyle = 'rgb(0 0 0 / 0.5)';
  g.fillRect(0, side * 0.75, side, side / 4);
  g.fillStyle = 'white';
  g.font = `${side * 0.16}px ${getComputedStyle(g.canvas).fontFamily}`;
  g.textAlign = 'center';
  g.textBaseline = 'middle';
  g.fillText(string('labelPending'), side / 2, side * 0.875, side);
}

/** The photo of another player, as an image element. A long list would need too many canvases for a phone. */
class fyn_face extends Widget<{ userId: GamesId }> {
  protected override create(): void {
    super.create();
    this.blank();
    const again = this.whileAlive(() => this.setPlayer(this.options.userId));
    this.listenNative(this.element, 'error', () => {
      this.blank();
      retryPicture(this, again);
    });
    this.listen(
      'fyn.player',
      (changed) => changed === this.options.userId && this.setPlayer(changed),
      window,
    );
  }

  setPlayer(userId: GamesId): void {
    getFriendlyDisplay(
      userId,
      this.whileAlive((profile) => this.show(photoOf(profile, kp_portrait.defaults.size), profile.display)),
    );
  }

  /** Shows the default picture while there is no photo. */
  private blank(): void {
    const address = addressOf('profile');
    if (address && !this.shows(address)) this.show(address);
  }

  private shows(address: string): boolean {
    return this.element.getAttribute('src') === address;
  }

  private show(address: string, name = this.element.getAttribute('alt') ?? ''): void {
    this.element.setAttribute('alt', name);
    if (!this.shows(address)) this.element.setAttribute('src', address);
  }
}

/** The player's own photo is a canvas, as it may need a label. */
const photoPlace = (userId: GamesId): Html =>
  userId === theUser.userId ? html`<canvas></canvas>` : html`<img class="portrait" alt="">`;

/**
 * Returns the markup of a player's picture, with optional content below it. A tap opens their profile, a long press
 * their farm. Call `showPortraits` when the markup is in the page.
 */
export const portraitOf = (userId: GamesId, more?: Html): Html =>
  html`<button class="player" data-userid="${userId}">${photoPlace(userId)}${more}</button>`;

/** Returns the same picture for use inside another control: it does not react to taps. */
export const faceOf = (userId: GamesId): Html =>
  html`<span class="player" data-userid="${userId}">${photoPlace(userId)}</span>`;

export function showPortraits(...places: Element[]): void {
  const faces = new Map<fyn_portrait | fyn_face, GamesId>();
  for (const button of places.flatMap((place) => [...place.querySelectorAll<HTMLElement>('.player')])) {
    const picture = button.querySelector<HTMLElement>('canvas, .portrait');
    const { userid: userId = '' } = button.dataset;
    if (!picture || fyn_portrait.of(picture) || fyn_face.of(picture)) continue;
    const isCanvas = picture.matches('canvas');
    faces.set(isCanvas ? fyn_portrait.on(picture) : fyn_face.on(picture, { userId }), userId);
    if (button.matches('button')) userProfilePicHandler(button, userId);
  }
  // Requests all players together.
  getFriendlyDisplays([...faces.values()], (people) => {
    for (const [face, userId] of faces) {
      face.setPlayer(userId);
      const button = face.element.closest('button');
      if (button && !button.textContent?.trim()) button.ariaLabel = people[userId]?.display ?? null;
    }
  });
}

/** Makes an element open the player's profile on a tap, and their farm on a long press. */
export function userProfilePicHandler(picture: Element, userId: GamesId): void {
  onClick(picture, (_, event) => {
    event.stopPropagation();
    showUserProfile(userId);
  });
  onHold(
    picture,
    () => {
      location.hash = `#/user/${escapeUrl(userId)}`;
    },
    () => picture.querySelector('canvas, .portrait') ?? picture,
  );
}
