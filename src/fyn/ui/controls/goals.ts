import { string } from '../../../core/strings.ts';
import { type Html, html, type Piece } from '../../../platform/markup.ts';
import { CONFIG } from '../../config.ts';
import { getAssetImage } from '../../pictures.ts';
import { moneyMarkup } from '../money/price.ts';
import { xp } from '../players/names.ts';
import { progressBar } from './progressBar.ts';

interface Goal {
  /** What is to be reached. */
  text: Piece;
  icon?: Html;
  more?: Piece;
  reward?: Html;
  done: boolean;
  percent: number;
  /** How far it is, in words. */
  progress: string;
}

/** Something that players want to reach together, as a row of a list. */
export const goalRow = ({ text, icon, more, reward, done, percent, progress }: Goal): Html => html`
  <li class="listRow goal">
    ${icon}
    <div class="said">${text}${more}${!done && progressBar(percent, progress)}</div>
    ${reward && html`<div class="reward">${reward}</div>`}
    ${done && html`<img class="check" src="${getAssetImage('check') ?? ''}" alt="${string('labelReached')}">`}
  </li>`;

/** What teams earn: crop coins and, where there are perks, experience. */
export const teamReward = (coins: number, points: number): Html =>
  html`${moneyMarkup('fc', coins)} ${Boolean(CONFIG.perk) && xp(points)}`;
