import { string, type TextKey } from '../../../../core/strings.ts';
import { setContent } from '../../../../platform/dom.ts';
import { type Html, html } from '../../../../platform/markup.ts';
import { theUser } from '../../../../vod/users.ts';
import { busy, isBusy } from '../../../../widgets/busy.ts';
import { onClick } from '../../../../widgets/taps.ts';
import type { GameError } from '../../../api/records.ts';
import { theAccount } from '../../../models/account.ts';
import type { PlotKey } from '../../../models/gameEvents.ts';
import { type Item, theItem } from '../../../models/items.ts';
import type { Plot } from '../../../models/plots.ts';
import { theRecentPurchase } from '../../../models/recent.ts';
import { theCompletedTrophies } from '../../../models/trophies.ts';
import { itemImage } from '../../../ui/controls/itemImage.ts';
import { chooseItem } from '../../../ui/dialogs/chooseItem.ts';
import { confirmPrice } from '../../../ui/money/confirmPrice.ts';
import { apiError } from '../../../ui/screen/failures.ts';
import { opening } from '../../../ui/screen/opening.ts';
import { buyPlantings, MORE_PLANTINGS } from '../../../ui/screen/replies.ts';
import { type OnResult, placeItem } from '../actions/operations.ts';
import { showContestPrizes } from '../contest/contestPrizes.ts';
import { plantableOffers, plantableStacks, type Supply } from './supplies.ts';

/** Lets the player choose what to put on an empty plot. */

/** If the store has more offers than this, the most recently bought ones come first. */
const MANY_OFFERS = 12;

export function plantFromBarn(plot: Plot, done: OnResult): void {
  const answered = opening();
  const open = answered((choices: Supply[]) =>
    openPlotPicker(
      {
        id: 'plantItem',
        title: 'labelUseZedoItem',
        empty: 'bodyNothingToPlant',
        hint: plantingsLeft(plot),
        isOver: () => isTaken(plot),
      },
      choices,
      ({ itemId, source }, send) => send((planted) => placeItem(plot, itemId, source, planted)),
      done,
    ),
  );
  const again = answered((error: GameError) => apiError(error, () => plantFromBarn(plot, done)));
  plantableStacks(plot, open, again);
}

export function plantFromStore(plot: Plot, done: OnResult): void {
  const contest = Boolean(plot.actions.startContest);
  const basket = plot.type === 'stockingPlot';
  const land = String(plot.land.id);
  const answered = opening();
  const open = answered((choices: Supply[], special: Supply[]) =>
    openPlotPicker(
      {
        id: 'plantItem',
        title: contest ? 'labelBuyContestItem' : 'labelBuyItemFromStore',
        empty: basket
          ? plot.actions.showGifts
            ? 'bodyBuyCollectHint'
            : 'bodyBuyCollectorNotStarted'
          : 'bodyNothingToBuy',
        hint: plantingsLeft(plot),
        terms: basket ? 'bodyRecycleCollector' : undefined,
        rules: contest ? ({ itemId }, go) => showContestPrizes(itemId, go) : undefined,
        isOver: () => isTaken(plot),
      },
      [
        ...special,
        ...(choices.length > MANY_OFFERS ? lastBoughtFirst(choices, theRecentPurchase.list(land)) : choices),
      ],
      (choice, send) =>
        send((planted) =>
          placeItem(plot, shortId(choice), choice.source, (result) => {
            if (result === 'succeeded') theRecentPurchase.add(land, choice.itemId);
            planted(result);
          }),
        ),
      done,
    ),
  );
  const again = answered((error: GameError) => apiError(error, () => plantFromStore(plot, done)));
  plantableOffers(plot, open, again);
}

/** True if the plot has been planted, or offered in a trade, in the meantime. */
const isTaken = (plot: PlotKey): boolean => {
  const { itemId, details } = theAccount.plot(plot) ?? {};
  return Boolean(itemId || details?.trade);
};

/** Puts one of the owner's trophies on a plot. The newest ones come first. */
export function plantTrophy(plot: Plot, done: OnResult): void {
  const answered = opening();
  const open = answered((items: Item[]) => {
    const choices = items
      .filter(({ itemId, icon }) => icon && itemId !== plot.itemId)
      .toSorted((a, b) => b.itemId - a.itemId)
      .map((item): Supply => ({ ...item, count: undefined, source: { source: 'blings' } }));
    openPlotPicker(
      { id: 'inputOptions', title: 'titleFarmBling', empty: 'bodyEmptyList', byName: true },
      choices,
      ({ itemId, source }, send) => send((placed) => placeItem(plot, itemId, source, placed)),
      done,
    );
  });
  const again = answered((error: GameError) => apiError(error, () => plantTrophy(plot, done)));
  const { userId, _id } = theAccount.known(plot.gamesId) ?? {};
  theCompletedTrophies.get(userId ?? _id ?? plot.gamesId, (won) => theItem.all(won, open), again);
}

const lastBoughtFirst = (choices: Supply[], bought: number[]): Supply[] =>
  choices.toSorted((a, b) => bought.indexOf(b.itemId) - bought.indexOf(a.itemId));

/** Shows how many more times the player can plant on friends' farms today, with a button to buy more. */
export function plantingsLeft({ gamesId }: Plot): Html | undefined {
  if (gamesId === theUser.userId) return undefined;
  const count = theAccount.mine()?.plantingsRemaining ?? 0;
  return html`
    ${string('bodyFriendPlanting', count)}
    <button class="morePlantings">${string('buttonMorePlantings')}</button>`;
}

interface PlotPickerOptions {
  id: string;
  title: TextKey;
  empty: TextKey;
  hint?: string | Html;
  /** A condition to read before the purchase. With it, purchases for barn bucks need a confirmation, too. */
  terms?: TextKey;
  /** Shows rules before the purchase. `go` continues. */
  rules?: (choice: Supply, go: () => void) => void;
  byName?: boolean;
  /** Called after a refusal. True if another player was faster, so that the picker can close. */
  isOver?: () => boolean;
}

/**
 * Sends the player's choice. The picker is busy until the response arrives, and stays open only if the server refuses.
 */
export type Send = (request: (done: OnResult) => void) => void;

/** Opens a picker for a plot. It sends one choice at a time, however often the player taps. */
export function openPlotPicker(
  { title, empty, terms, rules = (_, go) => go(), isOver = () => false, ...options }: PlotPickerOptions,
  choices: Supply[],
  give: (choice: Supply, send: Send) => void,
  done: OnResult,
): void {
  const texts = { title: string(title), empty: string(empty) };
  const layer = chooseItem({ ...options, ...texts, choices }, (choice) => {
    const { cost } = choice;
    const go = (): void => give(choice, send);
    rules(choice, () => {
      // Barn bucks are earned by farming, so only other prices need a confirmation.
      if (!cost || (!terms && (cost.payType === 'bb' || cost.payType === 'bbs'))) return go();
      confirmPrice(cost, go, { image: choice.itemImgUrl, terms: terms && string(terms) });
    });
  });
  const send: Send = (request) => {
    if (isBusy(layer)) return;
    const answered = busy(layer);
    request(
      answered((result) => {
        if (result !== 'refused' || isOver()) layer.close();
        done(result);
      }),
    );
  };
  const more = layer.element.querySelector('.morePlantings');
  if (!more) return;
  onClick(more, buyPlantings);
  theItem.one(
    MORE_PLANTINGS,
    layer.whileAlive((item) => setContent(more, html`${itemImage(item)}${string('buttonMorePlantings')}`)),
    () => {},
  );
}

/** Returns the id that the server expects. For a sale, that is the part after the first "_". */
export const shortId = ({ source, itemId }: Supply): string =>
  String(source.itemId ?? itemId).replace(/^[^_]*_/, '');
