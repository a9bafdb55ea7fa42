import { string } from '../../../../core/strings.ts';
import { escapeUrl } from '../../../../platform/address.ts';
import { raise } from '../../../../platform/events.ts';
import type { Widget } from '../../../../platform/widget.ts';
import { theAlbums } from '../../../../vod/caches/people.ts';
import { theDisplays, theProfiles } from '../../../../vod/caches/profiles.ts';
import { usePhotoUrl } from '../../../../vod/user/profile.ts';
import { User } from '../../../../vod/user/user.ts';
import { theUser } from '../../../../vod/users.ts';
import { busyEvenIfClosed } from '../../../../widgets/busy.ts';
import { CONFIG } from '../../../config.ts';
import type { Plot } from '../../../models/plots.ts';
import { confirm } from '../../../ui/dialogs/confirm.ts';
import { smokeySimple } from '../../../ui/dialogs/toast.ts';
import type { OnResult } from '../actions/operations.ts';

/** Makes the occupant of a plot the player's photo. `layer` is busy until the response arrives. */
export function setProfilePicture({ land, occupant, itemImgUrl }: Plot, done: OnResult, layer: Widget): void {
  confirm({ title: string('labelSetProfileConfirm'), image: itemImgUrl }, () => {
    const state = occupant.state ? `_${occupant.state}` : '';
    const overlay = escapeUrl(`${occupant.icon}${state}`);
    const url = `${CONFIG.imgServer ?? ''}/fyn/${escapeUrl(land.icon)}/200/200/png?overlay=${overlay}`;
    const { userId } = theUser;
    const changed = (): void => {
      for (const cache of [theProfiles, theDisplays, theAlbums]) cache.del(userId).save();
      raise(window, 'fyn.player', userId);
      smokeySimple(string('bodySetProfilePicSucc'));
      done('succeeded');
    };
    const answered = busyEvenIfClosed(layer);
    usePhotoUrl(
      User.instance,
      url,
      answered(changed),
      answered(() => smokeySimple(string('bodyActionFailed'))),
    );
  });
}
