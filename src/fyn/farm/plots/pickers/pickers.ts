import { string, type TextKey } from '../../../../core/strings.ts';
import { setContent } from '../../../../platform/dom.ts';
import { type Html, html } from '../../../../platform/markup.ts';
import { theUser } from '../../../../vod/users.ts';
import { busy, isBusy } from '../../../../widgets/busy.ts';
import { onClick } from '../../../../widgets/taps.ts';
import type { GameError } from '../../../api/records.ts';
import { theAccount } from '../../../models/account.ts';
import { type Item, theItem } from '../../../models/items.ts';
import type { PlotKey } from '../../../models/news.ts';
import type { Plot } from '../../../models/plots.ts';
import { theRecentPurchase } from '../../../models/recent.ts';
import { theCompletedTrophies } from '../../../models/trophies.ts';
import { itemImage } from '../../../ui/controls/itemImage.ts';
import { chooseItem } from '../../../ui/dialogs/chooseItem.ts';
import { confirmPrice } from '../../../ui/money/confirmPrice.ts';
import { apiError } from '../../../ui/screen/failures.ts';
import { opening } from '../../../ui/screen/opening.ts';
import { buyPlantings, MORE_PLANTINGS } from '../../../ui/screen/replies.ts';
import { type Done, place } from '../actions/operations.ts';
import { showContestPrizes } from '../contest/contestPrizes.ts';
import { plantableOffers, plantableStacks, type Supply } from './choices.ts';

/** Choosing what is put on an empty plot. */

/** The store shows so many at a glance. */
const GLANCE = 12;

export function plantFromBarn(plot: Plot, done: Done): void {
  const answered = opening();
  const open = answered((choices: Supply[]) =>
    offer(
      {
        id: 'plantItem',
        title: 'labelUseZedoItem',
        empty: 'bodyNothingToPlant',
        hint: plantingsLeft(plot),
        isOver: () => isTaken(plot),
      },
      choices,
      ({ itemId, source }, send) => send((planted) => place(plot, itemId, source, planted)),
      done,
    ),
  );
  const again = answered((error: GameError) => apiError(error, () => plantFromBarn(plot, done)));
  plantableStacks(plot, open, again);
}

export function plantFromStore(plot: Plot, done: Done): void {
  const contest = Boolean(plot.actions.startContest);
  const basket = plot.type === 'stockingPlot';
  const land = String(plot.land.id);
  const answered = opening();
  const open = answered((choices: Supply[], special: Supply[]) =>
    offer(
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
        ...(choices.length > GLANCE ? lastBoughtFirst(choices, theRecentPurchase.list(land)) : choices),
      ],
      (choice, send) =>
        send((planted) =>
          place(plot, shortId(choice), choice.source, (fine) => {
            if (fine) theRecentPurchase.add(land, choice.itemId);
            planted(fine);
          }),
        ),
      done,
    ),
  );
  const again = answered((error: GameError) => apiError(error, () => plantFromStore(plot, done)));
  plantableOffers(plot, open, again);
}

/** Somebody else's plant grows there by now, or is offered for it. */
const isTaken = (plot: PlotKey): boolean => {
  const { itemId, details } = theAccount.plot(plot) ?? {};
  return Boolean(itemId || details?.trade);
};

/** Puts one of the owner's trophies on a plot, the newest offered first. */
export function plantTrophy(plot: Plot, done: Done): void {
  const answered = opening();
  const open = answered((items: Item[]) => {
    const choices = items
      .filter(({ itemId, icon }) => icon && itemId !== plot.itemId)
      .toSorted((a, b) => b.itemId - a.itemId)
      .map((item): Supply => ({ ...item, count: undefined, source: { source: 'blings' } }));
    offer(
      { id: 'inputOptions', title: 'titleFarmBling', empty: 'bodyEmptyList', byName: true },
      choices,
      ({ itemId, source }, send) => send((placed) => place(plot, itemId, source, placed)),
      done,
    );
  });
  const again = answered((error: GameError) => apiError(error, () => plantTrophy(plot, done)));
  const { userId, _id } = theAccount.known(plot.gamesId) ?? {};
  theCompletedTrophies.get(userId ?? _id ?? plot.gamesId, (won) => theItem.all(won, open), again);
}

const lastBoughtFirst = (choices: Supply[], bought: number[]): Supply[] =>
  choices.toSorted((a, b) => bought.indexOf(b.itemId) - bought.indexOf(a.itemId));

/** On friends' farms, players plant only so often a day, unless they buy more. */
export function plantingsLeft({ gamesId }: Plot): Html | undefined {
  if (gamesId === theUser.userId) return undefined;
  const count = theAccount.mine()?.plantingsRemaining ?? 0;
  return html`
    ${string('bodyFriendPlanting', count)}
    <button class="morePlantings">${string('buttonMorePlantings')}</button>`;
}

interface Offered {
  id: string;
  title: TextKey;
  empty: TextKey;
  hint?: string | Html;
  /** What the player should know before paying, also with barn bucks. */
  terms?: TextKey;
  /** What the player reads before they pay. `go` leads on. */
  rules?: (choice: Supply, go: () => void) => void;
  byName?: boolean;
  /** After a refusal: somebody else was faster, so that there is nothing left to choose for. */
  isOver?: () => boolean;
}

/** Sends the player's choice. The picker waits for the answer, and goes when all is fine. */
export type Send = (request: (done: Done) => void) => void;

/** Offers what can be done with a plot. However often the player taps, one thing is given at a time. */
export function offer(
  { title, empty, terms, rules = (_, go) => go(), isOver = () => false, ...options }: Offered,
  choices: Supply[],
  give: (choice: Supply, send: Send) => void,
  done: Done,
): void {
  const texts = { title: string(title), empty: string(empty) };
  const layer = chooseItem({ ...options, ...texts, choices }, (choice) => {
    const { cost } = choice;
    const go = (): void => give(choice, send);
    rules(choice, () => {
      // Barn bucks are earned by farming: only what costs more is asked about.
      if (!cost || (!terms && (cost.payType === 'bb' || cost.payType === 'bbs'))) return go();
      confirmPrice(cost, go, { image: choice.itemImgUrl, terms: terms && string(terms) });
    });
  });
  const send: Send = (request) => {
    if (isBusy(layer)) return;
    const answered = busy(layer);
    request(
      answered((fine) => {
        if (fine !== false || isOver()) layer.close();
        done(fine);
      }),
    );
  };
  const more = layer.element.querySelector('.morePlantings');
  if (!more) return;
  onClick(more, buyPlantings);
  theItem.one(
    MORE_PLANTINGS,
    layer.whileHere((item) => setContent(more, html`${itemImage(item)}${string('buttonMorePlantings')}`)),
    () => {},
  );
}

/** Sales have ids of their own, of which the service wants the part behind the first "_". */
export const shortId = ({ source, itemId }: Supply): string =>
  String(source.itemId ?? itemId).replace(/^[^_]*_/, '');
