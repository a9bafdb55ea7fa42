import { User } from '../../vod/user/user.ts';

/**
 * Opens a page of the game's own site with the player signed in; with `system`, in the phone's own browser. Calls back
 * when the phone app reports that the player has closed it.
 */
export function openWindow(target: string, callback?: () => void, system = false): void {
  const start = `${location.origin}/?app=fyn&apiKey=${User.instance.user?.apiKey ?? ''}&from=`;
  const noMenu = (start + target).includes('FYN') ? `${target.includes('?') ? '&' : '?'}noMenu=1` : '';
  const address = start + encodeURIComponent(target + noMenu);
  const opened = window.open(address, system ? '_system' : '_blank', 'location=yes');
  if (callback) opened?.addEventListener('exit', callback);
}
