import { GC } from '../../../core/gc.ts';
import { string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { callExternal, PLAYER_TIMEOUT } from '../../../platform/outside/callExternal.ts';
import type { CameraRequest } from '../../../platform/outside/native.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { theAlbums } from '../../../vod/caches/people.ts';
import type { Profile } from '../../../vod/records.ts';
import { getWholePhoto } from '../../../vod/user/photoData.ts';
import { addPhoto } from '../../../vod/user/profile.ts';
import { User } from '../../../vod/user/user.ts';
import { theUser } from '../../../vod/users.ts';
import { showBusy } from '../../../widgets/busy.ts';
import { onClick } from '../../../widgets/taps.ts';
import { fyn_dialog } from '../dialogs/dialog.ts';
import { onError } from '../screen/failures.ts';

type Source = CameraRequest['source'];

const REQUEST = {
  correctOrientation: true,
  allowEdit: true,
  saveToAlbum: false,
  width: 500,
  height: 500,
  quality: 50,
};
/** Status for a file that is not a picture. */
const UNSUPPORTED = 415;

/** Asks for the source of the picture. */
class fyn_chooseCamera extends fyn_dialog {
  readonly done = new Signal<Source>();

  protected override create(): void {
    super.create();
    this.element.id = 'pickCam';
    this.setTitle(string('buttonUpload'));
    this.addButton({ id: 'camera', text: string('buttonCamera') });
    this.addButton({ id: 'album', text: string('buttonAlbum') });
  }

  protected override onAction(id: string): void {
    this.close();
    this.done.publish(id === 'camera' ? 'camera' : 'album');
  }
}

/** Makes a button upload a photo of the player: from the phone's camera or album, or from a file. */
export class fyn_uploader extends Widget {
  /** Fires when the player's new photo is uploaded. It still has to be approved. */
  readonly refresh = new Signal<Profile>();
  private readonly file = make('input');

  protected override create(): void {
    super.create();
    const { file, element } = this;
    Object.assign(file, { type: 'file', accept: 'image/*', hidden: true });
    element.after(file);
    this.addCleanup(() => file.remove());
    this.listenNative(file, 'change', () => {
      const [picture] = file.files ?? [];
      if (picture) this.onUpload(picture);
      // Allows the player to choose the same file again.
      file.value = '';
    });
    onClick(element, () => this.choose());
  }

  private choose(): void {
    const { camera } = GC.native;
    if (!GC.native.ready || !camera) return this.file.click();
    const taken = (picture?: string): void => this.onCamera(picture);
    const refused = (reason: unknown): void => this.onCameraFail(reason);
    const ask = (source: Source): void =>
      callExternal(
        (answered) => camera({ ...REQUEST, source }, answered(taken), answered(refused)),
        () => {},
        PLAYER_TIMEOUT,
      );
    fyn_chooseCamera.on(make('div')).done.addListener(ask);
  }

  private onCamera(picture?: string): void {
    if (!picture) return this.onCameraFail('Not supported');
    const bytes = Uint8Array.from(atob(picture), (sign) => sign.charCodeAt(0));
    this.onUpload(new Blob([bytes], { type: 'image/jpeg' }));
  }

  /** If the player has cancelled, there is no error to report. */
  private onCameraFail(reason: unknown): void {
    if (!String(reason).includes('cancel')) onError('Photo')(UNSUPPORTED);
  }

  private onUpload(picture: Blob): void {
    const settled = showBusy(this);
    const refused = (status: number): void => {
      settled();
      onError('Photo')(status);
    };
    getWholePhoto(
      picture,
      (data) => this.upload(data, settled),
      () => refused(UNSUPPORTED),
    );
  }

  /** Uploads the photo, even if the player has left the screen. */
  private upload(data: string, settled: () => void): void {
    const { userId } = theUser;
    addPhoto(
      User.instance,
      data,
      (profile) => {
        settled();
        raise(window, 'fyn.player', userId);
        this.refresh.publish(profile);
      },
      (status, error) => {
        settled();
        // After an error, the photo may still have arrived, so the album is loaded again.
        theAlbums.del(userId).save();
        onError('Photo')(status, error);
      },
    );
  }
}
