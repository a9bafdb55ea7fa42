import { GC } from '../../core/gc.ts';
import { Utils } from '../../core/language.ts';
import { error as errorText, string, type TextKey } from '../../core/strings.ts';
import { safeUrl } from '../../platform/address.ts';
import { type Html, html } from '../../platform/markup.ts';
import { videoAds } from '../../platform/outside/ads.ts';
import { callExternal, PLAYER_TIMEOUT } from '../../platform/outside/callExternal.ts';
import { nativeCall } from '../../platform/outside/native.ts';
import { theDisplays } from '../../vod/caches/profiles.ts';
import { getWall } from '../../vod/user/offerWall.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';
import { busy } from '../../widgets/busy.ts';
import { CONFIG } from '../config.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { openPage } from '../ui/money/payElsewhere.ts';
import { openWindow } from '../ui/screen/openWindow.ts';
import { watchVideo } from './videos.ts';
import type { WalletView } from './walletView.ts';

/** The last tab of the wallet: other ways to get credits, and the payment history. */

const ACTIONS: Record<string, (view: WalletView) => void> = {
  superSonic: openWall,
  watchVideo,
  billToPhone: () => openWindow('/sa/FYN/ClodDale/forwardToZelv?appname=Wallet'),
  history(view) {
    view.close();
    location.hash = '#/trans';
  },
};

export const runAction = (view: WalletView, action: string): void => ACTIONS[action]?.(view);

/** Shows only what is available on this device. Phone bills have their own tab if a phone company takes part. */
export function otherWays(): Html {
  const inApp = Boolean(GC.native.ready);
  const button = (action: string, label: TextKey): Html =>
    html`<button class="button quiet" data-action="${action}">${string(label)}</button>`;
  return html`
    <div class="others">
      ${button('superSonic', 'buttonOffers')}
      ${(inApp ? CONFIG.video : videoAds()) && button('watchVideo', 'buttonWatchVideo')}
      ${!inApp && !CONFIG.carrier && button('billToPhone', 'buttonBillToPhone')}
      ${button('history', 'titleTrans')}
    </div>`;
}

/** Opens the offer wall, where partner companies give credits to players who try their products. */
function openWall(view: WalletView): void {
  const answered = busy(view);
  if (CONFIG.wall)
    return openWallInApp(
      answered(() => {}),
      answered((status) => smokeySimple(errorText('SS', Number(status) || 404))),
    );
  const showUnavailable = (): void => void Alert.start(string('titleError'), errorText('Wall', 404));
  getWall(
    User.instance,
    answered((wall) => {
      const address = safeUrl(wall);
      if (address) openPage(address);
      else showUnavailable();
    }),
    answered(showUnavailable),
  );
}

function openWallInApp(success: () => void, fail: (status?: unknown) => void): void {
  const call = nativeCall();
  const { userId } = theUser;
  theDisplays.get(userId, ({ sex }) => {
    const applicationUserGender = sex === 0 ? 'male' : sex === 1 ? 'female' : undefined;
    const player = { language: Utils.languageId(), applicationUserGender };
    if (!call) return fail();
    const wall = ['offerWall', theUser.get().zelvId, player];
    callExternal(
      (answered) => call(answered(success), answered(fail), 'Vod', 'ss', wall),
      fail,
      PLAYER_TIMEOUT,
    );
  });
}
