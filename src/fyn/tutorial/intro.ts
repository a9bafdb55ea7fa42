import { dict, string, type TextKey } from '../../core/strings.ts';
import { make, remove, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { gc_fullscreen } from '../../widgets/layer.ts';
import { onClick } from '../../widgets/taps.ts';
import { getUrlPrefix } from '../host.ts';
import { picture } from '../pictures.ts';
import './texts.ts';

const ID = 'tutorialWelcome';

interface Greeting {
  speaker: string;
  texts: readonly [TextKey, ...TextKey[]];
  /** Background picture behind the speaker. Without one, the farm is visible. */
  ground?: string;
}

const MASCOT: Greeting = { speaker: 'splashDov', texts: ['bodyIntroRuvarer'] };
const PORTAL: Greeting = {
  speaker: 'mike_melons',
  texts: ['tutorialWelcome1', 'tutorialWelcome2'],
  ground: '/img_ar/tutorial_intro_bg.jpg',
};

/** Greets a new player. A tap anywhere, or the Enter key, continues. */
export function showIntro(isPortal: boolean, done: () => void): void {
  if (document.getElementById(ID)) return;
  const { speaker, texts, ground } = isPortal ? PORTAL : MASCOT;
  const element = make('div', 'dialogContainer tutorialIntro');
  element.id = ID;
  const speech = make('div', 'speech');
  speech.role = 'status';
  const column = make('div', 'column', picture(speaker, 'mascot'));
  column.append(speech);
  if (ground) element.append(groundElement(`${getUrlPrefix()}${ground}`));
  element.append(column);
  let page = 0;
  const goOn = (): void => {
    const next = texts[++page];
    if (next) return setContent(speech, speechMarkup(next, false));
    remove(element);
    done();
  };
  setContent(speech, speechMarkup(texts[0], true));
  gc_fullscreen.on(element, { dismiss: goOn });
  onClick(element, goOn);
  // At first, the layer itself has the focus.
  element.addEventListener('keydown', ({ key, target }) => {
    if (key === 'Enter' && target === element) goOn();
  });
}

function groundElement(address: string): HTMLElement {
  const ground = make('div', 'ground');
  ground.style.backgroundImage = `url("${address}")`;
  return ground;
}

const speechMarkup = (text: TextKey, isFirst: boolean): Html => html`
  ${isFirst && html`<p class="subject">${dict('tutorialWelcome', picture('header_logo', 'logo'))}</p>`}
  <p>${string(text)}</p><button class="button">${string('clickContinue')}</button>`;
