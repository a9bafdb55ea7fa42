import { string } from '../../../core/strings.ts';
import { openOutside } from '../../../platform/address.ts';
import { confirm } from '../dialogs/confirm.ts';
import { smokeySimple } from '../dialogs/toast.ts';

const DELAY = 3000;

/** Opens the page where the player pays, once they have read that it comes. */
export function payElsewhere(address: string, opened = (): void => {}): void {
  smokeySimple(string('msgPaypalRedirect'));
  setTimeout(() => {
    opened();
    openPage(address);
  }, DELAY);
}

/** A browser may block a window that nobody has tapped for: then the player taps. */
export function openPage(address: string): void {
  if (openOutside(address)) return;
  confirm({ body: string('msgPageReady'), yesString: 'buttonContinue' }, () => openPage(address));
}
