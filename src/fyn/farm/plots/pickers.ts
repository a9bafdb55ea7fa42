import { dict, string, type TextKey } from '../../../core/strings.ts';
import { html } from '../../../platform/markup.ts';
import { theAccount } from '../../models/account.ts';
import { theItem } from '../../models/items.ts';
import type { PlotKey } from '../../models/news.ts';
import type { Plot } from '../../models/plots.ts';
import { theConsumable } from '../../models/social.ts';
import { chooseItem } from '../../ui/chooseItem.ts';
import { confirm } from '../../ui/confirm.ts';
import { onError } from '../../ui/failures.ts';
import { price } from '../../ui/price.ts';
import type { ActionButton } from './actions.ts';
import { plantableOffers, plantableStacks, type Supply, supplies } from './choices.ts';
import { showContestPrizes } from './contestPrizes.ts';
import { apply, type Done, input, place } from './operations.ts';

/** Choosing what a plot is given: seeds and animals, feed, and everything that is applied to it. */

type Give = (choice: Supply, done: Done) => void;

export function plantFromBarn(plot: Plot, done: Done): void {
  plantableStacks(plot, (choices) =>
    offer(
      { id: 'plantItem', title: 'labelUseZedoItem', empty: 'bodyNothingToPlant' },
      choices,
      ({ itemId, source }, planted) => place(plot, itemId, source, planted),
      done,
    ),
  );
}

export function plantFromStore(plot: Plot, done: Done): void {
  plantableOffers(plot, (choices) =>
    offer(
      { id: 'plantItem', title: 'labelBuyItemFromStore', empty: 'bodyNothingToBuy' },
      choices,
      ({ itemId, source }, planted) => {
        const buy = (): void => place(plot, shortId(source.itemId ?? itemId), source, planted);
        if (plot.actions.startContest) showContestPrizes(itemId, buy);
        else buy();
      },
      done,
    ),
  );
}

/** Lets the player choose with what a plot is fed, filled, sprayed or sped up. */
export function pickInput(key: PlotKey, button: ActionButton, done: Done = () => {}): void {
  const plot = theAccount.plot(key);
  if (!plot) return;
  usableItems(plot, button, (itemIds) =>
    supplies(itemIds, (choices) =>
      offer(
        { id: 'inputOptions', title: 'titleChooseItem', empty: 'bodyNothingToUse' },
        choices,
        ({ itemId, source }, given) => {
          const item = { ...source, itemId: shortId(source.itemId ?? itemId), action: button.action };
          if (button.btnId === 'actionInput') input(plot, item, given);
          else apply(plot, item, given);
        },
        done,
      ),
    ),
  );
}

/** The service keeps lists of what serves an action. Where it has none, the occupant says what it takes. */
function usableItems(
  plot: Plot,
  { action, actionParam }: ActionButton,
  callback: (ids: number[]) => void,
): void {
  const own = theAccount.known(plot.gamesId)?.relationship === 'self';
  theConsumable.get((lists) => {
    const listed = lists[`${actionParam ?? action}_${own ? 'personal' : 'friend'}`];
    if (listed) callback(listed.filter((id) => id !== 'all'));
    else theItem.getInputs(plot, callback, onError('plot'));
  }, onError('plot'));
}

interface Offered {
  id: string;
  title: TextKey;
  empty: TextKey;
}

/** One thing is given at a time: the layer goes when it is chosen, and comes no more for a second tap. */
function offer({ id, title, empty }: Offered, choices: Supply[], give: Give, done: Done): void {
  chooseItem({ id, title: string(title), choices, empty: string(empty) }, (choice, layer) => {
    const go = (): void => {
      layer.close();
      give(choice, done);
    };
    const { cost } = choice;
    // Barn bucks are earned by farming: only what costs more is asked about.
    if (!cost || cost.payType === 'bb' || cost.payType === 'bbs') return go();
    confirm({ body: html`${dict('bodyCreditPurchaseConfirm', price(cost))}`, image: choice.itemImgUrl }, go);
  });
}

/** Sales have ids of their own, of which the service wants the part behind the first "_". */
const shortId = (id: number | string): string => String(id).replace(/^[^_]*_/, '');
