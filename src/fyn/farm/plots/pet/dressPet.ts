/*
 * Puts the image of a costume on a pet's tile once the item is known. Expiry is checked when the
 * function is called.
 */
import { now } from '../../../../core/clock.ts';
import { make, remove } from '../../../../platform/dom.ts';
import type { Widget } from '../../../../platform/widget.ts';
import { theItem } from '../../../models/items.ts';
import type { Plot } from '../../../models/plots.ts';

/** Shows the costume that a pet wears, until it expires. */
export function dressPet(view: Widget, tile: Element, { occupant: { opinionItem } }: Plot): void {
  // The factor 1000 brings ex to the milliseconds of now(): 1700000000 becomes 1700000000000.
  if (!opinionItem || opinionItem.ex * 1000 < now()) return;
  const wear = view.whileAlive(({ itemImgUrl }: { itemImgUrl: string }) => {
    // Replaces an earlier costume, so repeated calls don't stack images.
    const before = tile.querySelector('.opinion');
    if (before) remove(before);
    tile.append(Object.assign(make('img', 'opinion'), { src: itemImgUrl, alt: '' }));
  });
  theItem.one(opinionItem.id, wear, () => {});
}
