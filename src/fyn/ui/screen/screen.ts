import { type Content, make, setContent } from '../../../platform/dom.ts';
import { createImage } from '../../../platform/images.ts';
import { Widget } from '../../../platform/widget.ts';
import { withPictures } from '../../pictures.ts';
import { coverIfSlow, endPageTransition } from './slowScreens.ts';
import { type TitleOptions, updateCurrentView } from './title.ts';

/**
 * Base class of all screens in the main area. A screen exists until another one replaces it; its timers, listeners and
 * callbacks end with it. It shows a loading panel until it is drawn.
 *
 *     export class StoreView extends Screen {
 *       protected override create(): void {
 *         super.create();
 *         this.setTitle(string('labelStore'));
 *         theStore.get(this.whileAlive((offers) => this.draw(store(offers))), onError('store'));
 *       }
 *     }
 *     export const showStore = (): void => void StoreView.on(mainArea());
 */
export class Screen<O extends object = object> extends Widget<O> {
  protected override create(): void {
    super.create();
    setContent(this.element, waitPanel());
  }

  /** Replaces the content of the screen. */
  protected draw(...content: Content[]): void {
    setContent(this.element, ...content);
    endPageTransition();
  }

  protected setTitle(title: string, options?: TitleOptions): void {
    updateCurrentView(title, options);
  }

  /** Loads a group of pictures that the game does not load at startup. */
  protected withPictures(group: string, callback: () => void): void {
    withPictures(group, this.whileAlive(callback));
  }
}

/** The element with the loading panel of the screen that opens now. */
let awaited: HTMLElement | undefined;

/** Creates the element for a new screen, and removes the previous screen. */
export function mainArea(): HTMLElement {
  const element = awaited ?? newScreen();
  awaited = undefined;
  // Shows the background of the screen before anything else is drawn.
  element.dataset.screen = location.hash.split('/')[1] ?? '';
  const main = document.getElementById('main') ?? document.body;
  setContent(main, element);
  return element;
}

function newScreen(): HTMLElement {
  // The previous screen may not have been drawn yet.
  endPageTransition();
  const element = make('div', 'screen');
  coverIfSlow(element);
  return element;
}

/**
 * Opens a screen in the element that has shown its loading panel. `whileThere` does not count this as a change of
 * screen, so dialogs that the player has tapped meanwhile still open.
 */
export function openInLoadingElement<T>(place: HTMLElement, open: () => T): T {
  awaited = place;
  try {
    return open();
  } finally {
    awaited = undefined;
  }
}

/** Creates the panel that is shown while a screen loads. */
export function waitPanel(): HTMLElement {
  const picture = createImage('turnipLoading');
  // Loads lazily, as most waits end before the picture would be visible.
  picture.loading = 'lazy';
  const panel = make('div', 'flexBoxH vcenter', picture);
  panel.id = 'wait';
  panel.role = 'status';
  return panel;
}
