import type { GamesId } from '../../../api/records.ts';
import { fyn } from '../../../fyn.ts';
import { notifyPlotPending, type PlotKey } from '../../../models/gameEvents.ts';

/**
 * Plots with a pending action, by the API object that sent it. A new session has a new object: responses to the
 * previous session never arrive.
 */
const pendingBySession = new WeakMap<object, Map<string, PlotKey>>();

const keyOf = ({ gamesId, plotType, s_crd }: PlotKey): string => [gamesId, plotType, s_crd].join();

const pendingNow = (): Map<string, PlotKey> => {
  const known = pendingBySession.get(fyn.api) ?? new Map<string, PlotKey>();
  pendingBySession.set(fyn.api, known);
  return known;
};

/**
 * Marks a plot as pending, so that only one action runs at a time. Returns the function that ends this; undefined if an
 * action is pending already.
 */
export function markPending(plot: PlotKey): (() => void) | undefined {
  const mine = pendingNow();
  const key = keyOf(plot);
  if (mine.has(key)) return undefined;
  mine.set(key, plot);
  notifyPlotPending(plot.gamesId);
  return () => {
    if (mine.delete(key)) notifyPlotPending(plot.gamesId);
  };
}

/** Returns the plots of a farm that have a pending action. */
export const pendingPlots = (userId: GamesId): PlotKey[] =>
  [...pendingNow().values()].filter(({ gamesId }) => gamesId === userId);
