import { type Html, html } from '../../../platform/markup.ts';

/** The leaderboard of a game that brings no markup of its own, with so many lists. */
export function leaderboard(lists: number): Html {
  const each = (part: Html): Html[] => Array.from({ length: lists }, () => part);
  return html`
    <h2 class="title"></h2>
    <div class="tabs">${each(html`<button type="button"></button>`)}</div>
    <div class="expire"></div>
    <div class="ranks flex1"><div>${each(html`<div class="rankList"></div>`)}</div></div>
    <button type="button" class="exit"></button>`;
}
