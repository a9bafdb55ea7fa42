import type { GamesId } from '../../../api/records.ts';
import { fyn } from '../../../fyn.ts';
import { type PlotKey, tellWaiting } from '../../../models/news.ts';

/** Where something is under way, by the session that has begun it: an answer to an earlier one never comes. */
const locks = new WeakMap<object, Map<string, PlotKey>>();

const keyOf = ({ gamesId, plotType, s_crd }: PlotKey): string => [gamesId, plotType, s_crd].join();

const locked = (): Map<string, PlotKey> => {
  const known = locks.get(fyn.api) ?? new Map<string, PlotKey>();
  locks.set(fyn.api, known);
  return known;
};

/** One thing at a time happens on a plot. Gives the operation that frees it; nothing while another has it. */
export function lockPlot(plot: PlotKey): (() => void) | undefined {
  const mine = locked();
  const key = keyOf(plot);
  if (mine.has(key)) return undefined;
  mine.set(key, plot);
  tellWaiting(plot.gamesId);
  return () => {
    if (mine.delete(key)) tellWaiting(plot.gamesId);
  };
}

export const isLocked = (plot: PlotKey): boolean => locked().has(keyOf(plot));

/** Where something is under way on a farm. */
export const lockedPlots = (userId: GamesId): PlotKey[] =>
  [...locked().values()].filter(({ gamesId }) => gamesId === userId);
