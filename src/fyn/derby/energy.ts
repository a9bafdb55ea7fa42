import type { Energy } from '../api/derbyRecords.ts';
import type { Seconds } from '../api/records.ts';

/** Playing cards costs energy, which recharges over time. */

export const FULL = 5;
/** Seconds to recharge one unit, if the server does not specify them. */
const DEFAULT_RECHARGE_TIME = 4;

interface Day {
  start: Seconds;
  duration: Seconds;
}

/**
 * Returns the energy at a given time. It recharges twice as fast in the "last light", after the planned duration of a
 * round.
 */
export function energyAt(
  time: Seconds,
  { level, time: updatedAt }: Energy,
  { start, duration }: Day,
  rate = 0,
): number {
  const from = Math.max(updatedAt, start);
  if (time <= from) return Math.min(level, FULL);
  const late = Math.max(time - Math.max(start + duration, from), 0);
  return Math.min(level + (time - from + late) / (rate || DEFAULT_RECHARGE_TIME), FULL);
}
