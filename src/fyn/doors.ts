import type { Html } from '../platform/markup.ts';
import { closedDoor, door } from './door.ts';

/** The one place where a room opens another. */

export const showLanding = door(() => import('./tutorial/landing.ts'), 'showLanding');

export const createTutorial = closedDoor<() => void>();
/** Photos of players as the farm knows them. */
export const initExtensions = closedDoor<() => void>();
export const showSysInfo = closedDoor<(line: Html, id: string) => void>();
export const smokeySimple = closedDoor<(text: string) => void>();
export const setAmazonPushRegId = closedDoor<(id: string) => void>();

/** Shows the next step of a tutorial, when one is due and nothing lies over the game. */
export const showTutorial = closedDoor<() => void>();
export const showWallet = closedDoor<(options?: { tab?: 'subscription'; message?: string }) => void>();
