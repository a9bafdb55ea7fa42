import { MINUTE } from '../../core/dates.ts';
import { events } from '../api/endpoints/events.ts';
import { Answers } from './answers.ts';

/** Features that the player can test before others. */
export const theBetaAccess = new Answers('betaAccess', 5 * MINUTE, events.getBetaAccess, 'session').init();
