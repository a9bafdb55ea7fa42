import { string, type TextKey } from '../../core/strings.ts';
import type { FarmAccount, PlotLock } from '../api/records.ts';
import { type Building, buildingOn } from '../landmarks.ts';
import { theItem } from '../models/items.ts';
import type { Plot } from '../models/plots.ts';
import { momentInWords } from '../ui/words/durations.ts';
import type { FarmView } from './farmView.ts';
import { getActions } from './plots/actions/actions.ts';
import { shownTime } from './tile.html.ts';

const BUILDING_NAMES: Partial<Record<Building, TextKey>> = {
  farmHand: 'labelFarmHand',
  zedo: 'labelMyZedo',
  bling: 'labelMyBlings',
};

/** Names a plot that is empty, or whose occupant is unknown. */
export function placeName(plot: Plot): string {
  const building = buildingOn(plot);
  return string((building && BUILDING_NAMES[building]) ?? (plot.itemId ? 'labelPlot' : 'labelEmptyPlot'));
}

/** Names a plot by its occupant or, if it is locked, by what unlocks it. */
export function occupantName(plot: Plot): string {
  const { itemId, plotLocked } = plot;
  if (plotLocked) return lockName(plotLocked);
  return theItem.known(itemId)?.itemDisplayName ?? placeName(plot);
}

function lockName({ level, fwb, rent1, bbs }: PlotLock): string {
  if (level) return string('bodyLevelUnlockPlot', level);
  const key = (fwb && 'labelUnlockWithFWB') || (rent1 && 'titlePlotRental') || (bbs && 'labelBarnBucks');
  return [string('labelLocked'), key && string(key)].filter(Boolean).join(': ');
}

/** Returns the accessible name of a plot: its occupant, and what it needs now or when it will need something. */
export function plotName(plot: Plot, relationship: FarmAccount['relationship']): string {
  const { primaryAction, secondaryAction } = getActions(plot, relationship);
  const { plotLocked, timeRemainTillAction: time } = plot;
  const needed = !plotLocked && (primaryAction ?? secondaryAction)?.label;
  const due = time && shownTime(plot) && string('labelReadyAt', momentInWords(time.endsAt));
  return [occupantName(plot), needed || due].filter(Boolean).join(': ');
}

/** Milliseconds until missing items are requested again. */
const AGAIN = 10_000;

/** Sets the accessible names of plots. Item names follow as soon as they are loaded. */
export function namePlots(view: FarmView, plots: Plot[]): void {
  let named = false;
  const name = view.whileAlive(() => {
    named = true;
    for (const plot of plots) {
      const element = view.elementOf(plot);
      if (element) element.ariaLabel = plotName(plot, view.farm?.relationship ?? 'stranger');
    }
  });
  const ask = view.whileAlive(() =>
    theItem.all([...new Set(plots.flatMap(({ itemId }) => itemId || []))], name, () =>
      setTimeout(ask, AGAIN),
    ),
  );
  ask();
  if (!named) name();
}
