/*
 * Shows the possible rewards of an item in a dialog with a tab for each loot table.
 * `showLootTable` first loads all tables and then the item, whose name and picture form the head
 * of the dialog. Selecting a tab makes `fill` draw its rewards and then ask which of them quests
 * need, to highlight those. A table that fails to load loses its tab, and if none could be loaded,
 * a retry button takes their place.
 */
import { dict, string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { onClick } from '../../widgets/taps.ts';
import type { ItemId } from '../api/records.ts';
import { showItemInfo } from '../doors.ts';
import { theItem } from '../models/items.ts';
import { theQuestItems } from '../models/questItems.ts';
import { getAssetImage } from '../pictures.ts';
import { retryButton } from '../ui/controls/buttons.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { fyn_tabs } from '../ui/controls/tabs.ts';
import { type fyn_modal, showModal } from '../ui/dialogs/modal.ts';
import { onError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { type Fact, lootOf } from './facts.ts';
import './texts.ts';

/**
 * An additional button at the foot of the dialog. The dialog stays open when it is tapped, unless
 * the callback closes it.
 */
interface LootAction {
  label: string;
  callback: () => void;
}

/**
 * Pairs a part of a table's name with the title of its tab. The first match wins, so the order
 * matters for a name that contains several parts.
 */
const TITLES = [
  ['Harvest', 'labelHarvest'],
  ['Help', 'labelHelping'],
  ['Treats', 'labelTrickTreat'],
] as const;

/**
 * "CornHarvest" contains "Harvest" and gets that title. A name without a known part is shown
 * unchanged.
 */
function titleOf(table: string): string {
  const [, key] = TITLES.find(([part]) => table.includes(part)) ?? [];
  return key ? string(key) : table;
}

/** Shows the possible rewards of an item, with their chances. */
export async function showLootTable(tables: string[], itemId: ItemId, action?: LootAction): Promise<void> {
  const answered = opening();
  // A failed table becomes undefined instead of rejecting, so the others can still be shown and
  // each result keeps the index of its table.
  const loots = await Promise.all(tables.map((table) => lootOf(table).catch(() => undefined)));
  const tabs = tables.flatMap((table, i) => {
    const facts = loots[i];
    return facts ? [{ tabId: table, tabName: titleOf(table), facts }] : [];
  });
  // Called once the item is known or has failed to load. The loot is ready by then, so the tabs
  // can be drawn at once.
  const open = answered((title: string | ReturnType<typeof dict>, itemImgUrl: string) => {
    const markup = html`
      <div class="modalContainer wide itemInfo">
        <h2 class="title">${title}</h2>
        ${itemImage({ itemImgUrl })}
        <div class="lootTab"></div>
        <div class="facts lootList"></div>
        ${action && html`<div class="footer"><button class="button" id="actionBtn">${action.label}</button></div>`}
      </div>`;
    showModal(markup, { id: 'lootTable' }, (layer) => {
      const strip = layer.element.querySelector<HTMLElement>('.lootTab');
      const place = layer.element.querySelector<HTMLElement>('.lootList');
      const button = layer.element.querySelector('#actionBtn');
      if (action && button) onClick(button, action.callback);
      if (!strip || !place) return;
      // Tables were requested but none arrived. An empty request doesn't count as a failure and
      // gets no retry button.
      if (!tabs.length && tables.length) {
        // Closes this dialog and starts again with the same arguments, so all tables are loaded
        // anew.
        const again = (): void => {
          layer.close();
          void showLootTable(tables, itemId, action);
        };
        return void place.append(retryButton(again));
      }
      const control = fyn_tabs.on(strip, { tabs });
      // The listener is added before the first tab is selected, as that selection draws the first
      // rewards.
      control.open.addListener(({ index }) => fill(layer, place, tabs[index]?.facts ?? []));
      control.select(0);
    });
  });
  // The item supplies just the title and the picture. Without it, the dialog still opens with an
  // empty title and the picture for an unknown item.
  theItem.one(
    itemId,
    (item) => open(dict('titleLootsOf', item.itemDisplayName), item.itemImgUrl),
    () => open('', getAssetImage('unknowItem') ?? ''),
  );
}

/**
 * Draws the rewards at once and highlights them when the answer about quests arrives. Each call
 * keeps its own buttons, so a late answer for an earlier tab doesn't touch those of the current
 * one.
 */
function fill(layer: fyn_modal, place: HTMLElement, facts: Fact[]): void {
  const blocks = facts.map((fact) => {
    const block = make('button', 'infoBlock lootItem', html`${itemImage(fact)}<span>${fact.text}</span>`);
    onClick(block, () => fact.itemId && showItemInfo(fact.itemId));
    // A reward without an item gets the id 0, which keeps the list of ids numeric. Tapping it does
    // nothing.
    return { block, itemId: fact.itemId ?? 0 };
  });
  // Empties the place first, or the rewards of the previous tab would remain above the new ones.
  setContent(place);
  place.append(...blocks.map(({ block }) => block));
  // Both callbacks are tied to the dialog, which may be closed before the answer comes.
  theQuestItems.among(
    blocks.map(({ itemId }) => itemId),
    layer.whileAlive((wanted) => {
      for (const { block, itemId } of blocks) block.classList.toggle('rbq', wanted.has(itemId));
    }),
    layer.whileAlive(onError()),
  );
}
