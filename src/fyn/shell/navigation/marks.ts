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

export function clearMark(id: string): void {
  menuButton(id)?.classList.remove('unread', 'shake');
}

/** A letter has come: the upper bar's button says so, and in a portal the one below. */
export function newMail(): void {
  document.getElementById('mailBtn')?.classList.add('new');
  markMenu('mail');
}

const menuButton = (id: string): Element | null =>
  document.querySelector(`#menuBar .buttonWrap[data-id="${id}"]`);
