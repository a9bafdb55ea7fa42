import { now } from '../../core/clock.ts';
import { theCrons } from '../../core/cron.ts';
import { DAY } from '../../core/dates.ts';
import { Utils } from '../../core/language.ts';
import { string } from '../../core/strings.ts';
import { page, safeUrl } from '../../platform/address.ts';
import { addContent, make, partOf, partsOf } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { settings } from '../../platform/settings.ts';
import { isRecord } from '../../vod/merge.ts';
import { localStorage } from '../../vod/storage.ts';
import { onClick } from '../../widgets/taps.ts';
import { fyn } from '../fyn.ts';
import { getUrlPrefix } from '../host.ts';
import { fyn_dialog } from '../ui/dialogs/dialog.ts';
import { leaveGame } from '../ui/screen/leaving.ts';
import { isOccupied, whileThere } from '../ui/screen/opening.ts';
import './texts.ts';

const KEY = 'mewheistAd';
/** Milliseconds. A player who has not touched the game for this time is idle. */
const PAUSE = 2000;
const TOUCHES = ['pointerdown', 'pointermove', 'keydown', 'scroll'];

const silence = (days: number): void => void localStorage.setItem(KEY, { expiry: now() + days * DAY });

/** An ad for the developers' other game, at most once a day, or once a week if the player prefers that. */
class mewheistAd extends fyn_dialog {
  protected override create(): void {
    super.create();
    this.element.id = KEY;
    const spanish = Utils.languageId() === 'es';
    addContent(
      this.$body,
      html`<button class="banner" aria-label="${string('labelSisterGame')}">
            <img src="${getUrlPrefix()}/img/mewheist/banner${spanish ? 'Es' : 'En'}.png" alt=""></button>
          <label class="doNotShow"><input class="noAd" type="checkbox"> ${string('bodyDoNotShowMHBanner7Days')}</label>`,
    );
    onClick(partsOf(this.element, 'banner').banner, () => {
      const address = safeUrl(settings.sisterOffer[spanish ? 'es' : 'en']);
      this.close();
      if (address) leaveGame(() => page.go(address));
    });
    this.addCleanup(() => partOf(this.element, 'noAd', HTMLInputElement).checked && silence(7));
  }
}

/** Shows the ad when the player pauses on the farm. On other screens, it is postponed. */
export function showSisterGame(): void {
  const kept = localStorage.getItem(KEY);
  if (isRecord(kept) && Number(kept.expiry) > now()) return;
  atPause(
    whileThere(() => {
      if (!fyn.currentFarm || isOccupied()) return;
      silence(1);
      mewheistAd.on(make('div'), { title: string('labelSisterGame') });
    }),
  );
}

function atPause(callback: () => void): void {
  const paused = new AbortController();
  const wait = (): void => {
    theCrons.stop(KEY);
    theCrons.once(
      KEY,
      () => {
        paused.abort();
        callback();
      },
      PAUSE,
    );
  };
  for (const touch of TOUCHES) addEventListener(touch, wait, { capture: true, signal: paused.signal });
  wait();
}
