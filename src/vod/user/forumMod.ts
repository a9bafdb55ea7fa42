import type { Fail, Ok } from '../../core/http.ts';
import { api } from '../http.ts';
import type { User } from './user.ts';

/** Whether the player keeps order in the forums, which the game asks at its start. */
export const forumMod = (me: User, success: Ok<boolean>, fail: Fail): void =>
  void me.get(api`/forums/mods/${me.userId}`, success, fail);
