import { string } from '../../../core/strings.ts';
import { type Content, make } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { onClick } from '../../../widgets/taps.ts';

/** Says what a screen is about, with the way back. Whoever came by a link is led to the screen above it. */
export function pageHead(above: string, ...about: Content[]): HTMLElement {
  const back = make('button', 'back', html`<i class="arrow"></i>`);
  back.id = 'backBtn';
  back.ariaLabel = string('labelBackBtn');
  onClick(back, () => stepBack(above));
  return make('header', 'pageHead', back, ...about);
}

/** Back to where the player was in the game, or else to the screen above: a link from outside leads nobody out again. */
export function stepBack(above = '#/'): void {
  // Older browsers count the pages of others, too.
  const cameFromHere = 'navigation' in window ? navigation.canGoBack : history.length > 1;
  if (cameFromHere) history.back();
  else location.replace(above);
}
