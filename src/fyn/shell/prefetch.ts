import type { User } from '../../kp/user.ts';
import { theGameConfigs } from '../../vod/caches/games.ts';
import { http } from '../../vod/http.ts';
import { carrierConfigs } from '../../vod/user/payments.ts';
import { openPackOf } from './gallery.ts';
import { prefetchStrings } from './loadStrings.ts';
import { prefetchFarm } from './player.ts';
import { APP } from './shell.ts';

const nothing = (): void => {};

/**
 * Sends requests whose responses the next steps of the startup need. On a slow connection, each step would otherwise
 * wait for its own request.
 */
export function prefetchStartData(user: User): void {
  http.prefetch(() => {
    carrierConfigs(user, nothing);
    theGameConfigs.get(APP, nothing, nothing);
    prefetchStrings(user);
  });
  if (user.loggedIn()) {
    import('../farm/farmView.ts').catch(nothing);
    prefetchFarm();
  } else {
    openPackOf('landing');
    import('../tutorial/landing.ts').catch(nothing);
  }
}
