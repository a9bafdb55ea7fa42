import { string } from '../../../../core/strings.ts';
import { type Html, html } from '../../../../platform/markup.ts';
import type { Item } from '../../../models/items.ts';
import type { Plot } from '../../../models/plots.ts';
import { picture } from '../../../pictures.ts';
import { progressBar } from '../../../ui/controls/progressBar.ts';
import { placeName } from '../../names.ts';
import { tile } from '../../tile.html.ts';
import { type ActionButton, isMainAction } from '../actions/actions.ts';
import { getProgress } from '../actions/progress.ts';

interface PlotContext {
  plot: Plot;
  item?: Item;
  /** Accessible name of the picture. */
  name: string;
  actions: readonly ActionButton[];
  facts: Html;
  /** True if there are other plots to go to. */
  paged: boolean;
}

export const farmViewPlot = ({ plot, item, name, actions, paged, facts }: PlotContext): Html => html`
  <h2 class="title">${item?.itemDisplayName ?? placeName(plot)}</h2>
  <div class="planted">
    ${paged && html`<button class="sectorPrev" aria-label="${string('labelPreviousPlot')}">‹</button>`}
    ${
      plot.itemId
        ? html`<button class="sector shown" aria-label="${name}">${tile(plot)}</button>`
        : html`<div class="sector shown">${tile(plot)}</div>`
    }
    ${paged && html`<button class="sectorNext" aria-label="${string('labelNextPlot')}">›</button>`}
  </div>
  ${progress(plot, item)}
  ${facts}
  <div class="extraPlotDetail"></div>
  <div class="tradeDetail"></div>
  ${plotActions(actions, Boolean(plot.details.trade))}
  <div class="friendlyFarmerBox"></div>`;

const progress = (plot: Plot, item: Item | undefined): Html | undefined => {
  const { show, label, amount, required } = getProgress(plot, item);
  if (!show || !required) return undefined;
  return progressBar((100 * amount) / required, `${amount}/${required} ${label && string(label)}`);
};

/** Draws the main action as a large button, and the others in rows below. */
const plotActions = (actions: readonly ActionButton[], isTraded: boolean): Html => {
  const [first] = actions;
  const hasMain = Boolean(first && isMainAction(first));
  const others = actions.length - Number(hasMain);
  return html`
    <div class="plotActions" style="--columns: ${others === 5 || others === 6 ? 3 : 4}">
      ${actions.map(
        ({ btnId, image, label }, i) => html`
          <button class="buttonWrap ${hasMain && !i && 'wanted'}" id="${btnId}" data-index="${i}">
            <span class="bgImage">${picture(image ?? 'icon_barnbucks')}</span>
            <span class="name">${label}</span>
          </button>`,
      )}
      ${!actions.length && !isTraded && html`<p class="hint">${string('bodyNothingToDo')}</p>`}
    </div>`;
};
