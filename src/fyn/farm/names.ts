import { string } from '../../core/strings.ts';
import type { FarmAccount } from '../api/records.ts';
import { theItem } from '../models/items.ts';
import type { Plot } from '../models/plots.ts';
import type { FarmView } from './farmView.ts';
import { getActions } from './plots/actions/actions.ts';

/** What a plot is called for who cannot see it: what stands there, or what would open it. */
export function occupantName({ itemId, plotLocked }: Plot): string {
  if (plotLocked?.level) return string('bodyLevelUnlockPlot', plotLocked.level);
  if (plotLocked) return string('labelLocked');
  return theItem.known(itemId)?.itemDisplayName ?? string(itemId ? 'labelPlot' : 'labelEmptyPlot');
}

/** The same, with what the plot needs. */
export function plotName(plot: Plot, relationship: FarmAccount['relationship']): string {
  const { primaryAction, secondaryAction } = getActions(plot, relationship);
  const needed = !plot.plotLocked && (primaryAction ?? secondaryAction)?.label;
  return needed ? `${occupantName(plot)}: ${needed}` : occupantName(plot);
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
