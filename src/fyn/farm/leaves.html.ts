import { type Html, html } from '../../platform/markup.ts';
import { CONFIG } from '../config.ts';

/** Seasonal colours that replace green, as the rows of a colour matrix. Light and shadow are kept. */
const COLOURS = new Map<string | undefined, string>([
  ['winter', '0 .36 0 0 .68  0 .3 0 0 .75  0 .2 0 0 .84  0 0 0 1 0'],
  ['fall', '0 .94 0 0 .12  0 1.06 0 0 -.12  0 .75 0 0 -.24  0 0 0 1 0'],
]);

/**
 * Draws an SVG filter that colours everything green white or yellow, because the image server has no seasonal pictures.
 * A pixel counts as green if it has more green than red.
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
