import { string } from '../../../core/strings.ts';
import { type Content, make } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { onClick } from '../../../widgets/taps.ts';

/** Creates the header of a screen, with a back button. `above` is the address of the parent screen. */
export function pageHead(above: string, ...about: Content[]): HTMLElement {
  const back = make('button', 'back', html`<i class="arrow"></i>`);
  back.id = 'backBtn';
  back.ariaLabel = string('labelBackBtn');
  onClick(back, () => stepBack(above));
  return make('header', 'pageHead', back, ...about);
}

/**
 * Goes back to the previous page of the game. If the player came from another site, opens the parent screen instead.
 */
export function stepBack(above = '#/'): void {
  // Older browsers also count the pages of other sites.
  const cameFromHere = 'navigation' in window ? navigation.canGoBack : history.length > 1;
  if (cameFromHere) history.back();
  else location.replace(above);
}
