import { string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import type { FarmView } from './farmView.ts';

/** Shows an invitation to plant on one of the fields while the player's farm is empty. */
export function inviteToPlant(view: FarmView): void {
  view.element.querySelector('.invitation')?.remove();
  const plots = Object.values(view.farm?.sectors ?? {});
  if (!view.isOwn || plots.some(({ itemId }) => itemId)) return;
  const fields = plots.filter(({ actions, type }) => actions.plant?.store && type === 'dirtPlot');
  const [, , middle = fields[0]] = fields;
  if (middle) view.elementOf(middle)?.append(make('span', 'invitation', string('labelPlantHere')));
}
