import { string } from '../../core/strings.ts';
import { failureText } from '../../kp/errors.ts';
import { theUser } from '../../vod/users.ts';
import { fyn } from '../fyn.ts';

/** Changes the player's password, which they have typed twice. Both callbacks get a message for the player. */
export function changePassword(
  [typed, again]: readonly [string, string],
  success: (text: string) => void,
  refuse: (text: string) => void,
): void {
  if (!typed || typed !== again) return refuse(failureText('Pass', 400));
  fyn.api.setPassword(
    theUser.userId,
    typed,
    () => success(string('msgUpdatedPass')),
    (error) => refuse(failureText('Pass', error.status ?? 0, error)),
  );
}
