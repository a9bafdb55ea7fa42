import type { Energy } from '../api/derbyRecords.ts';
import type { Seconds } from '../api/records.ts';

/** What playing cards costs. It comes back by itself. */

export const FULL = 5;
/** How many seconds one unit takes, where the server does not say. */
const USUAL = 4;

interface Day {
  start: Seconds;
  duration: Seconds;
}

/** How much there is at a time. In the last light of a round, it comes twice as fast. */
export function energyAt(
  time: Seconds,
  { level, time: told }: Energy,
  { start, duration }: Day,
  rate = 0,
): number {
  const from = Math.max(told, start);
  if (time <= from) return Math.min(level, FULL);
  const late = Math.max(time - Math.max(start + duration, from), 0);
  return Math.min(level + (time - from + late) / (rate || USUAL), FULL);
}
