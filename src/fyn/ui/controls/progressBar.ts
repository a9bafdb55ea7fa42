import { type Html, html, type Piece } from '../../../platform/markup.ts';

/** Returns a progress bar with a text on it. */
export const progressBar = (percent: number, text: Piece, look = ''): Html => html`
  <span class="progressBar ${look}"><i style="--done: ${Math.min(Math.max(percent, 0), 100)}%"></i><b>${text}</b></span>`;
