import { make } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { picture } from '../../pictures.ts';

/** Creates the content of an empty list: a picture, and the reason why it is empty. */
export const emptyList = (reason: string, tag: 'li' | 'div' = 'li'): HTMLElement =>
  make(tag, 'emptyList', html`${picture('lonelyfarmer')}<p>${reason}</p>`);
