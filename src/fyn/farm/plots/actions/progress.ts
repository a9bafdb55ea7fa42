/*
 * Turns a plot and its item into the label and amounts of a progress display, testing the possible
 * needs in a fixed order and returning the first that applies.
 */
import type { TextKey } from '../../../../core/strings.ts';
import type { Item } from '../../../models/items.ts';
import type { Plot } from '../../../models/plots.ts';

interface PlotProgress {
  show: boolean;
  label: TextKey | '';
  amount: number;
  required: number;
}

const NOTHING: PlotProgress = { show: false, label: '', amount: 0, required: 0 };

/** Returns how much the occupant of a plot has received of what it needs. */
export function getProgress({ occupant, state, status }: Plot, item?: Item): PlotProgress {
  if (!item || occupant.type === 'Pandemic') return NOTHING;
  const shown = (label: TextKey | '', amount = 0, required = 0): PlotProgress => ({
    show: true,
    label,
    amount,
    required,
  });
  const building = shown('labeProgressBuild', occupant.buildAmount, item.buildRequired);
  // Water and food are tested before the state, so an item with `waterRequired` 5 shows water even
  // while the state is 'build'. An item that needs both shows only water.
  if (item.waterRequired) return shown('labeProgressWater', occupant.waterAmount, item.waterRequired);
  if (item.foodRequired) return shown('labeProgressFood', occupant.foodAmount, item.foodRequired);
  if (state === 'build') return building;
  if (state === 'input') return shown('labeProgressInput', occupant.inputAmount, item.inputRequired);
  // An item without `buildRequired` still gets `show: true` here, but with an empty label and 0 of
  // 0.
  if (state === 'harvest' || status === 'harvest') return item.buildRequired ? building : shown('');
  if (occupant.elves !== undefined) return shown('', occupant.elves, item.inventorySize);
  return NOTHING;
}
