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

export function stepBack(above: string): void {
  if (history.length > 1) history.back();
  else location.replace(above);
}
