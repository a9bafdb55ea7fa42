/*
 * Shows the player's own photos as buttons, and lets one become the profile picture or be removed.
 * `OwnAlbum` reads the photos from a cache and draws them; a tap finds the photo in the drawn list
 * and opens `fyn_usePhoto`. After a successful change, that dialog raises `fyn.player` on the
 * window, which makes the album read and draw again.
 */
import { type Fail, isResponseLost } from '../../core/http.ts';
import { string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { image } from '../../platform/images.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Widget } from '../../platform/widget.ts';
import { theAlbums } from '../../vod/caches/people.ts';
import type { Photo } from '../../vod/records.ts';
import { delPhoto, photo, setPhoto } from '../../vod/user/profile.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { busyEvenIfClosed } from '../../widgets/busy.ts';
import { onClick } from '../../widgets/taps.ts';
import { retryButton } from '../ui/controls/buttons.ts';
import { emptyList } from '../ui/controls/emptyList.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import { onError } from '../ui/screen/failures.ts';
import { reloadProfile } from './reloadProfile.ts';
import './texts.ts';

/** Returns the address of a photo from an album. */
export const addressOf = (photoId: string, side: number): string =>
  photo(User.instance, { pic: 1, photoId }, side, side);

/** Shows one of the player's own photos, with a note if it still awaits approval. */
const framed = ({ pid, pending }: Photo, side: number): Html => html`
  <span class="photo">
    <img src="${addressOf(pid, side)}" alt="">
    ${Boolean(pending) && html`<b class="pending">${string('labelPending')}</b>`}
  </span>`;

/** The player's own photos, newest first. A tap on a photo opens its options. */
export class OwnAlbum extends Widget {
  /**
   * The photos as drawn. Taps are matched to this list by `pid`, so it must be replaced together
   * with the buttons. Until the first answer it is empty and a tap opens nothing.
   */
  private photos: Photo[] = [];

  protected override create(): void {
    super.create();
    const { element } = this;
    // Error events of images do not bubble. Capturing them here covers every photo, including
    // those drawn later.
    this.listenNative(element, 'error', ({ target }) => showBlank(target), { capture: true });
    this.listen('fyn.player', (userId) => userId === theUser.userId && this.read(), window);
    onClick(element, (target) => {
      const pid = target.closest<HTMLElement>('[data-pid]')?.dataset.pid;
      const chosen = this.photos.find((one) => one.pid === pid);
      if (chosen) fyn_usePhoto.on(make('div'), { photo: chosen });
    });
    this.read();
  }

  /**
   * The order is reversed in a copy, because reversing in place would change the array that the
   * cache handed out. After a failure, a button that calls this method again takes the place of
   * the photos.
   */
  private read(): void {
    theAlbums.get(
      theUser.userId,
      this.whileAlive((photos) => this.draw(photos.toReversed())),
      this.whileAlive(() =>
        setContent(
          this.element,
          retryButton(() => this.read()),
        ),
      ),
    );
  }

  private draw(photos: Photo[]): void {
    this.photos = photos;
    const frames = photos.map(
      (one, i) =>
        html`<button data-pid="${one.pid}" aria-label="${string('labelPhoto', i + 1)}">${framed(one, 200)}</button>`,
    );
    setContent(this.element, photos.length ? html`${frames}` : emptyList(string('bodyNoPhotos'), 'div'));
  }
}

/** Shows the default avatar when a photo fails to load. */
export function showBlank(target: EventTarget | null): void {
  // The comparison with `blank` prevents an endless loop: if the default avatar fails too, its own
  // error event changes nothing.
  const blank = image('profile')?.src;
  if (target instanceof HTMLImageElement && blank && target.src !== blank) target.src = blank;
}

interface UsePhotoOptions extends DialogOptions {
  photo: Photo;
}

/** Makes a photo the player's profile picture, or removes it from the album. */
class fyn_usePhoto extends fyn_dialog<UsePhotoOptions> {
  protected override create(): void {
    super.create();
    this.element.id = 'pickPhoto';
    this.setTitle(string('titleYourPhoto'));
    this.$body.append(make('div', 'large', framed(this.options.photo, 500)));
    this.addButton({ id: 'use', text: string('buttonUse') });
    this.addButton({ id: 'remove', text: string('buttonRemove'), quiet: true });
  }

  /**
   * Using a photo is sent at once, but removing one needs a confirmation first.
   */
  protected override onAction(id: string): void {
    const { pid } = this.options.photo;
    if (id === 'use') this.change((...callbacks) => setPhoto(User.instance, pid, ...callbacks));
    else {
      confirm({ body: string('msgDeletePhoto') }, () =>
        this.change((...callbacks) => delPhoto(User.instance, pid, ...callbacks)),
      );
    }
  }

  /**
   * Setting and deleting share these two outcomes: `ask` starts the request and passes the
   * callbacks on.
   */
  private change(ask: (success: () => void, fail: Fail) => void): void {
    // Read before the request, so that the event names the player who asked, even if `theUser` is
    // different by the time of the answer.
    const { userId } = theUser;
    const answered = busyEvenIfClosed(this);
    ask(
      answered(() => {
        this.close();
        raise(window, 'fyn.player', userId);
      }),
      answered((status, error) => {
        onError('Photo')(status, error);
        // The change may have been saved although the response was lost.
        if (!isResponseLost(error)) return;
        // The photo on display may be out of date now, so the dialog closes and the profile is
        // loaded again. After other failures it stays open for another try.
        this.close();
        reloadProfile(userId);
      }),
    );
  }
}
