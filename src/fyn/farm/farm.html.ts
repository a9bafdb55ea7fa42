import { string } from '../../core/strings.ts';
import { type Html, html } from '../../platform/markup.ts';
import { buildingId, buildingOn, LANDMARKS, plotId } from '../landmarks.ts';
import type { Farm } from '../models/account.ts';
import type { Plot } from '../models/plots.ts';
import { picture } from '../pictures.ts';
import { leaves } from './leaves.html.ts';
import { tile } from './tile.html.ts';

/** Order of the buildings in the first row, by the number in their coordinates. */
const ORDER = [0, 1, 2, 4, 3];

interface FarmContext {
  farm: Farm;
  columns: number;
  rows: number;
  /** Number of plots to draw now. The others are empty placeholders. */
  drawn: number;
}

export const farm = ({ farm, columns, rows, drawn }: FarmContext): Html => html`
  ${leaves()}
  <div class="farmContainer" style="--columns: ${columns}; --rows: ${rows}">
    <i class="onPond"></i>
    <div class="firstRow">
      <button class="sector farmOwner" id="${LANDMARKS.farmSign}" aria-label="${string('labelFarmSummary')}">
        ${picture('farmSignSquare', 'land')}<canvas class="profilePic"></canvas>
      </button>
      ${ORDER.map((n) => farm.freeholds[`freehold_0_${n}`]).map((plot) => plot && building(plot))}
    </div>
    <div class="fenceRow">
      <div class="fence" aria-hidden="true"></div>
      <button class="farmRefresh" aria-label="${string('labelRefreshFarm')}"><i class="fi-refresh"></i></button>
    </div>
    <div class="sectors">
      ${Object.values(farm.sectors).map(
        (plot, i) =>
          html`<button class="sector s_${plot.s_crd}" id="${plotId(plot.s_crd)}">${i < drawn && tile(plot)}</button>`,
      )}
    </div>
  </div>`;

const building = (plot: Plot): Html =>
  html`<button class="sector building" id="${buildingId(buildingOn(plot))}">${tile(plot)}</button>`;
