import { string } from '../../../core/strings.ts';
import { usePhotoUrl } from '../../../vod/user/profile.ts';
import { User } from '../../../vod/user/user.ts';
import { CONFIG } from '../../config.ts';
import type { Plot } from '../../models/plots.ts';
import { confirm } from '../../ui/confirm.ts';
import { smokeySimple } from '../../ui/toast.ts';

/** Makes what stands on a plot the player's own photo. */
export function setProfilePicture({ land, occupant, itemImgUrl }: Plot): void {
  confirm({ title: string('labelSetProfileConfirm'), image: itemImgUrl }, () => {
    const state = occupant.state ? `_${occupant.state}` : '';
    const overlay = encodeURIComponent(`${occupant.icon}${state}`);
    const url = `${CONFIG.imgServer ?? ''}/fyn/${encodeURIComponent(land.icon)}/200/200/png?overlay=${overlay}`;
    usePhotoUrl(
      User.instance,
      url,
      () => smokeySimple(string('bodySetProfilePicSucc')),
      () => smokeySimple(string('bodyActionFailed')),
    );
  });
}
