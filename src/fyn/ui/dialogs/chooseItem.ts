import { string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { latest } from '../../../platform/latest.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { Widget } from '../../../platform/widget.ts';
import { busy } from '../../../widgets/busy.ts';
import type { ItemId } from '../../api/records.ts';
import { fyn } from '../../fyn.ts';
import { type Item, theItem } from '../../models/items.ts';
import { makeCross } from '../controls/buttons.ts';
import { type Choice, fyn_store } from '../controls/itemGrid.ts';
import { nameFilter } from '../controls/nameFilter.ts';
import { fyn_searchBar } from '../controls/searchBar.ts';
import { fyn_switch } from '../controls/switch.ts';
import { showError } from '../screen/failures.ts';
import { type fyn_modal, showModal } from './modal.ts';

export interface ChooseOptions<C extends Choice> {
  id: string;
  title: string;
  choices: readonly C[];
  empty: string;
  /** Information for the player, above the items. */
  hint?: string | Html;
  /** Shows a search bar if there are many items, with a switch that excludes heirlooms. */
  search?: boolean;
  /** Shows a field that filters a long list by name while the player types. */
  byName?: boolean;
  /** Only the close button closes the dialog, not a tap beside it. */
  steady?: boolean;
  /** Turns off the long press, for choices that are not items with an info page. */
  onHold?: null;
  /** Returns a text about the number of search results. */
  count?: (word: string, found: number) => string;
}

type Chosen<C extends Choice> = (choice: C, layer: fyn_modal, grid: fyn_store<C>) => void;

/** Passes on those of the found items that can be chosen. */
type SelectChoices<C extends Choice> = (found: ItemId[], show: (choices: readonly C[]) => void) => void;

/** With more choices than this, there is a search bar. */
const MANY = 12;
/** With more choices than this, there is a field that filters by name. */
const LONG = 20;

/** Opens a dialog in which the player chooses one of many items. It stays open until `chosen` closes it. */
export function chooseItem<C extends Choice>(options: ChooseOptions<C>, chosen: Chosen<C>): fyn_modal {
  const { choices, search } = options;
  const among: SelectChoices<C> = (found, show) =>
    show(choices.filter(({ itemId }) => found.includes(itemId)));
  return open(options, chosen, search && choices.length > MANY ? among : undefined);
}

interface FindOptions extends Omit<ChooseOptions<Item>, 'choices' | 'search'> {
  /** Searches for this word at once. */
  word?: string;
}

/** Lets the player search all items of the game. Shows the newest items first. */
export const findItem = ({ word, ...options }: FindOptions, chosen: Chosen<Item>): fyn_modal =>
  open(
    { ...options, choices: [] },
    chosen,
    (ids, show) =>
      theItem.all(
        ids.toSorted((a, b) => b - a),
        show,
      ),
    word,
  );

function open<C extends Choice>(
  { id, title, choices, empty, hint, steady, onHold, count, byName }: ChooseOptions<C>,
  chosen: Chosen<C>,
  pick?: SelectChoices<C>,
  word?: string,
): fyn_modal {
  const isLong = byName && choices.length > LONG;
  const markup = html`
    <div class="modalContainer wide ${(pick || isLong) && 'roomy'}">
      <h2 class="title">${title}</h2>
      ${hint && html`<p class="hint">${hint}</p>`}
    </div>`;
  return showModal(markup, { id, backdropClose: !steady }, (layer) => {
    if (steady) layer.modal.append(makeCross());
    const place = make('div');
    const Grid = fyn_store<C>;
    const grid = Grid.on(place, { choices, empty, onHold });
    grid.open.addListener((choice) => chosen(choice, layer, grid));
    const bar = pick ? searchIn(grid, pick, count, word) : [];
    if (isLong) {
      const narrow = (found: readonly C[]): void => {
        grid.options.empty = string('labelNotFound');
        grid.show(found);
      };
      bar.push(nameFilter(choices, 'labelSearch', narrow));
    }
    layer.modal.querySelector('.modalContainer')?.append(...bar, place);
  });
}

/** Adds a search bar. The server finds the items for a word; only the response to the latest search counts. */
function searchIn<C extends Choice>(
  grid: fyn_store<C>,
  pick: SelectChoices<C>,
  count: ChooseOptions<C>['count'] = () => '',
  text?: string,
): HTMLElement[] {
  const { choices, empty } = grid.options;
  const bar = fyn_searchBar.on(make('div'), { text });
  const button = make('button');
  const heirlooms = make('label', 'heirloomSwitch', button, string('labelNoHeirlooms'));
  const toggle = fyn_switch.on(button);
  const info = make('p', 'foundCount');
  const latestRequest = latest();
  // The busy sign belongs to this text, not to the grid, so the player can still choose an item or search again.
  const sign = Widget.on(info);
  let endBusy = (): void => {};
  const show = (shown: readonly C[], otherwise: string, countText = ''): void => {
    grid.options.empty = otherwise;
    grid.show(shown);
    info.textContent = countText;
  };
  const search = (word: string): void => {
    const answered = latestRequest();
    endBusy();
    if (!word) return show(choices, empty);
    const whileBusy = busy(sign);
    endBusy = whileBusy(() => {});
    fyn.api.getItemsBySearchKeyword(
      word,
      { excludeHeirloom: toggle.options.on ? 1 : 0 },
      whileBusy((found) =>
        pick(
          found.map(({ itemId }) => itemId),
          grid.whileAlive(
            answered((shown) => show(shown, string('labelNotFound'), count(word, shown.length))),
          ),
        ),
      ),
      whileBusy(answered((error) => showError('ItemList', error, () => bar.search()))),
    );
  };
  bar.searched.addListener(search);
  toggle.changed.addListener(() => bar.search());
  if (text) bar.search();
  return [bar.element, heirlooms, info];
}
