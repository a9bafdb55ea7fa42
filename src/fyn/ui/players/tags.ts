import { string } from '../../../core/strings.ts';
import { names } from '../../../vod/user/profile.ts';
import { User } from '../../../vod/user/user.ts';
import { showItemInfo, showUserProfile } from '../../doors.ts';
import { picture } from '../../pictures.ts';
import { showNotification } from '../dialogs/notification.ts';
import { smokeySimple } from '../dialogs/toast.ts';
import { onError } from '../screen/failures.ts';
import { opening } from '../screen/opening.ts';

/** Opens what a tapped tag in a text names: a player, or an item. Tells whether there was one. */
export function clickableDisplay(target: Element): boolean {
  const tag = target.closest<HTMLElement>('.atTag, .hashTag');
  if (!tag) return false;
  const { userid, itemkey } = tag.dataset;
  if (userid) showUserProfile(userid);
  // No name ends as a sentence does: "Thank you, @Fern!"
  else if (tag.matches('.atTag')) findPlayer((tag.textContent ?? '').replace(/[.,:;!?]+$/, ''));
  // An item goes by its key alone: a number is none.
  else if (itemkey && Number.isNaN(Number(itemkey))) showItemInfo(itemkey);
  else smokeySimple(string('labelNotFound'));
  return true;
}

/** There is nobody to tell about. */
export const renderEmptyProfile = (): void =>
  void showNotification({ msg: 'bodyUserNotFound', images: [picture('unknowItem')] });

/** Opens the card of the player with a name, which may have an @ before it. `nobody` is called where there is none. */
export function findPlayer(text: string, nobody: () => void = renderEmptyProfile): void {
  const answered = opening();
  names(
    User.instance,
    text.trim().replace(/^@/, ''),
    answered((userId) => showUserProfile(userId)),
    answered((status, error) => (status === 404 ? nobody() : onError()(status, error))),
  );
}
