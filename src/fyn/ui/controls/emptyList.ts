import { make } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { picture } from '../../pictures.ts';

/** Stands in a list that has nothing yet: somebody waits there, and the words say for what. */
export const emptyList = (reason: string, tag: 'li' | 'div' = 'li'): HTMLElement =>
  make(tag, 'emptyList', html`${picture('lonelyfarmer')}<p>${reason}</p>`);
