import type { Fail, Ok } from '../../core/http.ts';
import { api } from '../http.ts';
import type { User } from './user.ts';

/** Fetches whether the player is a forum moderator. The game needs this when it starts. */
export const forumMod = (me: User, success: Ok<boolean>, fail: Fail): void =>
  void me.get(api`/forums/mods/${me.userId}`, success, fail);
