import { string } from '../../../../core/strings.ts';
import { make } from '../../../../platform/dom.ts';
import type { GameError, ItemId } from '../../../api/records.ts';
import { theAccount } from '../../../models/account.ts';
import type { PlotKey } from '../../../models/gameEvents.ts';
import { theItem } from '../../../models/items.ts';
import type { Plot } from '../../../models/plots.ts';
import { theConsumable } from '../../../models/social.ts';
import { fyn_qtySelector } from '../../../ui/dialogs/qtySelector.ts';
import { apiError, onError } from '../../../ui/screen/failures.ts';
import { opening } from '../../../ui/screen/opening.ts';
import type { ActionButton } from '../actions/actions.ts';
import { showMunching } from '../actions/effects.ts';
import { applyItem, donate, input, type OnResult, sendHelpers } from '../actions/operations.ts';
import { openPlotPicker, type Send, shortId } from './pickers.ts';
import { findSupplies, inBulk, type Supply } from './supplies.ts';

/** Lets the player choose what to use on a plot: feed, sprays, wands, helpers for the sanctuary, donations for pets. */

const TIME_MACHINE = 2591;

/** Lets the player choose an item for the action of a button. */
export function pickInput(key: PlotKey, button: ActionButton, done: OnResult = () => {}): void {
  const plot = theAccount.plot(key);
  if (!plot) return;
  const own = theAccount.known(plot.gamesId)?.relationship === 'self';
  const answered = opening();
  const open = answered((choices: Supply[]) =>
    openPlotPicker(
      {
        id: 'inputOptions',
        title: 'titleChooseItem',
        empty: 'bodyNothingToUse',
        hint: plot.itemId === TIME_MACHINE ? string('bodyTimeMachineHint') : undefined,
        isOver: () => !theAccount.plot(key)?.actions[button.action ?? 'input'],
      },
      fitting(plot, button, choices),
      (choice, send) => use(plot, button, choice, send),
      done,
    ),
  );
  const again = answered((error: GameError) => apiError(error, () => pickInput(key, button, done)));
  const known = (itemIds: readonly (ItemId | 'all')[]): void =>
    findSupplies({ itemIds, itemTypeName: button.itemTypeName, own }, open, again);
  usableItems(plot, button, known, answered(onError('plot')));
}

/**
 * Finds the items that an action accepts. The server has lists for most actions. Without one, feeding uses what the
 * occupant eats.
 */
function usableItems(
  plot: Plot,
  { btnId, action, actionParam }: ActionButton,
  callback: (ids: readonly (ItemId | 'all')[]) => void,
  fail: (error: GameError) => void,
): void {
  const own = theAccount.known(plot.gamesId)?.relationship === 'self';
  theConsumable.get((lists) => {
    const listed = lists[`${actionParam ?? action}_${own ? 'personal' : 'friend'}`];
    if (listed) callback(listed);
    else if (btnId === 'actionInput') theItem.getInputs(plot, callback, fail);
    else callback([]);
  }, fail);
}

function fitting({ actions, details }: Plot, { btnId }: ActionButton, choices: Supply[]): Supply[] {
  const times = Number(actions.fertilize);
  if (btnId === 'actionFertilize' && times > 1) return [...choices, ...inBulk(choices, times)];
  // These donations count by their sell price, so items that cannot be sold are useless.
  if (btnId === 'action_donate' && details.phase?.context === 'sellPrice') {
    return choices.filter(({ sellPrice }) => sellPrice);
  }
  return choices;
}

function use(plot: Plot, { btnId, action }: ActionButton, choice: Supply, send: Send): void {
  const item = { ...choice.source, itemId: shortId(choice), action };
  if (btnId === 'action_donate') return askHowMany(plot, choice, send);
  send((done) => {
    if (btnId === 'actionInput') input(plot, item, done);
    else if (btnId === 'actionSanctuaryDeploy')
      sendHelpers(plot, { ...item, quantity: inRoom(plot, choice) }, done);
    else {
      applyItem(plot, item, (result) => {
        if (result === 'succeeded' && btnId === 'actionExpedites') showMunching(plot);
        done(result);
      });
    }
  });
}

/**
 * Returns how many helpers to send at once: as many from the barn as the sanctuary has room for. Helpers from the store
 * are bought one at a time.
 */
function inRoom(plot: Plot, { source, count = 1 }: Supply): number | undefined {
  if (source.source !== 'inventory' || plot.isFriend) return undefined;
  const places = theItem.known(plot.itemId)?.inventorySize ?? count;
  return Math.max(Math.min(count, places - (plot.occupant.elves ?? 0)), 1);
}

function askHowMany(plot: Plot, choice: Supply, send: Send): void {
  const { itemId, itemDisplayName: title, count: own = 1, donationMax = own, sellPrice } = choice;
  const count = Math.min(own, donationMax);
  const options = { title, count, sellPrice, action: 'labelAction_donate' as const };
  const dialog = fyn_qtySelector.on(make('div'), options);
  dialog.chosen.addListener((quantity) => {
    dialog.close();
    send((done) => donate(plot, itemId, quantity, done));
  });
}
