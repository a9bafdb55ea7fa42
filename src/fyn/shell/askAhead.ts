import type { User } from '../../kp/user.ts';
import { theGameConfigs } from '../../vod/caches/games.ts';
import { http } from '../../vod/http.ts';
import { carrierConfigs } from '../../vod/user/payments.ts';
import { openPackOf } from './gallery.ts';
import { askForStrings } from './loadStrings.ts';
import { askForFarm } from './player.ts';
import { APP } from './shell.ts';

const nothing = (): void => {};

/**
 * Sends requests whose responses the next steps of the startup need. On a slow connection, each step would otherwise
 * wait for its own request.
 */
export function askAhead(user: User): void {
  http.ahead(() => {
    carrierConfigs(user, nothing);
    theGameConfigs.get(APP, nothing, nothing);
    askForStrings(user);
  });
  if (user.loggedIn()) {
    import('../farm/farmView.ts').catch(nothing);
    askForFarm();
  } else {
    openPackOf('landing');
    import('../tutorial/landing.ts').catch(nothing);
  }
}
