/*
 * Asks for a nickname in a dialog and saves it in the player's profile. The dialog closes when the
 * save succeeds; after an empty name or a failure it stays open, so the player can try again.
 */
import { string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { theDisplays, theProfiles } from '../../vod/caches/profiles.ts';
import { setProfile } from '../../vod/user/profile.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { busyEvenIfClosed } from '../../widgets/busy.ts';
import { fyn_motd } from '../ui/dialogs/motd.ts';
import { hideToast, smokeySimple } from '../ui/dialogs/toast.ts';
import { onError } from '../ui/screen/failures.ts';
import './texts.ts';

/** Lets a player without a name choose one. */
export function askName(): void {
  // Read once, so that the cache entries deleted later belong to the player who was asked.
  const { userId } = theUser;
  const dialog = fyn_motd.on(make('div'), {
    title: 'buttonChangeName',
    text: 'labelNickname',
    accept: 'labelOkay',
  });
  dialog.accepted.addListener((display) => {
    if (!display) return smokeySimple(string('labelNameEmpty'));
    const answered = busyEvenIfClosed(dialog, string('waitSetSetting'));
    const saved = (): void => {
      // Both caches may still hold the profile without its new name.
      for (const cache of [theProfiles, theDisplays]) cache.del(userId).save();
      hideToast();
      dialog.close();
    };
    setProfile(User.instance, { display }, answered(saved), answered(onError('Profile')));
  });
}
