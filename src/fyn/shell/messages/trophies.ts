import { raise } from '../../../platform/events.ts';
import { theUser } from '../../../vod/users.ts';

/** The player's trophies have changed: whoever shows or keeps them reads them anew. */
export const clearTrophyCache = (): void => raise(window, 'fyn.trophies', theUser.userId);
