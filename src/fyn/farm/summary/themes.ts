import { serverText, string } from '../../../core/strings.ts';
import { resources } from '../../../platform/images.ts';
import { theUser } from '../../../vod/users.ts';
import { busyEvenIfClosed, isBusy } from '../../../widgets/busy.ts';
import { showWallet } from '../../doors.ts';
import { fyn } from '../../fyn.ts';
import { theAccount } from '../../models/account.ts';
import { isVIP } from '../../models/membership.ts';
import { getAssetImage } from '../../pictures.ts';
import { chooseItem } from '../../ui/dialogs/chooseItem.ts';
import type { fyn_modal } from '../../ui/dialogs/modal.ts';
import { onError } from '../../ui/screen/failures.ts';

const SIGN = /^vipThemes_(\w+?)_farmSignSquare$/;

/** Lets the player choose a theme for the sign and the fence of their farm. Only VIP players can use it. */
export function selectTheme(summary: fyn_modal): void {
  const farm = theAccount.mine();
  const worn = (isVIP(farm) && farm?.vipTheme) || '';
  const themes = Object.keys(resources.images).flatMap((key) => SIGN.exec(key)?.[1] ?? []);
  const choices = ['', ...themes].map((theme, i) => ({
    itemId: i,
    theme,
    itemDisplayName: theme ? serverText(`labelTheme_${theme}`) : string('labelUsualLook'),
    itemImgUrl: getAssetImage(theme ? `vipThemes_${theme}_farmSignSquare` : 'farmSignSquare') ?? '',
    favorite: theme === worn,
  }));
  const options = {
    id: 'themeSelection',
    title: string('titleVipTheme'),
    choices,
    empty: '',
    onHold: null,
  };
  chooseItem(options, ({ theme }, layer) => {
    if (isBusy(layer) || theme === worn) return;
    if (!isVIP(farm)) {
      showWallet({ tab: 'subscription', message: string('bodyVipThemesAccess') });
      return;
    }
    const answered = busyEvenIfClosed(layer);
    const changed = (): void => {
      layer.close();
      summary.close();
      theAccount.expire(theUser.userId);
      fyn.currentFarm?.refresh();
    };
    fyn.api.setVipTheme(theme, answered(changed), answered(onError('Theme')));
  });
}
