import { type Content, make, setContent } from '../../../platform/dom.ts';
import { copyOf } from '../../../platform/images.ts';
import { Widget } from '../../../platform/widget.ts';
import { withPictures } from '../../pictures.ts';
import { endPageTransition } from './curtain.ts';
import { type TitleOptions, updateCurrentView } from './title.ts';

/**
 * What every screen of the main area shares. A screen lives until another one takes its place, and all that it has
 * begun ends with it. From its making until it draws, it says that it is on the way.
 *
 *     export class StoreView extends Screen {
 *       protected override create(): void {
 *         super.create();
 *         this.say(string('labelStore'));
 *         theStore.get(this.whileHere((offers) => this.draw(store(offers))), onError('store'));
 *       }
 *     }
 *     export const showStore = (): void => void StoreView.on(mainArea());
 */
export class Screen<O extends object = object> extends Widget<O> {
  protected override create(): void {
    super.create();
    setContent(this.element, waitPanel());
  }

  /** Puts the screen's content in place of what is there. */
  protected draw(...content: Content[]): void {
    setContent(this.element, ...content);
    endPageTransition();
  }

  protected say(title: string, options?: TitleOptions): void {
    updateCurrentView(title, options);
  }

  /** Loads a group of pictures that the start has left out. */
  protected withPictures(group: string, callback: () => void): void {
    withPictures(group, this.whileHere(callback));
  }
}

/** Where the player has waited for the screen that opens now. */
let awaited: HTMLElement | undefined;

/** A new place for a screen. The one before ends. */
export function mainArea(): HTMLElement {
  const element = awaited ?? make('div', 'screen');
  awaited = undefined;
  // The room's own ground is there before anything else.
  element.dataset.room = location.hash.split('/')[1] ?? '';
  const main = document.getElementById('main') ?? document.body;
  setContent(main, element);
  return element;
}

/**
 * Opens a screen in the place where the player has waited for it. They are where they were: what they have tapped
 * meanwhile still opens.
 */
export function openWhereAwaited<T>(place: HTMLElement, open: () => T): T {
  awaited = place;
  try {
    return open();
  } finally {
    awaited = undefined;
  }
}

/** Stands where a screen will be. */
export function waitPanel(): HTMLElement {
  const picture = copyOf('turnipLoading');
  // Most waits are over before it would be seen.
  picture.loading = 'lazy';
  const panel = make('div', 'flexBoxH vcenter', picture);
  panel.id = 'wait';
  panel.role = 'status';
  return panel;
}
