import { type Html, html } from '../../../platform/markup.ts';

/** Default markup of the invitation screen, for games without their own. */
export const invitePicker = (): Html => html`
  <h2 class="title"></h2>
  <div class="tabs"><button type="button"></button></div>
  <div class="body">
    <div class="filter"></div>
    <div id="inviteList"><div></div></div>
  </div>
  <div class="footer">
    <button type="button" id="addressBook"></button>
    <button type="button" id="inviteRandom"></button>
  </div>
  <button type="button" class="exit"></button>`;
