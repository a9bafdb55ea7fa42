import { closedDoor, door } from '../platform/door.ts';
import type { Html } from '../platform/markup.ts';

/** The one place where a room opens another. Rooms that do not exist yet answer at once. */

export const showLanding = door(() => import('./tutorial/landing.ts'), 'showLanding');

export const createTutorial = closedDoor<() => void>();
/** Photos of players as the farm knows them. */
export const initExtensions = closedDoor<() => void>();
export const showSysInfo = closedDoor<(line: Html, id: string) => void>();
export const smokeySimple = closedDoor<(text: string) => void>();
export const setAmazonPushRegId = closedDoor<(id: string) => void>();
