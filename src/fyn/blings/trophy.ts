/*
 * Shows a trophy with its quests in a dialog, and lets the player put a trophy on their farm.
 * `viewTrophy` loads the record, then the items that it names, then the quests through `linesOf`,
 * and builds the dialog when all of them are there. `pickTrophy` offers the completed trophies in
 * a grid instead. Both lead to `setBling`, which sends the change and, after a success, clears the
 * trophy cache and runs the caller's `placed` callback to update the screen.
 */
import { GC } from '../../core/gc.ts';
import { string } from '../../core/strings.ts';
import { remove } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { theUser } from '../../vod/users.ts';
import { onClick } from '../../widgets/taps.ts';
import type { TrophyRecord } from '../api/endpoints/goals.ts';
import type { GamesId, ItemId } from '../api/records.ts';
import { CONFIG } from '../config.ts';
import { showItemInfo } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { theAccount } from '../models/account.ts';
import { type Item, theItem } from '../models/items.ts';
import { goToSister, sisterUser } from '../models/sister.ts';
import { clearTrophyCache, theCompletedTrophies, theTrophy } from '../models/trophies.ts';
import type { Choice } from '../ui/controls/itemGrid.ts';
import { itemImage, rarityStars } from '../ui/controls/itemImage.ts';
import { chooseItem } from '../ui/dialogs/chooseItem.ts';
import { type fyn_modal, showModal } from '../ui/dialogs/modal.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { onError } from '../ui/screen/failures.ts';
import { leaveGame } from '../ui/screen/leaving.ts';
import { opening } from '../ui/screen/opening.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import './texts.ts';

/** The trophy that shows the player's figure from the sister game. */
const SISTER_TROPHY = 10_414;
/**
 * Used both as the position in the request and, after `freehold_`, as the key of the occupant in
 * the account. The two must agree, or the picker would mark the wrong trophy.
 */
const STAND = '0_3';

/**
 * A quest as the dialog shows it, whichever of the two forms of the record it came from. It counts
 * as completed from `done` equal to `needed` on, so 5 of 5 is enough.
 */
interface Line {
  done: number;
  needed: number;
  description: string;
  items: Item[];
}

/** Opens a trophy, with a player's progress in each of its quests. */
export function viewTrophy(userId: GamesId, trophyId: ItemId): void {
  const answered = opening();
  // If the record has no category, the empty array vanishes in `flat` and only the trophy itself
  // is requested.
  theTrophy.get(
    userId,
    trophyId,
    (record) =>
      theItem.all([trophyId, record.catId ?? []].flat(), (items) => {
        // Items are found by their id, not by their position in the answer. A missing category
        // only leaves out its line, while a missing trophy ends in a message.
        const [trophy, category] = [trophyId, record.catId].map((id) =>
          items.find(({ itemId }) => itemId === id),
        );
        const show = answered((lines: Line[]) => {
          if (!trophy) return smokeySimple(string('labelNotFound'));
          const won = userId === theUser.userId && isWon(record, lines);
          const markup = page(trophy, category?.itemDisplayName, lines, won);
          // The items in this dialog lead to further trophies, which replace it.
          const before = document.getElementById('viewTrophy');
          // The old dialog stays open until the data of the new one is complete. It has to go
          // before `showModal`, because both have the same id.
          if (before) remove(before);
          showModal(markup, { id: 'viewTrophy' }, (layer) => bind(layer, trophyId));
        });
        // An unknown trophy also goes through `show`, which then gives the message instead of
        // opening a dialog.
        if (trophy) linesOf(record, show);
        else show([]);
      }),
    answered(onError('bling')),
  );
}

/** For a hidden trophy, the server may only send the number of completed quests. */
const isWon = ({ numQuests = 0, numCompletedQuests = 0 }: TrophyRecord, lines: Line[]): boolean =>
  lines.length > 0
    ? lines.every(({ done, needed }) => done >= needed)
    : numQuests > 0 && numCompletedQuests >= numQuests;

/**
 * The id in `data-itemid` is what `bind` reads to open an item. The footer exists only if `won` is
 * set, so `bind` has to expect that there is no button.
 */
const page = (trophy: Item, category: string | undefined, lines: Line[], won: boolean): Html => html`
  <div class="modalContainer wide trophy">
    <h2 class="title">${trophy.itemDisplayName}</h2>
    ${category && html`<p class="category">${category}</p>`}
    ${itemImage(trophy)}${rarityStars(trophy.rarity)}
    <ol class="questList">
      ${lines.map(
        ({ done, needed, description, items }) => html`
        <li class="${done >= needed && 'completed'}">
          <span>${description}</span>
          <progress value="${done}" max="${needed}"></progress><b>${string('bodyFraction', done, needed)}</b>
          ${items.map((item) => html`<button class="questItem" data-itemid="${item.itemId}">${itemImage(item, item.itemDisplayName)}</button>`)}
        </li>`,
      )}
    </ol>
    ${won && html`<div class="footer"><button class="button setBling">${string('labelShowOnFarm')}</button></div>`}
  </div>`;

/**
 * Connects the elements from `page` with their actions. It needs the finished layer, since it
 * searches the elements inside it.
 */
function bind(layer: fyn_modal, trophyId: ItemId): void {
  for (const item of layer.element.querySelectorAll<HTMLElement>('.questItem')) {
    onClick(item, () => void showItemInfo(Number(item.dataset.itemid)));
  }
  const button = layer.element.querySelector('.setBling');
  // Runs only after the trophy was placed. Besides the dialog, it removes the `blingViewCategory`
  // element, if there is one.
  const placed = (): void => {
    layer.close();
    const list = document.getElementById('blingViewCategory');
    if (list) remove(list);
  };
  if (button) onClick(button, () => setBling(layer, trophyId, placed));
}

/** Loads the quests of a trophy. Those of a hidden trophy come without the items that they need. */
function linesOf({ questsProg, quests = {} }: TrophyRecord, callback: (lines: Line[]) => void): void {
  // If `questsProg` is present, `quests` is ignored and the callback runs at once. Otherwise it
  // waits for two rounds of items: the quests, then what they need.
  if (questsProg) {
    callback(
      questsProg.map(({ prog: done, req: needed, desc: description }) => ({
        done,
        needed,
        description,
        items: [],
      })),
    );
    return;
  }
  // The keys are item ids as strings. An empty key is dropped first, because `Number` would turn
  // it into 0.
  theItem.all(Object.keys(quests).filter(Boolean).map(Number), (found) => {
    const needs = ({ trophyQuestRequirementItemIds: ids = [] }: Item): ItemId[] => ids.filter(Boolean);
    // An item that several quests need is requested once: needs of [3, 5] and [5] ask for 3 and 5,
    // and the second quest then picks only 5. Progress is cut to a whole number, so 2.9 of 3 shows
    // as 2 and is not completed.
    theItem.all([...new Set(found.flatMap(needs))], (items) =>
      callback(
        found.map((quest) => ({
          done: Math.trunc(Number(quests[quest.itemId]?.prog ?? 0)),
          needed: quest.trophyQuestRequirementCount ?? 0,
          description: quests[quest.itemId]?.desc ?? '',
          items: items.filter(({ itemId }) => needs(quest).includes(itemId)),
        })),
      ),
    );
  });
}

/** Lets the player choose the trophy to show on their farm. */
export function pickTrophy(): void {
  const answered = opening();
  theCompletedTrophies.get(
    theUser.userId,
    (won) => {
      const inAppleApp = GC.apple && GC.native.ready;
      // The sister trophy is offered before it is won, but only where the sister game can be
      // reached under these settings. If it is already among the won ones, adding it would list it
      // twice.
      const hasSister =
        Boolean(CONFIG.mhLoginUrl) && !CONFIG.me && !inAppleApp && !won.includes(SISTER_TROPHY);
      const open = answered((trophies: Item[]) => {
        // Stays undefined while the account is not loaded or the stand is empty.
        const shown = theAccount.mine()?.freeholds[`freehold_${STAND}`]?.occupant?.itemId;
        // The mark is set on a copy, so the items from `theItem` stay unchanged.
        const choices = trophies.map((trophy): Choice => ({ ...trophy, favorite: trophy.itemId === shown }));
        const options = {
          id: 'itemList',
          title: string('labelMyBlings'),
          hint: string('bodyFarmBlingInfo'),
          choices,
          empty: string('bodyNoTrophies'),
          search: true,
        };
        chooseItem(options, (chosen, layer, grid) =>
          setBling(layer, chosen.itemId, () => {
            // Moves the mark to the new trophy without loading the list again. The comparison is
            // by identity, so `chosen` has to be one of the objects in `choices`.
            for (const choice of choices) choice.favorite = choice === chosen;
            grid.update(grid.options.choices);
          }),
        );
      });
      theItem.all(hasSister ? [SISTER_TROPHY, ...won] : won, open);
    },
    answered(onError('bling')),
  );
}

/** Puts a trophy on the farm's stand. */
function setBling(layer: fyn_modal, trophyId: ItemId, placed: () => void): void {
  const figure = trophyId === SISTER_TROPHY ? sisterUser() : undefined;
  // Without a figure there is nothing to place, so the player is led to the sister game and no
  // change is sent. For other trophies, `figure` is undefined and this step is passed over.
  if (trophyId === SISTER_TROPHY && !figure) return leaveGame(() => goToSister('#/blings'));
  const source = { source: 'blings' as const, mhId: figure };
  sendChange(
    layer,
    (...callbacks) => fyn.api.doPlaceItem(theUser.userId, STAND, 'freehold', trophyId, source, ...callbacks),
    {
      explainError: () => smokeySimple(string('bodyActionFailed')),
      onSuccess: () => {
        // Happens only after a success, and before `placed`, so nothing that `placed` starts can
        // still read the old entries.
        clearTrophyCache();
        placed();
      },
    },
  );
}
