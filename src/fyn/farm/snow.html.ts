import { html } from '../../platform/markup.ts';

/**
 * Lays snow on whatever is green in a picture: the picture server knows no seasons. What has more green than red turns
 * to a cold white that keeps its lights and shadows.
 */
export const snow = html`
  <svg class="snow" aria-hidden="true">
    <filter id="snow" color-interpolation-filters="sRGB">
      <feColorMatrix in="SourceGraphic" result="green" values="0 0 0 0 0  0 0 0 0 0  0 0 0 0 0  -9 9 0 0 -0.4" />
      <feColorMatrix in="SourceGraphic" result="white" values="0 .36 0 0 .68  0 .3 0 0 .75  0 .2 0 0 .84  0 0 0 1 0" />
      <feComposite in="white" in2="green" operator="in" result="snow" />
      <feMerge><feMergeNode in="SourceGraphic" /><feMergeNode in="snow" /></feMerge>
    </filter>
  </svg>`;
