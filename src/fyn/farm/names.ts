import { string } from '../../core/strings.ts';
import type { FarmAccount } from '../api/records.ts';
import { theItem } from '../models/items.ts';
import type { Plot } from '../models/plots.ts';
import { getActions } from './plots/actions.ts';

/** What a plot is called for who cannot see it: what stands there, and what it needs. */
export function plotName(plot: Plot, relationship: FarmAccount['relationship']): string {
  const { itemId, plotLocked } = plot;
  if (plotLocked?.level) return string('bodyLevelUnlockPlot', plotLocked.level);
  if (plotLocked) return string('labelLocked');
  const { primaryAction, secondaryAction } = getActions(plot, relationship);
  const known = theItem.known(itemId)?.itemDisplayName;
  const shown = known ?? string(itemId ? 'labelPlot' : 'labelEmptyPlot');
  const needed = (primaryAction ?? secondaryAction)?.label;
  return needed ? `${shown}: ${needed}` : shown;
}
