import { dict, string, type TextKey } from '../../../core/strings.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { theUser } from '../../../vod/users.ts';
import { busy, isBusy } from '../../../widgets/busy.ts';
import { buyFromStore } from '../../doors.ts';
import { theAccount } from '../../models/account.ts';
import type { Plot } from '../../models/plots.ts';
import { theRecentPurchase } from '../../models/recent.ts';
import { chooseItem } from '../../ui/chooseItem.ts';
import { confirm } from '../../ui/confirm.ts';
import { onClick } from '../../ui/modal.ts';
import { price } from '../../ui/price.ts';
import { smokeySimple } from '../../ui/toast.ts';
import { plantableOffers, plantableStacks, type Supply } from './choices.ts';
import { showContestPrizes } from './contestPrizes.ts';
import { type Done, place } from './operations.ts';

/** Choosing what is put on an empty plot. */

/** The store shows so many at a glance. */
const GLANCE = 12;

export function plantFromBarn(plot: Plot, done: Done): void {
  plantableStacks(plot, (choices) =>
    offer(
      { id: 'plantItem', title: 'labelUseZedoItem', empty: 'bodyNothingToPlant', hint: plantingsLeft(plot) },
      choices,
      ({ itemId, source }, send) => send((planted) => place(plot, itemId, source, planted)),
      done,
    ),
  );
}

export function plantFromStore(plot: Plot, done: Done): void {
  const contest = Boolean(plot.actions.startContest);
  const land = String(plot.land.id);
  plantableOffers(plot, (choices) =>
    offer(
      {
        id: 'plantItem',
        title: contest ? 'labelBuyContestItem' : 'labelBuyItemFromStore',
        empty: plot.type === 'stockingPlot' ? 'bodyBuyCollectorNotStarted' : 'bodyNothingToBuy',
        hint: plantingsLeft(plot),
        ask: plot.type === 'stockingPlot',
      },
      choices.length > GLANCE ? lastBoughtFirst(choices, theRecentPurchase.list(land)) : choices,
      (choice, send) => {
        const buy = (): void =>
          send((planted) =>
            place(plot, shortId(choice), choice.source, (fine) => {
              if (fine) theRecentPurchase.add(land, choice.itemId);
              planted(fine);
            }),
          );
        if (contest) showContestPrizes(choice.itemId, buy);
        else buy();
      },
      done,
    ),
  );
}

const lastBoughtFirst = (choices: Supply[], bought: number[]): Supply[] =>
  choices.toSorted((a, b) => bought.indexOf(b.itemId) - bought.indexOf(a.itemId));

/** On friends' farms, players plant only so often a day, unless they buy more. */
function plantingsLeft({ gamesId }: Plot): Html | undefined {
  if (gamesId === theUser.userId) return undefined;
  const count = theAccount.mine()?.plantingsRemaining ?? 0;
  return html`
    ${string('bodyFriendPlanting', count)}
    <button class="button quiet morePlantings">${string('buttonMorePlantings')}</button>`;
}

function buyPlantings(): void {
  buyFromStore('ExtraPlantingLimit', () => {
    location.hash = '#/zedo';
    smokeySimple(string('bodyUsePlantings'));
  });
}

interface Offered {
  id: string;
  title: TextKey;
  empty: TextKey;
  hint?: string | Html;
  /** Asks also about what costs barn bucks. */
  ask?: boolean;
}

/** Sends the player's choice. The picker waits for the answer, and goes when all is fine. */
export type Send = (request: (done: Done) => void) => void;

/** Offers what can be done with a plot. However often the player taps, one thing is given at a time. */
export function offer(
  { id, title, empty, hint, ask }: Offered,
  choices: Supply[],
  give: (choice: Supply, send: Send) => void,
  done: Done,
): void {
  const layer = chooseItem({ id, title: string(title), choices, empty: string(empty), hint }, (choice) => {
    const { cost } = choice;
    const go = (): void => give(choice, send);
    // Barn bucks are earned by farming: only what costs more is asked about.
    if (!cost || (!ask && (cost.payType === 'bb' || cost.payType === 'bbs'))) return go();
    confirm({ body: dict('bodyCreditPurchaseConfirm', price(cost)), image: choice.itemImgUrl }, go);
  });
  const send: Send = (request) => {
    if (isBusy(layer)) return;
    const answered = busy(layer);
    request(
      answered((fine) => {
        if (fine) layer.close();
        done(fine);
      }),
    );
  };
  const more = layer.element.querySelector('.morePlantings');
  if (more) onClick(more, buyPlantings);
}

/** Sales have ids of their own, of which the service wants the part behind the first "_". */
export const shortId = ({ source, itemId }: Supply): string =>
  String(source.itemId ?? itemId).replace(/^[^_]*_/, '');
