import { error as errorText, string } from '../../core/strings.ts';
import { addContent, make } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { Alert } from '../../widgets/alert.ts';
import { busy, isBusy } from '../../widgets/busy.ts';
import { showWallet } from '../doors.ts';
import { theGuilds } from '../models/guilds.ts';
import { theItem } from '../models/items.ts';
import { theWallet } from '../models/wallet.ts';
import { fyn_motd } from '../ui/dialogs/motd.ts';
import { moneyMarkup } from '../ui/money/price.ts';
import './texts.ts';

/** What founding a team costs stands with this item. */
const CHARTER = 5277;
const USUAL_PRICE = 10;
const TOO_DEAR = 437;

/** Asks what the new team will be called, says what it costs, and founds it. */
class fyn_newguild extends fyn_motd {
  readonly price = make('p', 'price');

  protected override create(): void {
    super.create();
    this.$body.append(this.price);
  }
}

export function foundTeam(name = ''): void {
  theItem.all(
    [CHARTER],
    ([charter]) => open(name, charter?.vcPrice || USUAL_PRICE),
    () => open(name, USUAL_PRICE),
  );
}

function open(name: string, price: number): void {
  const dialog = fyn_newguild.on(make('div'), {
    title: 'titleGTeam',
    accept: 'buttonGCreate',
    text: 'textGName',
    name,
  });
  addContent(dialog.price, html`${string('labelFoundingPrice')} ${moneyMarkup('vc', price)}`);
  dialog.accepted.hear((text) => {
    if (!text) return void Alert.start('', errorText('GCreate', 406));
    if (isBusy(dialog)) return;
    const answered = busy(dialog);
    theGuilds.create(
      text,
      answered(() => {
        dialog.close();
        theWallet.refresh();
      }),
      answered((status: number) => {
        if (status === TOO_DEAR) showWallet({ message: string('bodyInsufficientVC') });
        else Alert.start('', errorText('GCreate', status));
      }),
    );
  });
}
