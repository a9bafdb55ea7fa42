import { string } from '../../../core/strings.ts';
import { type Html, html, type Piece } from '../../../platform/markup.ts';
import { CONFIG } from '../../config.ts';
import { getAssetImage } from '../../pictures.ts';
import { moneyMarkup } from '../money/price.ts';
import { xp } from '../players/names.ts';
import { progressBar } from './progressBar.ts';

interface Goal {
  /** The goal in words. */
  text: Piece;
  icon?: Html;
  more?: Piece;
  reward?: Html;
  done: boolean;
  percent: number;
  /** The progress in words. */
  progress: string;
}

/** Creates the list row of a goal that players share. */
export const goalRow = ({ text, icon, more, reward, done, percent, progress }: Goal): Html => html`
  <li class="listRow goal">
    ${icon}
    <div class="said">${text}${more}${!done && progressBar(percent, progress)}</div>
    ${reward && html`<div class="reward">${reward}</div>`}
    ${done && html`<img class="check" src="${getAssetImage('check') ?? ''}" alt="${string('labelReached')}">`}
  </li>`;

/** Returns the reward of a team: crop coins and, if there are perks, experience points. */
export const teamReward = (coins: number, points: number): Html =>
  html`${moneyMarkup('fc', coins)} ${Boolean(CONFIG.perk) && xp(points)}`;
