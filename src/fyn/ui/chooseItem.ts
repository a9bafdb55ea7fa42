import { string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { type Choice, fyn_store } from './itemGrid.ts';
import { type fyn_modal, showModal } from './modal.ts';

export interface ChooseOptions<C extends Choice> {
  id: string;
  title: string;
  choices: readonly C[];
  empty: string;
  /** What the player should know before choosing. */
  hint?: string | Html;
  /** Lets the player look for a name where there are many. */
  search?: boolean;
}

const MANY = 20;

/** Lets the player take one of many items. The layer stays until `chosen` closes it. */
export function chooseItem<C extends Choice>(
  { id, title, choices, empty, hint, search }: ChooseOptions<C>,
  chosen: (choice: C, layer: fyn_modal) => void,
): fyn_modal {
  const markup = html`
    <div class="modalContainer wide">
      <h2 class="title">${title}</h2>
      ${hint && html`<p class="hint">${hint}</p>`}
    </div>`;
  return showModal(markup, { id }, (layer) => {
    const grid = make('div');
    layer.modal.querySelector('.modalContainer')?.append(grid);
    const Grid = fyn_store<C>;
    const shown = Grid.on(grid, { choices, empty });
    shown.open.hear((choice) => chosen(choice, layer));
    if (!search || choices.length <= MANY) return;
    const field = make('input', 'searchField');
    field.type = 'search';
    field.placeholder = field.ariaLabel = string('labelSearch');
    field.oninput = (): void => {
      const wanted = field.value.trim().toLowerCase();
      shown.show(choices.filter(({ itemDisplayName }) => itemDisplayName.toLowerCase().includes(wanted)));
    };
    grid.before(field);
  });
}
