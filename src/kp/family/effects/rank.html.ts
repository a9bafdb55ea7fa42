import { type Html, html } from '../../../platform/markup.ts';

const PLACES = [1, 2, 3, 4];
const SPARKLES = [1, 2, 3];

const picture = (name: string, classes = ''): Html =>
  html`<img class="${classes}" src="/gc/kp/static/images/${name}.png" alt="">`;

/** Default markup of a ranking, for games without their own: a row for each place, with a large first one. */
export const ranking = (): Html => html`
  <ol>
    ${PLACES.map(
      (place) => html`
        <li class="rank ${place === 1 && 'first'}">
          <div class="rankContainer">${picture(`rank${place}`)}</div>
          ${place === 1 && SPARKLES.map(() => picture('sparkle', 'sparkle'))}
          <div class="finalScore">
            <canvas></canvas>
            <div class="name"><span dir="auto"></span></div>
            <div class="point"></div>
          </div>
        </li>`,
    )}
  </ol>`;
