import { names } from '../../vod/user/profile.ts';
import { User } from '../../vod/user/user.ts';
import { showItemInfo, showUserProfile } from '../doors.ts';

/** Opens what a tapped tag in a player's text names. Tells whether there was one. */
export function clickableDisplay(target: EventTarget | null): boolean {
  const tag = target instanceof Element && target.closest<HTMLElement>('.atTag, .hashTag');
  if (!tag) return false;
  const { itemkey } = tag.dataset;
  if (itemkey) showItemInfo(itemkey);
  else {
    const name = tag.textContent?.trim().slice(1) ?? '';
    // A name that nobody has is just a word.
    names(
      User.instance,
      name,
      (userId) => showUserProfile(userId),
      () => {},
    );
  }
  return true;
}
