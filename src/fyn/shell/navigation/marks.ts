import { theCrons } from '../../../core/cron.ts';
import { string } from '../../../core/strings.ts';

const SHAKE = 3000;

/**
 * Marks a button of the menu bar if there is something new behind it, and shakes it. The current screen's button gets
 * no mark.
 */
export function markMenu(id: string): void {
  const button = menuButton(id);
  if (!button || button.classList.contains('current')) return;
  mark(button, true);
  button.classList.add('shake');
  theCrons.stop(`shake ${id}`);
  theCrons.once(`shake ${id}`, () => button.classList.remove('shake'), SHAKE);
}

/** Adds or removes the mark of a button in the menu bar. */
export function setMark(id: string, isNew: boolean): void {
  const button = menuButton(id);
  if (button) mark(button, isNew);
}

/** Adds or removes a red dot on a button, with a description for screen readers. */
export function mark(button: Element, isNew: boolean): void {
  button.classList.toggle('new', isNew);
  button.ariaDescription = isNew ? string('labelSomethingNew') : null;
}

const menuButton = (id: string): Element | null =>
  document.querySelector(`#menuBar .buttonWrap[data-id="${id}"]`);
