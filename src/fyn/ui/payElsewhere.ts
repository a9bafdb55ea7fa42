import { string } from '../../core/strings.ts';
import { confirm } from './confirm.ts';
import { smokeySimple } from './toast.ts';

const DELAY = 3000;

/**
 * Opens the page where the player pays, once they have read that it comes. A browser may block a window that nobody has
 * tapped for: then the player taps.
 */
export function payElsewhere(address: string): void {
  smokeySimple(string('msgPaypalRedirect'));
  setTimeout(() => {
    if (!openPage(address))
      confirm({ body: string('msgPayElsewhere'), yesString: 'buttonContinue' }, () => openPage(address));
  }, DELAY);
}

/** Opens a page of an outside party, which learns nothing of the game's. Tells whether the browser has let it. */
export function openPage(address: string): boolean {
  const opened = window.open(address, '_blank');
  if (opened) opened.opener = null;
  return Boolean(opened);
}
