import { DAY } from './dates.ts';

/** How far this device's clock is behind the services', in milliseconds. */
let behind = 0;

/** The time now by the clock of the services, with which all their times are compared. */
export const now = (): number => Date.now() + behind;

/** When the services' day ends. */
export const endOfDay = (): number => (Math.floor(now() / DAY) + 1) * DAY;

/** Takes up the services' time. */
export function setClock(time: number): void {
  behind = time - Date.now();
}
