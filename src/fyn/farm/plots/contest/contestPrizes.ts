/*
 * Loads the prizes of a contest and shows them in a dialog together with the rules. The prize list
 * comes through a cache and holds only item ids, so a second step loads the items for names and
 * pictures. Only when both are there does `open` build the dialog. The optional `start` is passed
 * along unchanged and decides what the button says and does.
 */
import { DAY } from '../../../../core/dates.ts';
import { string } from '../../../../core/strings.ts';
import { html } from '../../../../platform/markup.ts';
import { onClick } from '../../../../widgets/taps.ts';
import { farm } from '../../../api/endpoints/farm.ts';
import type { ItemId } from '../../../api/records.ts';
import { type Item, theItem } from '../../../models/items.ts';
import { ResponseCache } from '../../../models/responseCache.ts';
import { itemImage } from '../../../ui/controls/itemImage.ts';
import { showModal } from '../../../ui/dialogs/modal.ts';
import { onError } from '../../../ui/screen/failures.ts';
import { opening } from '../../../ui/screen/opening.ts';
import { processNotification } from '../../../ui/screen/replies.ts';
import '../texts.ts';

const theContestPrize = new ResponseCache('contestPrize', 31 * DAY, farm.contestPrizeList);

/** Shows the rules and prizes of a contest. With `start`, a button lets the player enter. */
export function showContestPrizes(itemId: ItemId, start?: () => void): void {
  // One wrapper serves every outcome: the dialog, both failures and a reply that is only a
  // notification. A new way out of this function needs it as well.
  const answered = opening();
  const show = answered((items: Item[], prizes: Prizes) => open(itemId, items, prizes, start));
  theContestPrize.get(
    (prizes) => {
      // The reply may be a notification instead of prizes. The empty function still goes through
      // `answered`, so that the opening is completed although no dialog follows.
      if (processNotification(prizes)) return answered(() => {})();
      const { winner = [], runnerups = [] } = prizes;
      // The contest's own item is loaded too, because the rules mention its name. The set drops
      // repeats: item 7 with winner 3 and runners-up 3 and 5 asks for 7, 3 and 5.
      const ids = [itemId, ...[...winner, ...runnerups].map((prize) => prize.itemId)];
      theItem.all(
        [...new Set(ids)],
        (items) => show(items, { winner, runnerups }),
        answered(onError('plot')),
      );
    },
    answered(onError('plot')),
  );
}

type Prizes = Record<'winner' | 'runnerups', { itemId: ItemId }[]>;

/**
 * Expects `items` to cover the contest's item and the prizes, but copes with gaps: a prize without
 * its item gets no figure, and a missing contest item leaves the name in the rules empty.
 */
function open(itemId: ItemId, items: Item[], { winner, runnerups }: Prizes, start?: () => void): void {
  const itemOf = (id: ItemId): Item | undefined => items.find((item) => item.itemId === id);
  const name = itemOf(itemId)?.itemDisplayName ?? '';
  // An empty prize list still draws its heading, with no figures below it.
  const row = (label: 'labelWinner' | 'labelRunnerUps', prizes: { itemId: ItemId }[]) => html`
    <h3>${string(label)}</h3>
    <div class="contestPrizes">
      ${prizes.map((prize) => {
        const item = itemOf(prize.itemId);
        return (
          item && html`<figure>${itemImage(item)}<figcaption>${item.itemDisplayName}</figcaption></figure>`
        );
      })}
    </div>`;
  const content = html`
    <div class="modalContainer notice">
      <h2 class="title">${string('buttonContestPrizes')}</h2>
      ${row('labelWinner', winner)}${row('labelRunnerUps', runnerups)}
      <ol class="contestRules">
        <li>${string('bodyContestInstructions1', name)}</li>
        <li>${string('bodyContestInstructions2', name)}</li>
        <li>${string('bodyContestInstructions3')}</li>
        <li>${string('bodyContestInstructions4', name)}</li>
      </ol>
      <div class="footer">
        <button class="button startContest">${string(start ? 'buttonStartContest' : 'labelOkay')}</button>
      </div>
    </div>`;
  showModal(content, { id: 'contestInstruction', selfClose: true }, ({ element }) => {
    const button = element.querySelector<HTMLElement>('.startContest');
    // Without `start` the button only reads as an acknowledgement, and no handler is attached to
    // it here.
    if (button && start) onClick(button, start);
  });
}
