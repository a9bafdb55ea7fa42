import { GC } from '../../core/gc.ts';
import { dict } from '../../core/strings.ts';
import type { Query } from '../../core/url.ts';
import { make } from '../../platform/dom.ts';
import { kik } from '../../platform/outside/kik.ts';
import { theGameConfigs } from '../../vod/caches/games.ts';
import type { GameConfig } from '../../vod/records.ts';
import { gc_fullscreen } from '../../widgets/layer.ts';
import { CONFIG, readConfig } from '../config.ts';
import { getStaticVars } from '../ui/screen/deviceSettings.ts';
import { endLoading } from './loadingScreen.ts';

/** Reads the game's configuration from the server. Without a response, the game uses its defaults. */
export function configure(
  query: Query,
  subscription: string | undefined,
  next: (game: GameConfig) => void,
): void {
  getStaticVars(({ debug, referrer }) => {
    CONFIG.debug = debug ? 1 : 0;
    if (referrer) GC.native.referrer = referrer;
  });
  theGameConfigs.get(
    'fyn',
    (game) => {
      Object.assign(CONFIG, readConfig(game, query, Boolean(kik()), subscription));
      if (CONFIG.theme) document.body.classList.add(CONFIG.theme);
      next(game);
    },
    () => next({}),
  );
}

/** Ends the startup with a message that the player needs another browser. */
export function refuseBrowser(): void {
  endLoading();
  const layer = make('div', 'centerChild', make('div', 'blackWarning', dict('errorBrowser')));
  gc_fullscreen.on(layer);
}
