import { string } from '../../../core/strings.ts';
import { type Html, html } from '../../../platform/markup.ts';
import type { Item } from '../../models/items.ts';
import type { Plot } from '../../models/plots.ts';
import { picture } from '../../ui/pictures.ts';
import { tile } from '../tile.html.ts';
import type { ActionButton } from './actions.ts';
import { getProgress } from './progress.ts';

export interface PlotContext {
  plot: Plot;
  item?: Item;
  actions: readonly ActionButton[];
  /** What else there is to say of it. */
  extras: Html;
  /** Whether there are others beside it. */
  paged: boolean;
}

export const farmViewPlot = ({ plot, item, actions, paged, extras }: PlotContext): Html => html`
  <h2 class="title">${item?.itemDisplayName ?? string(plot.itemId ? 'msgLoading' : 'labelEmptyPlot')}</h2>
  <div class="planted">
    ${paged && html`<button class="sectorPrev" aria-label="${string('labelPreviousPlot')}">‹</button>`}
    <button class="sector shown s_${plot.s_crd}">${tile(plot)}</button>
    ${paged && html`<button class="sectorNext" aria-label="${string('labelNextPlot')}">›</button>`}
  </div>
  ${progress(plot, item)}
  ${extras}
  <div class="tradeDetail"></div>
  ${plotActions(actions)}
  <div class="friendlyFarmerBox"></div>`;

const progress = (plot: Plot, item: Item | undefined): Html | undefined => {
  const { show, label, amount, required } = getProgress(plot, item);
  if (!show || !required) return undefined;
  const said = `${label && string(label)} ${amount} / ${required}`;
  const percent = Math.min((100 * amount) / required, 100);
  return html`
    <div class="progressBar" role="img" aria-label="${said}">
      <span class="bar" style="width: ${percent}%"></span>
      <span class="overlay">${said}</span>
    </div>`;
};

export const plotActions = (actions: readonly ActionButton[]): Html => html`
  <div class="plotActions">
    ${actions.map(
      ({ btnId, image, label }, i) => html`
        <button class="buttonWrap" id="${btnId}" data-index="${i}">
          <span class="bgImage">${picture(image ?? 'icon_barnbucks')}</span>
          <span class="name">${label}</span>
        </button>`,
    )}
    ${!actions.length && html`<p class="hint">${string('bodyNothingToDo')}</p>`}
  </div>`;

export interface Helper {
  userId: string;
  display: string;
  photo: string;
}

export const friendlyFarmers = (helpers: readonly Helper[]): Html => html`
  <h3>${string('labelFriendlyFarmers')}</h3>
  <div class="helpers">
    ${helpers.map(
      ({ userId, display, photo }) => html`
        <a class="helperBox" href="#/user/${userId}"><img src="${photo}" alt=""><span>${display}</span></a>`,
    )}
  </div>`;
