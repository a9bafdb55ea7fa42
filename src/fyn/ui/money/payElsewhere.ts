import { string } from '../../../core/strings.ts';
import { openOutside } from '../../../platform/address.ts';
import { confirm } from '../dialogs/confirm.ts';
import { smokeySimple } from '../dialogs/toast.ts';

const DELAY = 3000;

/** Opens an external payment page, after the player has had time to read the notice. */
export function payElsewhere(address: string, opened = (): void => {}): void {
  smokeySimple(string('msgPaypalRedirect'));
  setTimeout(() => {
    opened();
    openPage(address);
  }, DELAY);
}

/** Opens a page in a new window. Browsers may block a window that no tap has opened; then a dialog asks for the tap. */
export function openPage(address: string): void {
  if (openOutside(address)) return;
  confirm({ body: string('msgPageReady'), yesString: 'buttonContinue' }, () => openPage(address));
}
