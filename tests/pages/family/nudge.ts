import { getAssetImage, getImageUrl } from '../../../src/fyn/pictures.ts';
import { kp_nudge } from '../../../src/kp/family/nudge/nudge.ts';
import { kp_resources } from '../../../src/kp/family/nudge/resources.ts';
import { kp_tutorial } from '../../../src/kp/family/nudge/tutorial.ts';
import { make } from '../../../src/platform/dom.ts';
import { html } from '../../../src/platform/markup.ts';
import { gc_button } from '../../../src/widgets/button.ts';

const pages = (): string[][] => [
  [getImageUrl({ icon: 'Corn' }), 'Sow', 'Tap an empty plot, and choose what shall grow there.'],
  [getAssetImage('cowWarning') ?? '', 'Water', 'A dry plot tells you with a drop. '.repeat(30)],
  [getAssetImage('icon_farm') ?? '', 'Harvest', 'What is ripe goes into your barn.'],
];

export const exhibits = {
  tutorial: () => {
    const markup = html`
      <h2 class="title">Tutorial</h2>
      <div class="contents"><div class="scroller">
        ${pages().map(([source, title, text]) => html`<section><img src="${source}" alt=""><h3>${title}</h3><p>${text}</p></section>`)}
      </div></div>
      <div class="pages"></div>
      <div class="footer"><button id="prev">Back</button><button id="next">Next</button></div>
      <button class="exit"></button>`;
    kp_tutorial.on(make('div', '', markup), {
      onPaintButton: (button, $icon, text) => void gc_button.on(button, { text, $icon }),
    });
  },
  nudge: () => {
    const button = [...document.querySelectorAll<HTMLElement>('.button')].find(
      (one) => one.textContent === 'nudge',
    );
    const present = button && kp_nudge.of(button);
    if (present) present.start();
    else if (button) kp_nudge.on(button);
  },
  'loaded pictures': () => kp_resources.on(make('div')),
};
