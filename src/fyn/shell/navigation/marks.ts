import { theCrons } from '../../../core/cron.ts';
import { string } from '../../../core/strings.ts';

const SHAKE = 3000;

/** Says at a button of the lower bar that something waits behind it. It goes when the player looks. */
export function markMenu(id: string): void {
  const button = menuButton(id);
  if (!button || button.classList.contains('current')) return;
  mark(button, true);
  button.classList.add('shake');
  theCrons.stop(`shake ${id}`);
  theCrons.once(`shake ${id}`, () => button.classList.remove('shake'), SHAKE);
}

/** Says it for as long as it is so. */
export function setMark(id: string, waits: boolean): void {
  const button = menuButton(id);
  if (button) mark(button, waits);
}

/** A red dot on a button, and what it means for who cannot see it. */
export function mark(button: Element, waits: boolean): void {
  button.classList.toggle('new', waits);
  button.ariaDescription = waits ? string('labelSomethingNew') : null;
}

const menuButton = (id: string): Element | null =>
  document.querySelector(`#menuBar .buttonWrap[data-id="${id}"]`);
