import type { GamesId } from '../../../api/records.ts';
import { fyn } from '../../../fyn.ts';
import { notifyPlotLock, type PlotKey } from '../../../models/gameEvents.ts';

/**
 * Plots with a pending action, by the API object that sent it. A new session has a new object: responses to the
 * previous session never arrive.
 */
const locks = new WeakMap<object, Map<string, PlotKey>>();

const keyOf = ({ gamesId, plotType, s_crd }: PlotKey): string => [gamesId, plotType, s_crd].join();

const locked = (): Map<string, PlotKey> => {
  const known = locks.get(fyn.api) ?? new Map<string, PlotKey>();
  locks.set(fyn.api, known);
  return known;
};

/**
 * Locks a plot, so that only one action runs at a time. Returns the function that unlocks it; undefined if it is locked
 * already.
 */
export function lockPlot(plot: PlotKey): (() => void) | undefined {
  const mine = locked();
  const key = keyOf(plot);
  if (mine.has(key)) return undefined;
  mine.set(key, plot);
  notifyPlotLock(plot.gamesId);
  return () => {
    if (mine.delete(key)) notifyPlotLock(plot.gamesId);
  };
}

/** Returns the plots of a farm that have a pending action. */
export const lockedPlots = (userId: GamesId): PlotKey[] =>
  [...locked().values()].filter(({ gamesId }) => gamesId === userId);
