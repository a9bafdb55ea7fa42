import { string } from '../../../core/strings.ts';
import { names } from '../../../vod/user/profile.ts';
import { User } from '../../../vod/user/user.ts';
import { showItemInfo, showUserProfile } from '../../doors.ts';
import { picture } from '../../pictures.ts';
import { showNotification } from '../dialogs/notification.ts';
import { smokeySimple } from '../dialogs/toast.ts';
import { onError } from '../screen/failures.ts';
import { opening } from '../screen/opening.ts';

/** Opens the player or the item of a tapped tag. Returns whether the target was a tag. */
export function clickableDisplay(target: Element): boolean {
  const tag = target.closest<HTMLElement>('.atTag, .hashTag');
  if (!tag) return false;
  const { userid, itemkey } = tag.dataset;
  if (userid) showUserProfile(userid);
  // Removes the end of a sentence, as in "Thank you, @Fern!".
  else if (tag.matches('.atTag')) findPlayer((tag.textContent ?? '').replace(/[.,:;!?]+$/, ''));
  // Items are only found by their key, which is never a number.
  else if (itemkey && Number.isNaN(Number(itemkey))) showItemInfo(itemkey);
  else smokeySimple(string('labelNotFound'));
  return true;
}

/** Shows a notice that the player does not exist. */
export const renderEmptyProfile = (): void =>
  void showNotification({ msg: 'bodyUserNotFound', images: [picture('unknowItem')] });

/** Opens the profile of the player with the given name, with or without "@". `nobody` runs if there is none. */
export function findPlayer(text: string, nobody: () => void = renderEmptyProfile): void {
  const answered = opening();
  names(
    User.instance,
    text.trim().replace(/^@/, ''),
    answered((userId) => showUserProfile(userId)),
    answered((status, error) => (status === 404 ? nobody() : onError()(status, error))),
  );
}
