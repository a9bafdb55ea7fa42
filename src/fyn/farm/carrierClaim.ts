import { string } from '../../core/strings.ts';
import { escapeUrl } from '../../platform/address.ts';
import { localStorage } from '../../vod/storage.ts';
import { Alert } from '../../widgets/alert.ts';
import { hasDialog } from '../../widgets/layerStack.ts';
import { confirm } from '../ui/dialogs/confirm.ts';

/** Storage key of the token from a phone company's link. It is saved at startup. */
const TOKEN = 'rdr';

/**
 * Lets the player collect what they have paid for with their phone bill. Asks whenever a farm is loaded, until they
 * accept.
 */
export function carrierCheck(): void {
  const token = localStorage.getText(TOKEN);
  if (!token || hasDialog()) return;
  confirm({ title: string('titleCarrierClaim'), body: string('bodyCarrierClaim') }, () => {
    const page = window.open(`${location.origin}/sa/fyn/?rdr_token=${escapeUrl(token)}`, '_blank');
    if (!page) return void Alert.start('', string('bodyDisablePopup'));
    page.focus();
    localStorage.removeItem(TOKEN);
  });
}
