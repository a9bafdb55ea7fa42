import { type Html, html } from '../../../platform/markup.ts';
import type { Profile } from '../../../vod/records.ts';
import { photo } from '../../../vod/user/profile.ts';
import { User } from '../../../vod/user/user.ts';
import type { GamesId } from '../../api/records.ts';

const SIZE = 100;

/** A player in small: a tap leads to their farm. */
export const portrait = (userId: GamesId, profile: Profile = {}, more?: Html): Html => html`
  <a class="helperBox" href="#/user/${userId}">
    <img src="${photo(User.instance, profile, SIZE, SIZE)}" alt="">
    <bdi>${profile.display}</bdi>${more}
  </a>`;
