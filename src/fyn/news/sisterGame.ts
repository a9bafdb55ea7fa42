import { now } from '../../core/clock.ts';
import { DAY } from '../../core/dates.ts';
import { Utils } from '../../core/language.ts';
import { string } from '../../core/strings.ts';
import { page, safeUrl } from '../../platform/address.ts';
import { addContent, make, partOf, partsOf } from '../../platform/dom.ts';
import { listen } from '../../platform/events.ts';
import { html } from '../../platform/markup.ts';
import { settings } from '../../platform/settings.ts';
import { isRecord } from '../../vod/merge.ts';
import { localStorage } from '../../vod/storage.ts';
import { theUser } from '../../vod/users.ts';
import { onClick } from '../../widgets/taps.ts';
import { fyn } from '../fyn.ts';
import { getUrlPrefix } from '../host.ts';
import { fyn_dialog } from '../ui/dialogs/dialog.ts';
import { leaveGame } from '../ui/screen/leaving.ts';
import { whenPlayerPauses } from '../ui/screen/opening.ts';
import './texts.ts';

const KEY = 'mewheistAd';
/** Milliseconds without input. An ad can wait longer than a reward. */
const PAUSE = 2000;

const silence = (days: number): void => void localStorage.setItem(KEY, { expiry: now() + days * DAY });

function isSilenced(): boolean {
  const kept = localStorage.getItem(KEY);
  return isRecord(kept) && Number(kept.expiry) > now();
}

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

/**
 * Shows the ad as soon as the player pauses on a farm, unless they have seen it today. On all other screens they may be
 * reading, writing or competing.
 */
export function showSisterGame(): void {
  const { userId } = theUser;
  const show = (): void => {
    // Another tab may have shown it in the meantime.
    if (isSilenced() || theUser.userId !== userId) return;
    if (!fyn.currentFarm) return waitForFarm();
    silence(1);
    mewheistAd.on(make('div'), { title: string('labelSisterGame') });
  };
  // The player needs time to look at the farm first.
  const wait = (): void => void setTimeout(whenPlayerPauses, PAUSE, show, PAUSE);
  const waitForFarm = (): void => {
    const stop = listen(window, 'fyn.farmDrawn', () => {
      stop();
      wait();
    });
  };
  wait();
}
