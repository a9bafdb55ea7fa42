import { make, remove } from '../../../platform/dom.ts';
import { Widget } from '../../../platform/widget.ts';
import { showBusy } from '../../../widgets/busy.ts';

/** Whoever has heard nothing for so long may try again. */
const LONGEST = 10_000;

let opening: Opening | undefined;

/** Waits for anything new on the page. */
class Opening extends Widget {
  private readonly observer = new MutationObserver((records) => {
    if (records.some(({ addedNodes }) => addedNodes.length)) this.end();
  });

  protected override create(): void {
    super.create();
    showBusy(this);
    this.observer.observe(document.body, { childList: true });
    this.later(() => this.end(), LONGEST);
    addEventListener('hashchange', this.end);
    this.own(() => {
      opening = undefined;
      this.observer.disconnect();
      removeEventListener('hashchange', this.end);
    });
  }

  private readonly end = (): void => remove(this.element);
}

/**
 * Opens what a tap asks for, such as a dialog that needs an answer of the service first. The busy sign shows until
 * something appears: the dialog, a message, or another screen. Until then, further taps do not ask for it again.
 */
export function untilShown(open: () => void): void {
  if (opening) return;
  const before = document.body.lastElementChild;
  open();
  if (document.body.lastElementChild === before) opening = Opening.on(make('span'));
}

/** What a tap has asked for comes only while the player is still there: on that screen, with that dialog open. */
export function whileThere<A extends unknown[]>(callback: (...args: A) => void): (...args: A) => void {
  const { hash } = location;
  const layer = [...document.querySelectorAll('.modal-container, .dialogContainer')].at(-1);
  return (...args) => {
    if (location.hash === hash && layer?.isConnected !== false) callback(...args);
  };
}
