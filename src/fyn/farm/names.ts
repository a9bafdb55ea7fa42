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

/** What a place is called where nothing stands there, or nobody knows what. */
export function placeName(plot: Plot): string {
  const building = buildingOn(plot);
  return string((building && BUILDING_NAMES[building]) ?? (plot.itemId ? 'labelPlot' : 'labelEmptyPlot'));
}

/** What a plot is called for who cannot see it: what stands there, or what would open it. */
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

/** The same, with what the plot needs, or when it will need something. */
export function plotName(plot: Plot, relationship: FarmAccount['relationship']): string {
  const { primaryAction, secondaryAction } = getActions(plot, relationship);
  const { plotLocked, timeRemainTillAction: time } = plot;
  const needed = !plotLocked && (primaryAction ?? secondaryAction)?.label;
  const due = time && shownTime(plot) && string('labelReadyAt', momentInWords(time.endsAt));
  return [occupantName(plot), needed || due].filter(Boolean).join(': ');
}

/** So much later the catalogue is asked again for what it did not tell. */
const AGAIN = 10_000;

/** Names plots on the farm, at first without what the catalogue has to tell. */
export function namePlots(view: FarmView, plots: Plot[]): void {
  let named = false;
  const name = view.whileHere(() => {
    named = true;
    for (const plot of plots) {
      const element = view.elementOf(plot);
      if (element) element.ariaLabel = plotName(plot, view.farm?.relationship ?? 'stranger');
    }
  });
  const ask = view.whileHere(() =>
    theItem.all([...new Set(plots.flatMap(({ itemId }) => itemId || []))], name, () =>
      setTimeout(ask, AGAIN),
    ),
  );
  ask();
  if (!named) name();
}
