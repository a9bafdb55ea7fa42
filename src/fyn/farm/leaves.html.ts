import { type Html, html } from '../../platform/markup.ts';
import { CONFIG } from '../config.ts';

/** What green turns to, as the rows of a colour matrix: it keeps its lights and shadows. */
const COLOURS = new Map<string | undefined, string>([
  ['winter', '0 .36 0 0 .68  0 .3 0 0 .75  0 .2 0 0 .84  0 0 0 1 0'],
  ['fall', '0 .94 0 0 .12  0 1.06 0 0 -.12  0 .75 0 0 -.24  0 0 0 1 0'],
]);

/**
 * Lays snow on whatever is green in a picture, or lets it turn yellow: the picture server knows no seasons. Green is what
 * has more green than red.
 */
export const leaves = (): Html | undefined => {
  const colours = COLOURS.get(CONFIG.theme);
  if (!colours) return undefined;
  return html`
    <svg class="leaves" aria-hidden="true">
      <filter id="leaves" color-interpolation-filters="sRGB">
        <feColorMatrix in="SourceGraphic" result="green" values="0 0 0 0 0  0 0 0 0 0  0 0 0 0 0  -9 9 0 0 -0.4" />
        <feColorMatrix in="SourceGraphic" result="turned" values="${colours}" />
        <feComposite in="turned" in2="green" operator="in" result="leaves" />
        <feMerge><feMergeNode in="SourceGraphic" /><feMergeNode in="leaves" /></feMerge>
      </filter>
    </svg>`;
};
