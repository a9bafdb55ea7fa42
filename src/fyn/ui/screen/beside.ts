import { make, remove } from '../../../platform/dom.ts';
import { onClick } from '../../../widgets/taps.ts';
import { mainArea, type Screen } from './screen.ts';

/** As in beside.css. */
const WIDE = '(min-width: 50rem)';

/**
 * A new place for a screen that a list leads to. In a wide window the list stands beside it, and stays as it is while
 * one entry follows another.
 */
export function besideList(List: typeof Screen<object>): HTMLElement {
  if (!matchMedia(WIDE).matches) return mainArea();
  const shown = document.querySelector<HTMLElement>('#main > .screen');
  const list = shown && List.of(shown) ? shown : List.on(mainArea()).element;
  list.classList.add('listBeside');
  while (list.nextElementSibling) remove(list.nextElementSibling);
  const place = make('div', 'screen entry');
  list.after(place);
  for (const row of list.querySelectorAll<HTMLElement>('[data-leads]')) mark(row);
  return place;
}

/** Makes a tap lead to an entry of a list. The row of the one that stands beside the list is marked. */
export function leadTo(address: string, row: HTMLElement, tapped = row): void {
  row.dataset.leads = address;
  mark(row);
  onClick(tapped, () => {
    location.hash = address;
  });
}

const mark = (row: HTMLElement): void => {
  row.ariaCurrent = row.dataset.leads === location.hash ? 'true' : null;
};
