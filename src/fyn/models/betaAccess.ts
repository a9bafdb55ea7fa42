import { MINUTE } from '../../core/dates.ts';
import { events } from '../api/endpoints/events.ts';
import { ResponseCache } from './responseCache.ts';

/** Features that the player can test before others. */
export const theBetaAccess = new ResponseCache(
  'betaAccess',
  5 * MINUTE,
  events.getBetaAccess,
  'session',
).init();
