import { string } from '../../core/strings.ts';
import { escapeUrl } from '../../platform/address.ts';
import { localStorage } from '../../vod/storage.ts';
import { Alert } from '../../widgets/alert.ts';
import { hasDialog } from '../../widgets/onTop.ts';
import { confirm } from '../ui/dialogs/confirm.ts';

/** Where the start has put what a phone company's link has brought along. */
const TOKEN = 'rdr';

/** Offers what the player has paid with their phone bill, at each drawing of a farm until they have picked it up. */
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
