/*
 * Builds an empty leaderboard with as many tabs as rank lists.
 */
import { type Html, html } from '../../../platform/markup.ts';

/** Default markup of a leaderboard, for games without their own. */
export function leaderboard(lists: number): Html {
  // Both calls use the same count: with `lists` 3, there are three tabs and three lists.
  const each = (part: Html): Html[] => Array.from({ length: lists }, () => part);
  return html`
    <h2 class="title"></h2>
    <div class="tabs">${each(html`<button type="button"></button>`)}</div>
    <div class="expire"></div>
    <div class="ranks flex1"><div>${each(html`<div class="rankList"></div>`)}</div></div>
    <button type="button" class="exit"></button>`;
}
