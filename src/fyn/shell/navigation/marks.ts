import { theCrons } from '../../../core/cron.ts';

const SHAKE = 3000;

/** Says at a button of the lower bar that something waits behind it. It goes when the player looks. */
export function markMenu(id: string): void {
  const button = menuButton(id);
  if (!button || button.classList.contains('current')) return;
  button.classList.add('unread', 'shake');
  theCrons.stop(`shake ${id}`);
  theCrons.once(`shake ${id}`, () => button.classList.remove('shake'), SHAKE);
}

/** Says it for as long as it is so. */
export function setMark(id: string, waits: boolean): void {
  menuButton(id)?.classList.toggle('unread', waits);
}

const menuButton = (id: string): Element | null =>
  document.querySelector(`#menuBar .buttonWrap[data-id="${id}"]`);
