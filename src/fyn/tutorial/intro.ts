import { dict, string } from '../../core/strings.ts';
import { make, remove, setContent } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { gc_fullscreen } from '../../widgets/layer.ts';
import { onClick } from '../../widgets/taps.ts';
import { picture } from '../pictures.ts';
import './texts.ts';

const ID = 'tutorialWelcome';

/** The mascot greets a newcomer. A tap anywhere goes on. */
export function showIntro(done: () => void): void {
  if (document.getElementById(ID)) return;
  const element = make('div', 'dialogContainer tutorialIntro');
  element.id = ID;
  setContent(
    element,
    html`<div class="column">
      ${picture('splashDov', 'mascot')}
      <div class="speech"><p class="subject">${dict('tutorialWelcome', picture('header_logo', 'logo'))}</p>
      <p>${string('bodyIntroRuvarer')}</p><button class="button">${string('clickContinue')}</button></div>
    </div>`,
  );
  gc_fullscreen.on(element);
  onClick(element, () => {
    remove(element);
    done();
  });
}
