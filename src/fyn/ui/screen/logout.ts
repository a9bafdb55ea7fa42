import { string } from '../../../core/strings.ts';
import { confirm } from '../dialogs/confirm.ts';

/** Signs the player out, after a confirmation. */
export function logout(before: () => void = () => {}): void {
  confirm({ title: string('titleLogoutWarning'), body: string('bodyLogoutWarning') }, () => {
    before();
    location.hash = '#/logout';
  });
}
