import { type Html, html } from '../../platform/markup.ts';
import type { Plot } from '../models/plots.ts';
import { picture } from '../pictures.ts';
import { commas, getLevelColorTransparent } from '../ui/words/helpers.ts';

/** Draws one plot: land, occupant, needs and locks. */
export const tile = (plot: Plot): Html => {
  const { landImgUrl, itemImgUrl, status, isFriend, wanded, occupant, plotType } = plot;
  return html`
    ${plotType === 'sector' && html`<img class="land" src="${landImgUrl}" alt="">`}
    ${itemImgUrl && html`<img class="itemImage ${occupant.heirloom?.result && `heirloom${occupant.rarity}`}" src="${itemImgUrl}" alt="">`}
    ${plotType === 'freehold' && !itemImgUrl && picture('blingBox', 'itemImage nothingYet')}
    ${locks(plot)}
    ${status && html`<span class="status ${status}">${picture(`status_${status}`, '')}</span>`}
    ${Boolean(isFriend) && picture('friend_plot', 'friend')}
    ${wanded && picture('wandLevel1', 'wand')}
    ${shownTime(plot) && html`<span class="timer"></span>`}`;
};

/** Returns the icon of plots that need a membership ("fwb") or a rental. */
export const premiumIcon = (kind: string): string => (kind === 'fwb' ? 'icon_fwbx' : 'plotRent1');

/** True if a plot counts down to its next event. Plots with bugs and ripe plots do not. */
export const shownTime = ({ timeRemainTillAction, actions, status }: Plot): boolean =>
  Boolean(timeRemainTillAction && !actions.killsBugs && status !== 'harvest');

const locks = ({ plotLocked }: Plot): Html | undefined => {
  if (!plotLocked) return undefined;
  const { level, fwb, rent1, bbs } = plotLocked;
  return html`
    <span class="locked">
      ${level && html`<b class="levelRequired" style="background: ${getLevelColorTransparent(level)}"><i class="fi-star"></i>${commas(level)}</b>`}
      ${Boolean(fwb) && picture('icon_fwbx', 'lockedFWB')}
      ${Boolean(rent1) && picture('plotRent1', 'lockedRent1')}
      ${Boolean(bbs) && picture('icon_barnbucks', 'lockedBB')}
    </span>`;
};
