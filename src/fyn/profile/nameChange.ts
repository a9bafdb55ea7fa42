import { dict, string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { theUser } from '../../vod/users.ts';
import { fyn } from '../fyn.ts';
import { refreshWallet } from '../models/resync.ts';
import { fyn_motd, type MotdOptions } from '../ui/dialogs/motd.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { moneyMarkup } from '../ui/money/price.ts';
import { act } from '../ui/screen/act.ts';
import { onError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { lookAgain } from './lookAgain.ts';
import './texts.ts';

interface NameChangeOptions extends MotdOptions {
  /** In credits. */
  cost: number;
}

/** Asks for another name, and says what it costs. */
class fyn_nameChange extends fyn_motd<NameChangeOptions> {
  protected override create(): void {
    super.create();
    // Crop coins pay for it, too.
    const cost = moneyMarkup('credits', this.options.cost);
    this.$body.prepend(make('p', 'cost', dict('confirmChangeName', cost)));
  }
}

/** Lets the player buy another name. */
export function changeName(changed: () => void): void {
  const { userId } = theUser;
  const answered = opening();
  fyn.api.getDisplayNameHistory(
    userId,
    answered(({ item }) => {
      if (!item?.vcPrice) return;
      const dialog = fyn_nameChange.on(make('div'), {
        title: 'buttonChangeName',
        accept: 'labelOkay',
        text: 'labelNickname',
        cost: item.vcPrice,
      });
      dialog.accepted.hear((name) => {
        if (!name) return smokeySimple(string('labelNameEmpty'));
        act(dialog, (...answer) => fyn.api.setDisplayName(userId, name, ...answer), {
          context: 'Profile',
          done: () => {
            dialog.close();
            refreshWallet();
            lookAgain(userId);
            changed();
          },
        });
      });
    }),
    answered(onError('Profile')),
  );
}
