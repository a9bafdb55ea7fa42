import { string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { fyn } from '../../fyn.ts';
import { makeCross } from '../controls/buttons.ts';
import { type Choice, fyn_store } from '../controls/itemGrid.ts';
import { fyn_searchBar } from '../controls/searchBar.ts';
import { fyn_switch } from '../controls/switch.ts';
import { showError } from '../screen/failures.ts';
import { type fyn_modal, showModal } from './modal.ts';

export interface ChooseOptions<C extends Choice> {
  id: string;
  title: string;
  choices: readonly C[];
  empty: string;
  /** What the player should know before choosing. */
  hint?: string | Html;
  /** Lets the player look for a word where there are many, with or without heirlooms. */
  search?: boolean;
  /** Only its cross closes it, no tap beside it. */
  steady?: boolean;
}

/** So many are seen at once. */
const MANY = 12;

/** Lets the player take one of many items. The layer stays until `chosen` closes it. */
export function chooseItem<C extends Choice>(
  { id, title, choices, empty, hint, search, steady }: ChooseOptions<C>,
  chosen: (choice: C, layer: fyn_modal, grid: fyn_store<C>) => void,
): fyn_modal {
  const markup = html`
    <div class="modalContainer wide">
      <h2 class="title">${title}</h2>
      ${hint && html`<p class="hint">${hint}</p>`}
    </div>`;
  return showModal(markup, { id, backdropClose: !steady }, (layer) => {
    if (steady) layer.modal.append(makeCross());
    const place = make('div');
    const Grid = fyn_store<C>;
    const grid = Grid.on(place, { choices, empty });
    grid.open.hear((choice) => chosen(choice, layer, grid));
    const bar = search && choices.length > MANY ? searchIn(grid, choices) : [];
    layer.modal.querySelector('.modalContainer')?.append(...bar, place);
  });
}

/** Asks the service what a word means, and shows which of the items it is. Only the last question counts. */
function searchIn<C extends Choice>(grid: fyn_store<C>, choices: readonly C[]): HTMLElement[] {
  const bar = fyn_searchBar.on(make('div'));
  const toggle = fyn_switch.on(make('button'));
  let asked = 0;
  const look = (word: string): void => {
    const question = ++asked;
    if (!word) return grid.show(choices);
    fyn.api.getItemsBySearchKeyword(
      word,
      { excludeHeirloom: toggle.options.on ? 1 : 0 },
      grid.whileHere((found) => {
        const ids = new Set(found.map(({ itemId }) => itemId));
        if (question === asked) grid.show(choices.filter(({ itemId }) => ids.has(itemId)));
      }),
      grid.whileHere((error) => showError('ItemList', error)),
    );
  };
  bar.searched.hear(look);
  toggle.changed.hear(() => bar.search());
  return [bar.element, make('label', 'heirloomSwitch', toggle.element, string('labelNoHeirlooms'))];
}
