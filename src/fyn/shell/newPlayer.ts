import { now } from '../../core/clock.ts';
import { DAY, date } from '../../core/dates.ts';
import { theUser } from '../../vod/users.ts';

/** Whether the player has signed up within the last week. */
export const isNewPlayer = (): boolean => now() - date(theUser.get().created).getTime() <= 7 * DAY;
