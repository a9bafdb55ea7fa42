import { now } from '../../core/clock.ts';
import { string } from '../../core/strings.ts';
import type { SoldStacks } from '../api/endpoints/barn.ts';
import { fyn } from '../fyn.ts';
import { type Item, theItem } from '../models/items.ts';
import { expireBarnUnlessIncluded } from '../models/resync.ts';
import type { Choice } from '../ui/controls/itemGrid.ts';
import { chooseItem } from '../ui/dialogs/chooseItem.ts';
import type { fyn_modal } from '../ui/dialogs/modal.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { confirmPrice } from '../ui/money/confirmPrice.ts';
import { onError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import { localDay, readableSeconds } from '../ui/words/durations.ts';

interface Sold extends Choice {
  recallId: string;
  /** What the sale has earned, and what it costs to undo it. */
  price: number;
  /** The sale has counted toward a trophy, so it cannot be undone. */
  final: boolean;
}

/** Shows what the player has sold recently, and lets them buy it back. */
export function showRecall(): void {
  const answered = opening();
  fyn.api.getUndoSellList((sales) => {
    const itemIds = sales.list.map(({ data }) => data.itemId);
    theItem.all(
      itemIds,
      answered((items) => offer(sales, items)),
    );
  }, answered(onError()));
}

function offer({ list, nextUndo = 0, lastUndo = 0 }: SoldStacks, items: Item[]): void {
  const choices = list.flatMap(({ _id: recallId, data }): Sold[] => {
    const item = items.find(({ itemId }) => itemId === data.itemId);
    if (!item) return [];
    const final = Boolean(item.trophyActionToQuestMap?.sell);
    return [{ ...item, count: data.count, recallId, price: (item.sellPrice ?? 0) * data.count, final }];
  });
  const wait = (): number => nextUndo - Math.trunc(now() / 1000);
  const readable = (): string => readableSeconds(wait(), { showMinutes: true, trim: true });
  const options = {
    id: 'undoSell',
    title: string('titleRecallSoldItems'),
    hint: wait() > 0 ? string('bodyNextRecallAllowedIn', readable()) : undefined,
    choices,
    empty: string('labelNothingSold'),
  };
  chooseItem(options, (sold, layer) => {
    if (sold.final) return smokeySimple(string('bodyCannotUndoSell'));
    if (wait() > 0) {
      return smokeySimple(string('bodyWaitForNextRecall', localDay(lastUndo * 1000), readable()));
    }
    confirmPrice({ payType: 'bbs', amount: sold.price }, () => undoSell(sold.recallId, layer), {
      terms: string('bodyUndoSellLimitConfirm'),
    });
  });
}

function undoSell(recallId: string, layer: fyn_modal): void {
  sendChange(layer, (...callbacks) => fyn.api.undoSell(recallId, ...callbacks), {
    onSuccess: (reply) => {
      layer.close();
      expireBarnUnlessIncluded(reply);
      smokeySimple(string('bodyRecallSuccess'));
    },
    // The player has already bought something back elsewhere. The new list shows how long they have to wait.
    onRefused: ({ stringKey }) => {
      if (stringKey !== 'bodyBuyBackLimitReached') return;
      layer.close();
      showRecall();
    },
  });
}
