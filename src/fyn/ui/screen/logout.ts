import { string } from '../../../core/strings.ts';
import { confirm } from '../dialogs/confirm.ts';

/** Asks before the player leaves this device. */
export function logout(before: () => void = () => {}): void {
  confirm({ title: string('titleLogoutWarning'), body: string('bodyLogoutWarning') }, () => {
    before();
    location.hash = '#/logout';
  });
}
