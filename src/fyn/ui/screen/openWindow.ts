import { escapeUrl } from '../../../platform/address.ts';
import { User } from '../../../vod/user/user.ts';

/**
 * Opens a page of the game's own site with the player signed in; with `system`, in the phone's own browser. Calls back
 * when the phone app reports that the player has closed it.
 */
export function openWindow(target: string, callback?: () => void, system = false): void {
  const noMenu = `${target.includes('?') ? '&' : '?'}noMenu=1`;
  const from = escapeUrl(target.includes('FYN') ? target + noMenu : target);
  const address = `${location.origin}/?app=fyn&apiKey=${User.instance.user?.apiKey ?? ''}&from=${from}`;
  const opened = window.open(address, system ? '_system' : '_blank', 'location=yes');
  if (callback) opened?.addEventListener('exit', callback);
}
