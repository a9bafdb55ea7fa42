import { make, remove } from '../../../platform/dom.ts';
import { onClick } from '../../../widgets/taps.ts';
import { mainArea, type Screen } from './screen.ts';

/** The same breakpoint as in the style sheet of this file. */
const WIDE = '(min-width: 50rem)';

/**
 * Creates the element for a screen that a list opens. In a wide window, the list stays beside it and is not redrawn
 * when the player opens another entry.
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

/** Opens an entry of a list on tap. The row of the open entry is marked. */
export function openEntryOnTap(address: string, row: HTMLElement, tapped = row): void {
  row.dataset.leads = address;
  mark(row);
  onClick(tapped, () => {
    location.hash = address;
  });
}

const mark = (row: HTMLElement): void => {
  row.ariaCurrent = row.dataset.leads === location.hash ? 'true' : null;
};
