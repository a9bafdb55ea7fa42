/*
 * Looks up a player's profile and then shows a toast that joins their photo with the text `say`
 * builds from their display name.
 */
import { type Html, html } from '../../platform/markup.ts';
import { theDisplays } from '../../vod/caches/profiles.ts';
import { photo } from '../../vod/user/profile.ts';
import { User } from '../../vod/user/user.ts';
import type { GamesId } from '../api/records.ts';
import { smokey } from './toast.ts';

const SIZE = 100;

/** A toast about what another player has done, with their photo. */
export function smokeyPlayer(userId: GamesId, say: (name: string) => string | Html): void {
  // A profile without a display name passes an empty string to `say`, not undefined.
  theDisplays.get(userId, (profile) => {
    const picture = photo(User.instance, profile, SIZE, SIZE);
    smokey(
      html`<span class="toastPlayer"><img src="${picture}" alt=""><span>${say(profile.display ?? '')}</span></span>`,
    );
  });
}
