import { type Fail, isResponseLost } from '../../core/http.ts';
import { error as errorText, string } from '../../core/strings.ts';
import { failureText } from '../../kp/errors.ts';
import { addContent, make } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { Alert } from '../../widgets/alert.ts';
import { busyEvenIfClosed } from '../../widgets/busy.ts';
import { showWallet } from '../doors.ts';
import { theGuilds } from '../models/guilds.ts';
import { theItem } from '../models/items.ts';
import { notifyOtherTabs } from '../models/otherTabs.ts';
import { resync } from '../models/resync.ts';
import { theWallet } from '../models/wallet.ts';
import { fyn_motd } from '../ui/dialogs/motd.ts';
import { moneyMarkup } from '../ui/money/price.ts';
import { opening } from '../ui/screen/opening.ts';
import './texts.ts';

/** The price of this item is the price of founding a team. */
const TEAM_PRICE_ITEM = 5277;
const USUAL_PRICE = 10;
const NOT_ENOUGH_CREDITS = 437;
const NAME_TAKEN = 409;

/** Asks for the name of the new team and shows what founding it costs. */
class fyn_newguild extends fyn_motd {
  readonly price = make('p', 'price');

  protected override create(): void {
    super.create();
    this.$body.append(this.price);
  }
}

export function showNewTeam(name = ''): void {
  const answered = opening();
  theItem.all(
    [TEAM_PRICE_ITEM],
    answered(([charter]) => open(name, charter?.vcPrice || USUAL_PRICE)),
    answered(() => open(name, USUAL_PRICE)),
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
  dialog.accepted.addListener((text) => {
    if (!text) return void Alert.start('', errorText('GCreate', 406));
    const answered = busyEvenIfClosed(dialog);
    const founded = (): void => {
      dialog.close();
      theWallet.refresh();
      notifyOtherTabs();
    };
    const failed: Fail = (status, error) => {
      if (status === NOT_ENOUGH_CREDITS) return void showWallet({ message: string('bodyInsufficientVC') });
      const refused = (): void => void Alert.start('', failureText('GCreate', status, error));
      if (status === NAME_TAKEN) return ifAlreadyFounded(text, founded, refused);
      if (!isResponseLost(error)) return refused();
      // The team may have been founded and paid for.
      dialog.close();
      Alert.start('', string('bodyMayHaveWorked'));
      theGuilds.findOwn();
      resync();
      notifyOtherTabs();
    };
    theGuilds.create(text, answered(founded), answered(failed));
  });
}

/** If the player's own team has this name, an earlier request has founded it and only the response was lost. */
function ifAlreadyFounded(name: string, mine: () => void, others: () => void): void {
  theGuilds.expireMembership();
  theGuilds.mine((team) => (team.name.toLowerCase() === name.toLowerCase() ? mine() : others()), others);
}
