import { string } from '../../core/strings.ts';
import { type Html, html } from '../../platform/markup.ts';
import type { Farm } from '../models/account.ts';
import type { Plot } from '../models/plots.ts';
import { commas } from '../ui/helpers.ts';
import { getAssetImage } from '../ui/pictures.ts';

const picture = (key: string, classes: string): Html =>
  html`<img class="${classes}" src="${getAssetImage(key) ?? ''}" alt="">`;

/** The fixed buildings in the order of the first row, by the number in their coordinates. */
export const BUILDINGS = ['farmHand', 'zedo', 'sanctuary', 'bling', 'mood'] as const;
const ORDER = [0, 1, 2, 4, 3];

export interface FarmContext {
  farm: Farm;
  photoUrl: string;
  columns: number;
  rows: number;
}

export const farm = ({ farm, photoUrl, columns, rows }: FarmContext): Html => html`
  <div class="farmContainer" style="--columns: ${columns}; --rows: ${rows}">
    <div class="firstRow">
      <button class="sector farmOwner" id="farmSummary" aria-label="${string('labelFarmSummary')}">
        ${picture('farmSignSquare', 'land')}<img class="profilePic" src="${photoUrl}" alt="">
      </button>
      ${ORDER.map((n) => farm.freeholds[`freehold_0_${n}`]).map((plot) => plot && building(plot))}
    </div>
    <div class="fence" aria-hidden="true"></div>
    <div class="sectors">
      ${Object.values(farm.sectors).map(
        (plot) => html`<button class="sector s_${plot.s_crd}" id="s_${plot.s_crd}">${tile(plot)}</button>`,
      )}
    </div>
  </div>`;

const building = (plot: Plot): Html => {
  const kind = BUILDINGS[Number(plot.s_crd.slice(2))] ?? '';
  return html`<button class="sector building" id="freehold_${kind}">${tile(plot)}</button>`;
};

/** What one plot shows: the land, what stands on it, what it needs, and what keeps it closed. */
export const tile = (plot: Plot): Html => {
  const { landImgUrl, itemImgUrl, status, isFriend, wanded, occupant, plotType } = plot;
  return html`
    ${plotType === 'sector' && html`<img class="land" src="${landImgUrl}" alt="">`}
    ${itemImgUrl && html`<img class="itemImage ${occupant.heirloom?.result && `heirloom${occupant.rarity}`}" src="${itemImgUrl}" alt="">`}
    ${locks(plot)}
    ${status && html`<span class="status ${status}">${picture(`status_${status}`, '')}</span>`}
    ${Boolean(isFriend) && picture('friend_plot', 'friend')}
    ${wanded && picture('wand', 'wand')}
    ${shownTime(plot) && html`<span class="timer"></span>`}`;
};

/** Whether a plot counts down to what comes next. Bugs that wait for a spray have no time. */
export const shownTime = ({ timeRemainTillAction, actions, status }: Plot): boolean =>
  Boolean(timeRemainTillAction && !actions.killsBugs && status !== 'harvest');

const locks = ({ plotLocked }: Plot): Html | undefined => {
  if (!plotLocked) return undefined;
  const { level, fwb, rent1, bbs } = plotLocked;
  return html`
    <span class="locked">
      ${level && html`<b class="levelRequired"><i class="fi-star"></i>${commas(level)}</b>`}
      ${Boolean(fwb) && picture('icon_fwbx', 'lockedFWB')}
      ${Boolean(rent1) && picture('plotRent1', 'lockedRent1')}
      ${Boolean(bbs) && picture('icon_barnbucks', 'lockedBB')}
    </span>`;
};
