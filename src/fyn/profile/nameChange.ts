import { dict, string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { theUser } from '../../vod/users.ts';
import { fyn } from '../fyn.ts';
import { refreshWallet } from '../models/resync.ts';
import type { Cost } from '../models/store.ts';
import { coinFor } from '../pictures.ts';
import { fyn_motd, type MotdOptions } from '../ui/dialogs/motd.ts';
import { hideToast, smokeySimple } from '../ui/dialogs/toast.ts';
import { buyAtConfirmedPrice, type FetchPrice, type TrackPurchase } from '../ui/money/buyAtConfirmedPrice.ts';
import { price } from '../ui/money/price.ts';
import { onError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import { reloadProfile } from './reloadProfile.ts';
import './texts.ts';

interface NameChangeOptions extends MotdOptions {
  cost: Cost;
}

/** Asks for a new name and shows its price. */
class fyn_nameChange extends fyn_motd<NameChangeOptions> {
  protected override create(): void {
    super.create();
    this.$body.prepend(make('p', 'cost', dict('confirmChangeName', price(this.options.cost))));
    // The price has moved the focused field down, on small screens behind the button.
    document.activeElement?.scrollIntoView({ block: 'nearest' });
  }
}

/** Loads the price of a new name. It is paid in crop coins if the player has enough of them. */
const readCost: FetchPrice = (success, fail) =>
  fyn.api.getDisplayNameHistory(
    theUser.userId,
    ({ history, item }) => {
      const amount = item?.vcPrice;
      const payType = coinFor(amount) === 'icon_crop_coin' ? 'fc' : 'vc';
      success(amount ? { payType, amount } : undefined, history.length);
    },
    fail,
  );

/** Lets the player buy a new name. */
export function changeName(changed: () => void): void {
  const { userId } = theUser;
  const answered = opening();
  readCost(
    answered((cost) => {
      if (!cost) return;
      const dialog = fyn_nameChange.on(make('div'), {
        title: 'buttonChangeName',
        accept: 'labelOkay',
        text: 'labelNickname',
        cost,
      });
      dialog.accepted.addListener((name) => {
        if (!name) return smokeySimple(string('labelNameEmpty'));
        const showResult = (): void => {
          dialog.close();
          reloadProfile(userId);
          changed();
        };
        const buy = (tracked: TrackPurchase): void =>
          sendChange(
            dialog,
            tracked((...callbacks) => fyn.api.setDisplayName(userId, name, ...callbacks)),
            {
              context: 'Profile',
              onSuccess: () => {
                hideToast();
                refreshWallet();
                showResult();
              },
              onLostResponse: showResult,
            },
          );
        buyAtConfirmedPrice(cost, { name: 'name', context: 'Profile', dialog, fetchPrice: readCost, buy });
      });
    }),
    answered(onError('Profile')),
  );
}
